const LONGEST = 32

/** The text is one emoji and nothing else: it is drawn big, without a bubble. */
export function standaloneEmoji(text: string): string | undefined {
  const trimmed = text.trim()
  return trimmed.length <= LONGEST && /^\p{RGI_Emoji}$/v.test(trimmed) ? trimmed : undefined
}
