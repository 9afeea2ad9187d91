/*
 * French status lines for a video that is being generated, saved to the chat or checked again.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * There is no spread here, so a new key must be added by hand.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'En attente de la vidéo générée.',
  delivering: 'Enregistrement de la vidéo dans le chat.',
  retrying: 'Vérification de la vidéo déjà lancée. Aucune nouvelle génération n’est lancée.',
  accepted: english.accepted, // not translated yet
}
