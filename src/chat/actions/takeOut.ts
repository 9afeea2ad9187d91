// What leaves the chat for other programs: a photo by way of the clipboard, photos and films as files.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../i18n/index.ts'
import type { Message } from '../../messaging/index.ts'
import { hapticConfirm } from '../../ui/index.ts'

const loadSaving = () => import('../../media/saving/index.ts')

export function createTakeOut({ showAlert }: { showAlert: (title: string, message?: string) => void }) {
  /** Rises with each copy, for the line that tells of it. */
  const store = createStore(() => ({ copies: 0 }))
  return {
    store,

    /** False when it didn't work, which people have been told then. */
    async copyImage({ attachment }: Message): Promise<boolean> {
      if (!attachment?.localUri) return false
      try {
        const { copyImageToClipboard } = await loadSaving()
        await copyImageToClipboard(attachment.localUri)
        hapticConfirm()
        store.setState(({ copies }) => ({ copies: copies + 1 }))
        return true
      } catch {
        showAlert(i18n.t('mediaSave.copyErrorTitle'), i18n.t('mediaSave.copyErrorHint'))
        return false
      }
    },

    async save({ attachment }: Message) {
      if (!attachment?.localUri) return
      try {
        const { saveMediaToLibrary } = await loadSaving()
        await saveMediaToLibrary(attachment.localUri)
      } catch {
        showAlert(i18n.t('mediaSave.errorTitle'), i18n.t('mediaSave.errorHint'))
      }
    },
  }
}
