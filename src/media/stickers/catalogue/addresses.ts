// Where each sticker's files are. A module of its own: the pictures stay files and are fetched when they are seen.
const files = import.meta.glob<string>('../../../../assets/stickers/**/*.webp', {
  eager: true,
  import: 'default',
  query: '?url&no-inline',
})

export const addressOf = (file: string): string => files[`../../../../assets/stickers/${file}.webp`]
