// No letter at all, a letter from another direction, or room where there seems to be none.
const DECEIVING = /(?!\r\n)[^\P{C}\n\t]|[^\P{Z} ]|[\u115F\u1160\u2800\u3164\uFFA0]/gu

/** What somebody is about to agree to, with nothing in it that can't be seen: such letters stand there as numbers. */
export const plainly = (text: string) =>
  text.replaceAll(DECEIVING, (letter) => `\\u{${letter.codePointAt(0)!.toString(16)}}`)
