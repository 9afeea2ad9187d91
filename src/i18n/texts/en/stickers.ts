/*
 * English wording for a sticker picker with recent, text and emoji sections and a search.
 */
import type { Texts } from '../measure.ts'

/**
 * empty is for a chat with no stickers sent yet, noResults for a search without matches.
 */
export const stickers: Texts['stickers'] = {
  title: 'Stickers',
  recent: 'Recent in this chat',
  empty: 'Stickers you send will appear here',
  sendError: 'Sticker not sent',
  retry: 'Please try again',
  unavailable: 'Sticker unavailable',
  message: 'Sticker',
  textTitle: 'Stickers with text',
  emojiTitle: 'Emoji',
  search: 'Search stickers',
  noResults: 'No stickers found',
  clearSearch: 'Clear search',
  previewHint: 'Tap to send. Hold to preview',
}
