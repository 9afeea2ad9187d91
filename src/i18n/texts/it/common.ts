/*
 * Italian words shared across screens: basic buttons, participant labels and general errors, a
 * failed disk write among them.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Annulla',
  close: 'Chiudi',
  save: 'Salva',
  back: 'Indietro',
  you: 'Tu',
  participant: 'Membro',
  protected: 'protetto',
  error: 'Qualcosa è andato storto',
  diskFailed: 'Impossibile scrivere sul disco. Controlla se c’è ancora spazio.',
}
