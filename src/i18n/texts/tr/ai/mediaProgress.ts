/*
 * Turkish progress lines for a video being generated and saved to the chat.
 */
import { mediaProgress as english } from '../../en/ai/mediaProgress.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The retry text says the existing job is checked, not restarted.
 */
export const mediaProgress: AiTexts['mediaProgress'] = {
  generating: 'Video oluşturma sonucu bekleniyor.',
  delivering: 'Video sohbete kaydediliyor.',
  retrying: 'Mevcut video görevi kontrol ediliyor. Yeni bir oluşturma başlatılmıyor.',
  accepted: english.accepted, // not translated yet
}
