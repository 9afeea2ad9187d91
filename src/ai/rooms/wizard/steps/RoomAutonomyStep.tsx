/*
 * The step where one chooses how freely the room's agents may act. It keeps nothing itself: the
 * chosen value comes from the wizard's state and a press goes straight back to the wizard, while a
 * note below warns of the dangers.
 */
import { shieldCheckmark } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import type { StepProps } from './props.ts'
import { ChoiceCards, NoteCard } from '../../../kit/index.ts'
import css from './steps.module.css'

export function RoomAutonomyStep({ wizard, state: { autonomy } }: StepProps) {
  const { t } = useTranslation()
  // Used twice, as the visible heading and as the label of the group of choices.
  const title = t('aiPlatform.create.autonomyTitle')
  // `chooseAutonomy` is passed on as a bare function, so it has to work without `this`. The option
  // ids are the values the wizard receives and must match those it knows; the texts may change
  // freely.
  return (
    <>
      <h2 className={css.title}>{title}</h2>
      <p className={css.hint}>{t('aiPlatform.create.autonomyHint')}</p>
      <div className={css.choice}>
        <ChoiceCards
          label={title}
          value={autonomy}
          onChange={wizard.chooseAutonomy}
          options={[
            {
              id: 'advice',
              title: t('aiPlatform.autonomy.advice'),
              hint: t('aiPlatform.autonomy.adviceHint'),
            },
            {
              id: 'approval',
              title: t('aiPlatform.autonomy.approval'),
              hint: t('aiPlatform.autonomy.approvalHint'),
            },
            {
              id: 'autonomous',
              title: t('brainTask.fullAccess'),
              hint: t('brainTask.fullAccessHint'),
              badge: t('aiPlatform.recommended'),
            },
          ]}
        />
      </div>
      <div className={css.after}>
        <NoteCard icon={shieldCheckmark} tone="warning">
          {t('aiPlatform.create.dangerHint')}
        </NoteCard>
      </div>
    </>
  )
}
