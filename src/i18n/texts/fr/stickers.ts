/*
 * French wording for the sticker picker: its sections, search, send failure and the tap-or-hold
 * hint.
 */
import type { Texts } from '../measure.ts'

/**
 * `Texts` demands each of these keys, so dropping one fails type checking.
 */
export const stickers: Texts['stickers'] = {
  title: 'Stickers',
  recent: 'Récents dans cette discussion',
  empty: 'Les stickers que vous envoyez apparaîtront ici',
  sendError: 'Sticker non envoyé',
  retry: 'Réessayez',
  unavailable: 'Sticker indisponible',
  message: 'Sticker',
  textTitle: 'Stickers avec texte',
  emojiTitle: 'Emojis',
  search: 'Rechercher des stickers',
  noResults: 'Aucun sticker trouvé',
  clearSearch: 'Effacer la recherche',
  previewHint: 'Touchez pour envoyer. Maintenez pour prévisualiser',
}
