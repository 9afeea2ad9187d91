/*
 * Gives the German progress messages of a video job, borrowing one from English.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * accepted brings its {{model}}, {{count}} and {{durations}} tokens along.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'Warte auf das generierte Video.',
  delivering: 'Video wird im Chat gespeichert.',
  retrying: 'Der bestehende Videoauftrag wird geprüft. Es wird keine neue Generierung gestartet.',
  accepted: english.accepted, // not translated yet
}
