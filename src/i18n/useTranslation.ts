import { useSyncExternalStore } from 'react'
import { i18n } from './instance.ts'

const currentVoice = () => i18n.voice

/** The texts for a component, which is drawn again when the language changes. */
export function useTranslation() {
  return useSyncExternalStore(i18n.subscribe, currentVoice, currentVoice)
}
