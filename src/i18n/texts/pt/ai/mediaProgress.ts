/*
 * Portuguese progress lines for a video being generated and saved to the chat.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The retry text promises that no second generation starts.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'A aguardar o resultado da geração.',
  delivering: 'A guardar o vídeo no chat.',
  retrying: 'A verificar o vídeo já solicitado. Não é iniciada uma nova geração.',
  accepted: english.accepted, // not translated yet
}
