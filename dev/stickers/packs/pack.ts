import type { Character } from '../characters/index.ts'
import type { Sticker } from '../sticker.ts'

export type Pack = {
  id: string
  title: string
  /** The tab that shows it: stickers with words have one of their own. */
  category: 'plain' | 'text'
  who: Character
  /** Of the files, in `assets/stickers`. */
  folder: string
  pixels: 256 | 224 | 320
  stickers: readonly (Sticker & { id: string; file: string; emoji: string })[]
}

type Numbered = {
  title: string
  emoji: string
  who: Character
  folder: string
  pixels?: 224
  stickers: readonly Sticker[]
  /** Numbers of those with words; the others are a pack without. */
  withWords?: readonly number[]
}

/** The stickers of one folder, numbered as they stand here. */
export function numbered({ title, emoji, who, folder, pixels, stickers, withWords = [] }: Numbered): Pack[] {
  const all = stickers.map((sticker, index) => {
    const file = String(index + 1).padStart(2, '0')
    return {
      ...sticker,
      file,
      id: `motion-${folder}-${file}`,
      emoji,
      search: `${folder} ${title.toLowerCase()} ${sticker.search ?? ''}`.trim(),
    }
  })
  const some = (category: Pack['category']) =>
    all.filter((_, index) => withWords.includes(index + 1) === (category === 'text'))
  const shared = { title, who, folder: `animated/${folder}`, pixels: pixels ?? 256 } as const
  return [
    { ...shared, id: `motion-${folder}`, category: 'plain' as const, stickers: some('plain') },
    { ...shared, id: `motion-${folder}-text`, category: 'text' as const, stickers: some('text') },
  ].filter((pack) => pack.stickers.length > 0)
}

/** A pack that has its own folder, and an emoji for each sticker. */
export const themed = (
  id: string,
  title: string,
  who: Character,
  stickers: readonly (Sticker & { id: string; emoji: string })[],
): Pack[] => [
  {
    id,
    title,
    category: 'text',
    who,
    folder: id,
    pixels: 320,
    stickers: stickers.map((sticker) => ({ ...sticker, file: sticker.id })),
  },
]
