/*
 * Polish names for voice, photo and video messages, plus the voice playback controls.
 */
import type { Texts } from '../measure.ts'

export const messageKinds: Texts['messageKinds'] = {
  voice: 'Wiadomość głosowa',
  photo: 'Zdjęcie',
  video: 'Wideo',
  unavailable: 'Plik niedostępny',
  playVoice: 'Odtwórz wiadomość głosową',
  pauseVoice: 'Wstrzymaj wiadomość głosową',
}
