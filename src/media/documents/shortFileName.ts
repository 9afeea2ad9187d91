const MOST = 48
/** What kind of file it is, and the letters before that: they often tell one version from another. */
const END = 12

/** A name that is too long for its place loses its middle. */
export function shortFileName(name: string): string {
  if (name.length <= MOST) return name
  const letters = Array.from(new Intl.Segmenter().segment(name), ({ segment }) => segment)
  if (letters.length <= MOST) return name
  return `${letters.slice(0, MOST - END - 1).join('')}…${letters.slice(-END).join('')}`
}
