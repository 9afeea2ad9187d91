/*
 * The first step: an optional name for the room and a description of its task. Both fields are
 * controlled by the wizard's state, so what was typed is still there when one comes back from a
 * later step. Planning is started by the footer of the surrounding screen, not from here; this
 * view only shows that it is under way.
 */
import { sparkles } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { Icon } from '../../../../ui/index.ts'
import { SectionTitle } from '../../../kit/index.ts'
import type { StepProps } from './props.ts'
import css from './RoomTaskStep.module.css'

const LONGEST_NAME = 80
/**
 * Limits the field and is shown beside the count. Both count UTF-16 units, so an emoji may take
 * two or more of the 1000.
 */
const LONGEST_TASK = 1000

export function RoomTaskStep({ wizard, state: { task, roomName, busy } }: StepProps) {
  // The status element stays in place even while empty, so that screen readers notice when the
  // planning text appears in it.
  const { t } = useTranslation()
  return (
    <>
      <span className={css.sign}>
        <Icon icon={sparkles} size={26} />
      </span>
      <h2 className={css.title}>{t('aiPlatform.create.taskTitle')}</h2>
      <p className={css.hint}>{t('aiPlatform.create.taskHint')}</p>
      <SectionTitle>{t('aiPlatform.create.roomNameOptional')}</SectionTitle>
      <input
        className={css.name}
        aria-label={t('aiPlatform.create.roomNameOptional')}
        placeholder={t('aiPlatform.create.roomNamePlaceholder')}
        maxLength={LONGEST_NAME}
        value={roomName}
        onChange={({ target }) => wizard.nameRoom(target.value)}
      />
      <SectionTitle>{t('aiPlatform.create.describe')}</SectionTitle>
      <textarea
        autoFocus
        className={css.task}
        aria-label={t('aiPlatform.create.describe')}
        placeholder={t('aiPlatform.create.taskPlaceholder')}
        maxLength={LONGEST_TASK}
        value={task}
        onChange={({ target }) => wizard.describe(target.value)}
      />
      <div className={css.foot}>
        <span role="status">{busy === 'planning' && t('aiPlatform.create.planning')}</span>
        <span>
          {task.length}/{LONGEST_TASK}
        </span>
      </div>
    </>
  )
}
