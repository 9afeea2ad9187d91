/*
 * Italian wording for finding people, opening a private chat and adding someone to a group.
 */
import type { Texts } from '../measure.ts'

export const contacts: Texts['contacts'] = {
  title: 'Trova i tuoi amici',
  yourId: 'IL TUO IDENTIFICATIVO',
  ready: 'pronto',
  openDirect: 'Tocca per aprire una chat privata',
  addGroup: 'Aggiungi al gruppo',
  notFound: 'Utente non trovato',
  minChars: 'Inserisci almeno 2 caratteri',
}
