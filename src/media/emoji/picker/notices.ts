// Whose artwork and data these are, and under which licences.
export { default as emojiArtworkNotice } from '../../../../assets/emoji/notices/artwork.txt?raw'
export { default as emojiUnicodeNotice } from '../../../../assets/emoji/notices/unicode.txt?raw'
