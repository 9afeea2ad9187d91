/*
 * Italian wording for call records: how a call went, calling back, and selecting calls to delete.
 */
import type { Texts } from '../measure.ts'

/**
 * Each call outcome has a plain key and a twin ending in `Video`, so a new outcome needs both.
 * `selected` puts the number after a colon and so needs no plural forms: a count of 3 reads
 * “Selezionate: 3”.
 */
export const callHistory: Texts['callHistory'] = {
  outgoing: 'Chiamata in uscita',
  outgoingVideo: 'Videochiamata in uscita',
  incoming: 'Chiamata in arrivo',
  incomingVideo: 'Videochiamata in arrivo',
  cancelled: 'Chiamata annullata',
  cancelledVideo: 'Videochiamata annullata',
  declined: 'Chiamata rifiutata',
  declinedVideo: 'Videochiamata rifiutata',
  failed: 'Chiamata non riuscita',
  failedVideo: 'Videochiamata non riuscita',
  unanswered: 'Nessuna risposta',
  unansweredVideo: 'Videochiamata senza risposta',
  missed: 'Chiamata persa',
  missedVideo: 'Videochiamata persa',
  callback: 'Richiama',
  selected: 'Selezionate: {{count}}',
  selectHint: 'Tocca le chiamate per selezionarle',
  cancel: 'Annulla selezione',
  delete: 'Elimina',
  deleteTitle: 'Eliminare le chiamate selezionate?',
  deleteHint:
    'Le chiamate spariranno dai tuoi dispositivi. I messaggi e la cronologia degli altri partecipanti resteranno.',
  deleteError: 'Impossibile eliminare le chiamate. Controlla la connessione e riprova.',
}
