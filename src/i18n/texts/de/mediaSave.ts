/*
 * Gives the German wording for saving media or copying a photo.
 */
import type { Texts } from '../measure.ts'

/**
 * Copying and saving fail separately, each with its title and hint.
 */
export const mediaSave: Texts['mediaSave'] = {
  save: 'Speichern',
  saved: 'Gespeichert',
  copied: 'In die Zwischenablage kopiert',
  copyErrorTitle: 'Foto nicht kopiert',
  copyErrorHint: 'Das Foto konnte nicht in die Zwischenablage kopiert werden. Versuche es erneut.',
  errorTitle: 'Datei nicht gespeichert',
  errorHint: 'Die Datei konnte nicht gespeichert werden. Versuche es erneut.',
}
