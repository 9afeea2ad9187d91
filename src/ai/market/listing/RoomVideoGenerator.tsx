/*
 * Shows the video generator of a room and saves another one for those who may change it. The
 * marked chip comes from current, so it moves only after onChanged has made the parent read again.
 */
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { SectionTitle, SurfaceCard, useAlerts } from '../../kit/index.ts'
import { VideoGeneratorChips } from '../VideoGeneratorChips.tsx'
import css from './Listing.module.css'

type Props = { roomId: string; current: string | undefined; canChange: boolean; onChanged: () => void }

export function RoomVideoGenerator({ roomId, current, canChange, onChanged }: Props) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { tellFailure } = useAlerts()
  const [isSaving, setIsSaving] = useState(false)

  // Pressing the current generator sends nothing. On failure onChanged isn't called, and the old
  // choice stays marked.
  async function choose(id: string) {
    if (id === current) return
    setIsSaving(true)
    try {
      await platform.setRoomVideoGeneratorId(roomId, id)
      onChanged()
    } catch (error) {
      tellFailure(t('aiPlatform.states.error'), error)
    }
    // Runs after a failure too, so that the chips can be pressed again.
    setIsSaving(false)
  }

  return (
    <>
      <SectionTitle>{t('aiPlatform.room.videoGenerator')}</SectionTitle>
      <SurfaceCard accent>
        <p className={css.hint}>{t('aiPlatform.room.videoGeneratorHint')}</p>
        <VideoGeneratorChips
          value={current}
          onChange={canChange && !isSaving ? (id) => void choose(id) : undefined}
        />
      </SurfaceCard>
    </>
  )
}
