/*
 * Italian wording for the main sections and the call list, covering its empty state, failed
 * loading and a call that cannot start.
 */
import type { Texts } from '../measure.ts'

export const navigation: Texts['navigation'] = {
  contacts: 'Contatti',
  calls: 'Chiamate',
  settings: 'Impostazioni',
  empty: 'Ancora nessuna chiamata',
  emptyHint: 'Qui appariranno le chiamate in arrivo, in uscita e perse.',
  loadError: 'Impossibile caricare le chiamate. Controlla la connessione.',
  retry: 'Riprova',
  more: 'Mostra altro',
  openChat: 'Apri la chat',
  callError: 'Impossibile avviare la chiamata',
}
