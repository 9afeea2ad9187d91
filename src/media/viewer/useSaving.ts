/*
 * Builds the save entry of the viewer's menu with its notice and error, all from one state tied to
 * a uri. A save goes from running to saved, failed or back to none, and the texts and the disabled
 * mark follow from that stage.
 */
import { checkmarkCircle, downloadOutline } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { hapticConfirm } from '../../ui/index.ts'
import { saveMediaToLibrary } from '../saving/index.ts'
import type { MediaViewerAction } from './MediaViewerShell.tsx'

type Saving = { uri: string | undefined; stage: 'none' | 'running' | 'saved' | 'failed' }

/** The menu's entry that saves what is on view. Whatever ends after something else is on view tells nobody. */
export function useSaving(uri: string | undefined) {
  const { t } = useTranslation()
  const [saving, setSaving] = useState<Saving>({ uri, stage: 'none' })
  // Another uri starts over during render, before the old stage can be painted.
  if (saving.uri !== uri) setSaving({ uri, stage: 'none' })
  const { stage } = saving

  async function save() {
    if (!uri || stage === 'running' || stage === 'saved') return
    const mine: Saving = { uri, stage: 'running' }
    // Compares the object, not the uri: if the view went from a to b and back to a meanwhile, the
    // state is a new one and the old save's end is ignored.
    const end = (next: Saving['stage']) => setSaving((now) => (now === mine ? { uri, stage: next } : now))
    setSaving(mine)
    try {
      const isSaved = (await saveMediaToLibrary(uri)) === 'saved'
      if (isSaved) hapticConfirm()
      // Any result but 'saved' returns to none, without notice or error, and the entry can be
      // pressed again. It can after a failure, too.
      end(isSaved ? 'saved' : 'none')
    } catch {
      end('failed')
    }
  }

  const isSaved = stage === 'saved'
  const action: MediaViewerAction = {
    id: 'save',
    label: t(isSaved ? 'mediaSave.saved' : 'mediaSave.save'),
    icon: isSaved ? checkmarkCircle : downloadOutline,
    disabled: !uri || isSaved || stage === 'running',
    onPress: () => void save(),
  }
  return {
    action,
    notice: isSaved ? t('mediaSave.saved') : undefined,
    error: stage === 'failed' ? t('mediaSave.errorHint') : undefined,
  }
}
