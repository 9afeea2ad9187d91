/*
 * English results for saving a file and copying a photo, with separate failure texts for each
 * action.
 */
import type { Texts } from '../measure.ts'

export const mediaSave: Texts['mediaSave'] = {
  save: 'Save',
  saved: 'Saved',
  copied: 'Copied to clipboard',
  copyErrorTitle: 'Photo not copied',
  copyErrorHint: 'The photo could not be added to the clipboard. Try again.',
  errorTitle: 'File not saved',
  errorHint: 'The file could not be saved. Try again.',
}
