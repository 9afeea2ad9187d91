/**
 * Turns byte counts into short labels, testing the largest unit first.
 */
const KB = 1024
const MB = 1024 * KB
const GB = 1024 * MB

export function formatCacheSize(bytes: number): string {
  if (bytes >= GB) return `${(bytes / GB).toFixed(1)} ГБ`
  if (bytes >= MB) return `${(bytes / MB).toFixed(1)} МБ`
  // One byte would round to 0, so anything above zero shows at least 1.
  return `${bytes > 0 ? Math.max(1, Math.round(bytes / KB)) : 0} КБ`
}
