const HIDDEN = '[REDACTED]'

/** Hides what opens doors from a text that others will see. Rather too much than too little. */
export const redactTerminalOutput = (output: string): string =>
  output
    .replace(
      // of a key that was cut short, the rest of the text
      /-----BEGIN[\s\S]{0,80}?PRIVATE KEY[\s\S]*?(?:-----END[\s\S]{0,80}?PRIVATE KEY-----|$)/gi,
      '[PRIVATE KEY REDACTED]',
    )
    .replace(/^(\w*(?:TOKEN|KEY|SECRET|PASS|CREDENTIAL)\w*[ \t]*=).+/gim, `$1${HIDDEN}`)
    .replace(
      /((?:password|passwd|passphrase|token|secret|api[_\s-]?key|парол[ья]|ключ\s+доступа)["']?\s*(?:[:=—]|is)\s*)[^\s,;]+/gi,
      `$1${HIDDEN}`,
    )
    .replace(/([a-z\d+.-]:\/\/[^\s:/]*:)[^\s@]+(?=@)/gi, `$1${HIDDEN}`)
