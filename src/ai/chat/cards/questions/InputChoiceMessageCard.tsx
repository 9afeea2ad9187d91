/*
 * Shows a question with its options, a field for the person's own words, or both, and hands the
 * answer to the parent. What has been begun lives in `useBegunAnswer`, and every change goes
 * through its `change`. From the question's kind and its options the card works out which controls
 * it needs. With several options to pick, or with words, a button sends the answer; otherwise the
 * press on an option does.
 */
import { arrowUndoOutline, checkbox, createOutline, help, squareOutline } from 'ionicons/icons'
import { useId, type KeyboardEvent } from 'react'
import type { BrainInputRequest } from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { useTranslation } from '../../../../i18n/index.ts'
import type { Message } from '../../../../messaging/index.ts'
import { Button, HapticPressable, Icon, moveWithArrows, Spinner, TextField } from '../../../../ui/index.ts'
import type { QuestionAnswer } from '../../tasks/commands.ts'
import { CardHead } from '../CardHead.tsx'
import card from '../card.module.css'
import { useBegunAnswer } from './begun.ts'
import css from './InputChoiceMessageCard.module.css'
import { type QuestionAttachments, QuestionMedia } from './QuestionMedia.tsx'

const LONGEST = 8000

type Option = BrainInputRequest['options'][number]
type Props = {
  request: BrainInputRequest
  busy: boolean
  /** Of a question that nobody waits for: the choice is a message like any other. */
  onSelect: (option: Option) => void
  /**
   * Used only when the request has a `questionId`. It gets ids or text; a press on a single option
   * sends its id with empty text.
   */
  onAnswer?: ((answer: QuestionAnswer) => void) | undefined
  onCloseTask?: (() => void) | undefined
  /** Inside another card. */
  embedded?: boolean
  attachments?: QuestionAttachments | undefined
  onOpenAttachment?: ((message: Message) => void) | undefined
}

/** One question of the Brain. Where one option is wanted, the press on it is the answer. */
export function InputChoiceMessageCard({
  request,
  busy,
  onSelect,
  onAnswer,
  onCloseTask,
  embedded = false,
  attachments,
  onOpenAttachment,
}: Props) {
  const { t } = useTranslation()
  const title = useId()
  const [{ selection, text, isOwn }, change] = useBegunAnswer(request)
  const { questionId, kind, question, options, allowText = true } = request

  // Everything that belongs to a real answer hangs on this: the field, the submit button, the
  // toggle and the close button. Without it just the options are left, and a press goes to
  // `onSelect`.
  const answer = questionId ? onAnswer : undefined
  const isSeveral = !!answer && kind === 'multiple'
  // Without options the field is there from the start; with options it waits until the person
  // opens it.
  const hasField = !!answer && allowText && (!options.length || isOwn)
  // A single choice needs no button until the own field is open, since the press on an option
  // already answers.
  const hasSubmit = !!answer && (isSeveral || !options.length || isOwn)
  const hasToggle = !!answer && allowText && options.length > 0
  // Spaces alone are no answer, so they don't enable the button or the Enter key.
  const hasAnswer = selection.length > 0 || !!text.trim()
  // Recommended options move to the front, and both groups keep their order: a, b, c with c
  // recommended becomes c, a, b.
  const sorted = [...options.filter((one) => one.recommended), ...options.filter((one) => !one.recommended)]

  function choose(option: Option) {
    const { id } = option
    if (isSeveral) {
      const others = selection.filter((one) => one !== id)
      // A second press takes the option out again. Picking one also drops the own text and closes
      // its field, just as typing clears the selection, so options and words don't go out
      // together.
      change({ selection: selection.includes(id) ? others : [...others, id], text: '', isOwn: false })
      return
    }
    // Marked before it is sent: the chosen option is the one that shows the spinner while `busy`
    // is set.
    change({ selection: [id] })
    if (answer) answer({ optionIds: [id], text: '' })
    else onSelect(option)
  }
  // Optional, because the function exists on every render, also when there is no one to answer to.
  const submit = () => answer?.({ optionIds: [...selection], text: text.trim() })

  // A press that came to nothing is forgotten.
  const turn = (own: boolean) => change({ isOwn: own, text: '', selection: isSeveral ? selection : [] })
  function fieldKey(event: KeyboardEvent) {
    // While an input method is composing, Enter confirms the characters and must not send the
    // answer.
    if (event.nativeEvent.isComposing) return
    // Shift+Enter still makes a new line. A plain Enter never does, even when there is nothing to
    // send yet.
    if (event.key === 'Enter' && !event.shiftKey) {
      event.preventDefault()
      // The same condition as on the button; without it the keyboard could send an empty or a
      // second answer.
      if (hasAnswer && !busy) submit()
    } else if (event.key === 'Escape' && isOwn) {
      event.stopPropagation() // the next one is for the chat
      turn(false)
    }
  }

  return (
    <section aria-labelledby={title} className={embedded ? card.part : card.card}>
      <CardHead
        icon={help}
        onClose={answer && onCloseTask}
        closeLabel={t('brainTask.questionCloseTask')}
        disabled={busy}
      >
        <h3 id={title}>{question}</h3>
      </CardHead>

      {!!options.length && (
        <div role="group" aria-labelledby={title} className={css.options} onKeyDown={moveWithArrows}>
          {sorted.map((option) => {
            const { id, label, description, recommended, attachmentIds } = option
            // Also true for a single choice after the press, when the selection holds that one id.
            const isChosen = selection.includes(id)
            return (
              <div key={id} className={attachmentIds?.length ? css.withMedia : undefined}>
                {attachmentIds && (
                  <QuestionMedia ids={attachmentIds} attachments={attachments} onOpen={onOpenAttachment} />
                )}
                <HapticPressable
                  aria-label={label}
                  aria-pressed={isChosen}
                  data-recommended={recommended && !isSeveral}
                  className={css.option}
                  disabled={busy}
                  onPress={() => choose(option)}
                >
                  <span className={css.words}>
                    <b>
                      {label}
                      {recommended && <i> · {t('brainTask.questionRecommended')}</i>}
                    </b>
                    {description && <small>{description}</small>}
                  </span>
                  {isSeveral && <Icon icon={isChosen ? checkbox : squareOutline} />}
                  {!isSeveral && isChosen && busy && <Spinner size={16} />}
                </HapticPressable>
              </div>
            )
          })}
        </div>
      )}

      {hasField && (
        <TextField
          multiline
          autoFocus={isOwn}
          label={t('brainTask.questionOwnAnswer')}
          placeholder={t('brainTask.questionOwnAnswer')}
          className={css.field}
          maxLength={LONGEST}
          disabled={busy}
          value={text}
          onChangeText={(words) => change({ text: words, selection: [] })}
          onFocus={({ target }) => target.scrollIntoView({ block: 'nearest' })} // the browser shows the caret alone
          onKeyDown={fieldKey}
        />
      )}
      {(hasSubmit || hasToggle) && (
        <div className={card.steps}>
          <div className={card.row}>
            {hasToggle && (
              <Button
                look="plain"
                icon={isOwn ? arrowUndoOutline : createOutline}
                aria-expanded={isOwn}
                className={card.link}
                disabled={busy}
                onPress={() => turn(!isOwn)}
              >
                {t(isOwn ? 'brainTask.questionBackToOptions' : 'brainTask.questionOwnOption')}
              </Button>
            )}
            {hasSubmit && (
              <Button className={css.submit} disabled={busy || !hasAnswer} onPress={submit}>
                {t('brainTask.questionSubmit')}
              </Button>
            )}
          </div>
        </div>
      )}
    </section>
  )
}
