/*
 * Lays out open questions so that those of the active task are in view and the rest can be
 * unfolded with a button. Hidden cards stay mounted, which keeps their state. How a question looks
 * is up to `renderQuestion`.
 */
import { chevronDown, chevronUp } from 'ionicons/icons'
import { useState, type ReactNode } from 'react'
import type { BrainInputRequest } from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { useTranslation } from '../../../../i18n/index.ts'
import { Button } from '../../../../ui/index.ts'
import { questionKeyOf } from '../../tasks/board.ts'
import css from './QuestionCards.module.css'

type Props = {
  requests: readonly BrainInputRequest[]
  /** Whose questions stay in view. */
  activeTaskId?: string | null | undefined
  renderQuestion: (request: BrainInputRequest) => ReactNode
}

/** The questions of one task in full, those of all others behind a button. */
export function QuestionCards({ requests, activeTaskId, renderQuestion }: Props) {
  const { t } = useTranslation()
  // Holds the task for which the others were unfolded, not a yes or no. `undefined` means folded,
  // while `null` means unfolded with no active task.
  const [unfoldedFor, setUnfoldedFor] = useState<string | null>()
  const active = activeTaskId ?? null
  // When another task becomes active the two differ, and the list folds by itself: unfolded for
  // "a", it is closed for "b".
  const isUnfolded = unfoldedFor === active
  // Without an active task every question counts as another one, so all stay hidden until the
  // button is pressed.
  const isActive = ({ taskId }: BrainInputRequest) => !!activeTaskId && taskId === activeTaskId
  const others = requests.filter((request) => !isActive(request))

  // One list: whichever task becomes the active one, what was begun in a card stays there.
  const cards = [...requests.filter(isActive), ...others].map((request) => (
    <div
      key={questionKeyOf(request)}
      className={isActive(request) ? css.active : css.other}
      hidden={!isActive(request) && !isUnfolded}
    >
      {renderQuestion(request)}
    </div>
  ))

  return (
    <div className={css.questions}>
      {cards}
      {!!others.length && (
        <Button
          look="plain"
          icon={isUnfolded ? chevronUp : chevronDown}
          aria-expanded={isUnfolded}
          className={css.toggle}
          onPress={() => setUnfoldedFor(isUnfolded ? undefined : active)}
        >
          {isUnfolded
            ? t('brainTask.hideOtherQuestions')
            : t('brainTask.otherQuestions', { count: others.length })}
        </Button>
      )}
    </div>
  )
}
