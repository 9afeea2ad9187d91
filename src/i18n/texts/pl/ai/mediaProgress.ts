/*
 * Polish status lines for a video on its way to the chat.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * `retrying` must keep saying that an earlier video is checked and no new generation starts.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'Oczekiwanie na wygenerowane wideo.',
  delivering: 'Zapisywanie wideo na czacie.',
  retrying: 'Sprawdzanie wcześniej uruchomionego wideo. Nowe generowanie nie jest uruchamiane.',
  accepted: english.accepted, // not translated yet
}
