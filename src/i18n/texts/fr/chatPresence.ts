import type { Texts } from '../index.ts'

export const chatPresence: Texts['chatPresence'] = {
  typing: 'écrit…',
  voice: 'enregistre un message vocal…',
  video: 'enregistre une vidéo…',
  today: 'vu aujourd’hui à {{time}}',
  yesterday: 'vu hier à {{time}}',
  date: 'vu le {{date}} à {{time}}',
}
