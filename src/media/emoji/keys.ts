// Emoji are known by their code points. Nobody types the sign that only asks for a coloured picture, so it never counts.
const LONGEST = 32
const COLOUR = '\uFE0F'

/** The name of an emoji's files: "1f469_200d_1f4bb". */
export const emojiKey = (emoji: string): string =>
  Array.from(emoji.replaceAll(COLOUR, ''), (sign) => sign.codePointAt(0)!.toString(16)).join('_')

/** The text is one emoji and nothing else. */
export function standaloneEmoji(text: string): string | undefined {
  const trimmed = text.length > 2 * LONGEST ? '' : text.trim()
  return trimmed.length <= LONGEST && isEmoji(trimmed) ? trimmed : undefined
}

/** As the browser knows them, each written out in full. */
const isEmoji = (text: string) =>
  /^(?!\p{Emoji_Component}$)\p{RGI_Emoji}$/v.test(
    text
      .replaceAll(COLOUR, '')
      .replace(/(?!\p{Emoji_Presentation})\p{Emoji}(?!\p{Emoji_Modifier})/gu, `$&${COLOUR}`),
  )
