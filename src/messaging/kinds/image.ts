import type { CarrierRules } from './rules.ts'

export const image: CarrierRules = {
  maxBytes: 100 * 1024 ** 2,
  label: () => 'Фото',
  line: (_, t) => t('messageKinds.photo'),
  fetchOrder: 0,
  fetchedToForward: true,
  seals: ({ album }) => ({ album }),
  takes({ album, sticker }, messageId) {
    // An album that names another message at this place was copied from there.
    const isPlace = album?.items[album.index]?.messageId === messageId
    return isPlace ? { album } : { sticker }
  },
}
