/*
 * French presence lines; "vu(e)" covers both genders, and the placeholder names stay untranslated.
 */
import type { Texts } from '../measure.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'écrit…',
  voice: 'enregistre un message vocal…',
  video: 'enregistre une vidéo…',
  today: 'vu(e) aujourd’hui à {{time}}',
  yesterday: 'vu(e) hier à {{time}}',
  date: 'vu(e) le {{date}} à {{time}}',
}
