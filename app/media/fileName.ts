// A file's name comes from whoever sent it, and is offered to whoever saves it.

/** Devices to Windows, whatever ending follows. */
const DEVICES = /^(con|prn|aux|nul|conin\$|conout\$|(com|lpt)[\d¹²³])\s*(\.|$)/i

/** The name as every system takes it and shows it: no device, no hidden stream, no ending in disguise. */
export function safeFileName(name: string): string {
  const plain = name
    .toWellFormed()
    .replaceAll(/\p{Bidi_Control}/gu, '')
    .replaceAll(/[<>:"|?*]/g, '_')
    .replace(/[\s.]+$/, '')
    .trimStart()
  return DEVICES.test(plain) ? `_${plain}` : plain || 'talvek'
}
