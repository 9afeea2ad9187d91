// Every sticker that people can send. Names, sizes and search words are written by `dev/stickers/render.ts` from what
// it has drawn.
import { addressOf } from './addresses.ts'
import drawn from './drawn.json' with { type: 'json' }

/** Each has a tab of its own beside the emoji. */
export type StickerCategory = 'plain' | 'text'

export type CatalogueSticker = {
  id: string
  packId: string
  name: string
  emoji: string
  keywords: string
  /** In pixels. */
  width: number
  height: number
  /** In bytes: a wrong one fails each send. */
  size: number
  /** Address of the picture that moves, and of a still one for lists. */
  asset: string
  poster: string
}

export type StickerPack = {
  id: string
  title: string
  category: StickerCategory
  stickers: readonly CatalogueSticker[]
}

type DrawnPack = {
  id: string
  title: string
  category: StickerCategory
  folder: string
  pixels: number
  stickers: { id: string; file: string; name: string; emoji: string; keywords: string; size: number }[]
}

export const stickerPacks: readonly StickerPack[] = (drawn as DrawnPack[]).map(
  ({ id: packId, title, category, folder, pixels, stickers }) => ({
    id: packId,
    title,
    category,
    stickers: stickers.map(({ file, ...sticker }) => ({
      ...sticker,
      packId,
      width: pixels,
      height: pixels,
      asset: addressOf(`${folder}/${file}`),
      poster: addressOf(`${folder}/${file}-poster`),
    })),
  }),
)

export const stickerById: ReadonlyMap<string, CatalogueSticker> = new Map(
  stickerPacks.flatMap(({ stickers }) => stickers.map((sticker) => [sticker.id, sticker])),
)
