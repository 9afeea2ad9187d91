/*
 * Spanish status lines for a video that is being generated, saved to the chat or checked again.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * retrying must make plain that no second generation is started.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'Esperando el resultado de la generación.',
  delivering: 'Guardando el vídeo en el chat.',
  retrying: 'Comprobando el vídeo ya solicitado. No se inicia una nueva generación.',
  accepted: english.accepted, // not translated yet
}
