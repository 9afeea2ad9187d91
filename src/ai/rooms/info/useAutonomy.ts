/*
 * Offers the levels of autonomy in an alert and saves the one chosen. A saved level is written
 * into the overview that the caller shows, which is then read again.
 */
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { Autonomy } from '../../data/index.ts'
import { useAlerts } from '../../kit/index.ts'
import type { useRoomOverview } from './useRoomOverview.ts'

/** Asks how freely the room's agents may act, and has it so. */
export function useAutonomy(
  roomId: string,
  { setOverview, reload }: Pick<ReturnType<typeof useRoomOverview>, 'setOverview' | 'reload'>,
) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { showAlert, tellFailure } = useAlerts()
  // Stays true through the reading after the save, so the caller can hold back another choice
  // until then.
  const [isSaving, setIsSaving] = useState(false)

  async function save(autonomy: Autonomy) {
    setIsSaving(true)
    try {
      await platform.setRoomAutonomy(roomId, autonomy)
      // Done before the reading, so the new level is shown even if that fails.
      setOverview((shown) => shown?.workspace && { ...shown, workspace: { ...shown.workspace, autonomy } })
      // `reload` swallows its own failure, so a level that was saved isn't reported as an error.
      await reload()
      showAlert(t('aiPlatform.room.autonomySaved'), t(`aiPlatform.autonomy.${autonomy}`), undefined, {
        tone: 'success',
      })
    } catch (error) {
      tellFailure(t('aiPlatform.room.autonomyError'), error)
    }
    setIsSaving(false)
  }

  // Makes a button that saves its level as soon as it is pressed; there is no further
  // confirmation.
  const level = (autonomy: Autonomy, text: string) => ({ text, onPress: () => void save(autonomy) })
  const ask = () =>
    showAlert(t('aiPlatform.room.autonomy'), t('brainTask.fullAccessHint'), [
      level('advice', t('aiPlatform.autonomy.advice')),
      level('approval', t('aiPlatform.autonomy.approval')),
      level('autonomous', t('brainTask.fullAccess')),
      { text: t('aiPlatform.cancel'), style: 'cancel' }, // the last one is what Enter presses
    ])
  return { isSaving, ask }
}
