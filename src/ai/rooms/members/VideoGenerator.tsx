/*
 * Lets one choose which video generator a room uses, as a row of chips. The choice itself belongs
 * to the parent: a press saves the id on the platform first, and only then is the parent told,
 * whose new `value` moves the active mark.
 */
import { videocamOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { VIDEO_GENERATOR_OPTIONS } from '../../data/index.ts'
import { AppChip, Chips, SectionTitle, SurfaceCard, useAlerts } from '../../kit/index.ts'
import css from './VideoGenerator.module.css'

type Props = { roomId: string; value: string; canChange: boolean; onChanged: (id: string) => void }

export function VideoGenerator({ roomId, value, canChange, onChanged }: Props) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { tellFailure } = useAlerts()
  const [isSaving, setIsSaving] = useState(false)

  // Pressing the active chip saves nothing. When saving fails, `onChanged` is skipped, so the
  // former chip stays active and the failure is told.
  async function choose(id: string) {
    if (id === value) return
    setIsSaving(true)
    try {
      await platform.setRoomVideoGeneratorId(roomId, id)
      onChanged(id)
    } catch (error) {
      tellFailure(t('aiPlatform.states.error'), error)
    }
    // Reached after success and failure alike, as the catch above swallows the error. Until then
    // no chip has a press handler, so two choices can't overtake each other.
    setIsSaving(false)
  }

  return (
    <>
      <SectionTitle>{t('aiPlatform.room.videoGenerator')}</SectionTitle>
      <SurfaceCard>
        <p className={css.hint}>{t('aiPlatform.room.videoGeneratorHint')}</p>
        <Chips>
          {VIDEO_GENERATOR_OPTIONS.map(({ id, name }) => (
            <AppChip
              key={id}
              icon={videocamOutline}
              label={name}
              active={id === value}
              onPress={canChange && !isSaving ? () => void choose(id) : undefined}
            />
          ))}
        </Chips>
      </SurfaceCard>
    </>
  )
}
