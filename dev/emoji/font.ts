// The published font brings each flag twice. Chromium draws one kind only, so the other need not travel.
const HEADER = 44
const ENTRY = 20
const UNUSED = 'SVG '

/** A WOFF file without its second set of drawings. */
export function slimmed(font: Buffer): Buffer {
  const entries = Array.from({ length: font.readUInt16BE(12) }, (_, index) =>
    Buffer.from(font.subarray(HEADER + index * ENTRY, HEADER + (index + 1) * ENTRY)),
  ).filter((entry) => entry.toString('latin1', 0, 4) !== UNUSED)

  let end = HEADER + entries.length * ENTRY
  let unpacked = 12 + 16 * entries.length
  const tables = entries.map((entry) => {
    const from = entry.readUInt32BE(4)
    const table = Buffer.alloc(padded(entry.readUInt32BE(8)))
    font.copy(table, 0, from, from + entry.readUInt32BE(8))
    entry.writeUInt32BE(end, 4)
    end += table.length
    unpacked += padded(entry.readUInt32BE(12))
    return table
  })

  const header = Buffer.from(font.subarray(0, HEADER))
  header.writeUInt32BE(end, 8)
  header.writeUInt16BE(entries.length, 12)
  header.writeUInt32BE(unpacked, 16)
  header.fill(0, 24) // no notes behind the tables
  return Buffer.concat([header, ...entries, ...tables])
}

const padded = (length: number) => Math.ceil(length / 4) * 4
