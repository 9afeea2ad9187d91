/**
 * Writes a byte count in the largest unit it fills, with at most one decimal. The units must stay
 * in falling order, as the first match wins.
 */
const units = [
  [1024 ** 3, 'ГБ'],
  [1024 ** 2, 'МБ'],
  [1024, 'КБ'],
  [1, 'Б'],
] as const

/** The number as this computer writes numbers. */
export function formatFileBytes(bytes: number): string {
  // Zero fills no unit and falls back to bytes.
  const [divisor, unit] = units.find(([least]) => bytes >= least) ?? units[3]
  const number = new Intl.NumberFormat(undefined, { maximumFractionDigits: divisor === 1 ? 0 : 1 })
  return `${number.format(bytes / divisor)} ${unit}`
}
