/*
 * Gives the German wording for finding people.
 */
import type { Texts } from '../measure.ts'

/**
 * The minimum of 2 characters is written into minChars.
 */
export const contacts: Texts['contacts'] = {
  title: 'Finde deine Leute',
  yourId: 'DEINE KENNUNG',
  ready: 'bereit',
  openDirect: 'Tippen, um einen privaten Chat zu öffnen',
  addGroup: 'In eine Gruppe',
  notFound: 'Niemanden gefunden',
  minChars: 'Gib mindestens 2 Zeichen ein',
}
