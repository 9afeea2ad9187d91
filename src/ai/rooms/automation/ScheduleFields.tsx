/*
 * Edits the schedule in a trigger form: the rhythm, the times, the time zone and the first and
 * last dates. The form belongs to the parent and goes back through onChange as a whole new object;
 * only the day and the text of a time about to be added are kept here. withTime and withoutTime
 * decide what is allowed, and their undefined becomes a warning. Without canManage the values can
 * be seen but not changed.
 */
import { useId, useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useAppAlert } from '../../../ui/index.ts'
import { AppChip } from '../../kit/index.ts'
import css from './ScheduleFields.module.css'
import { readTime, type TriggerForm, withoutTime, withTime } from './trigger.ts'
import type { TriggerProps } from './TriggerCard.tsx'
import { wordsIn } from './words.ts'

export function ScheduleFields({ form, isUntouched, canManage, onChange }: TriggerProps) {
  const words = wordsIn(useTranslation().language)
  const { showAlert } = useAppAlert()
  // Days count from 1, so day 1 is words.days[0]. Used for weekly slots only; withTime ignores it
  // for daily times.
  const [day, setDay] = useState(1)
  const [time, setTime] = useState('')
  const { weekly, slots, times } = form
  const warn = (text: string) => showAlert(words.schedule, text, undefined, { tone: 'warning' })

  function add() {
    const next = withTime(form, day, time)
    // Undefined means text that is no time, or a list that already has 24 entries. The typed text
    // stays, so it can be corrected.
    if (!next) return warn(words.invalidTime)
    onChange(next)
    setTime('')
  }
  // A string is a daily time, an object is a weekly slot; withoutTime tells them apart by that. It
  // refuses to take the last one, so removing can't leave a schedule empty.
  function remove(gone: Parameters<typeof withoutTime>[1]) {
    const next = withoutTime(form, gone)
    if (next) onChange(next)
    else warn(words.oneTime)
  }
  const timeChip = (label: string, gone: Parameters<typeof withoutTime>[1]) => (
    <AppChip
      key={label}
      label={canManage ? `${label}\u00A0 ×` : label}
      onPress={canManage ? () => remove(gone) : undefined}
    />
  )
  // The name picks both the label and the property of the form. Text is stored as typed, even half
  // a date: the zone is checked by canSave, the dates not before triggerFrom. For data-proposed,
  // undefined leaves the attribute out, where false would be written as "false".
  const field = (name: 'timezone' | 'startsOn' | 'endsOn', placeholder: string, maxLength?: number) => (
    <Field
      label={words[name]}
      placeholder={placeholder}
      maxLength={maxLength}
      readOnly={!canManage}
      data-proposed={isUntouched || undefined}
      value={form[name]}
      onChange={(text) => onChange({ ...form, [name]: text })}
    />
  )
  // Changes only the flag. Daily times and weekly slots both stay in the form, so switching back
  // brings the earlier ones up again.
  const rhythm = (label: string, isWeekly: TriggerForm['weekly']) => (
    <AppChip
      label={label}
      active={weekly === isWeekly}
      onPress={canManage ? () => onChange({ ...form, weekly: isWeekly }) : undefined}
    />
  )

  return (
    <>
      <div className={css.chips}>
        {rhythm(words.daily, false)}
        {rhythm(words.weekly, true)}
      </div>
      <h3 className={css.label}>{words.times}</h3>
      <div className={css.chips}>
        {weekly
          ? slots.map((slot) => timeChip(`${words.days[slot.day - 1]} ${slot.time}`, slot))
          : times.map((known) => timeChip(known, known))}
      </div>
      {canManage && (
        <>
          {weekly && <h3 className={css.label}>{words.day}</h3>}
          <div className={css.add}>
            {weekly &&
              words.days.map((name, at) => (
                <AppChip key={name} label={name} active={day === at + 1} onPress={() => setDay(at + 1)} />
              ))}
            <input
              className={css.time}
              aria-label={words.times}
              placeholder="09:00"
              maxLength={5}
              value={time}
              onChange={({ target }) => setTime(target.value)}
              onKeyDown={({ key, nativeEvent }) => {
                // While an input method is composing, Enter accepts the composed text and must not
                // add a time.
                if (key === 'Enter' && !nativeEvent.isComposing) add()
              }}
            />
            <AppChip label={words.add} active={!!readTime(time)} onPress={add} />
          </div>
        </>
      )}
      {field('timezone', 'UTC')}
      <div className={css.dates}>
        {field('startsOn', 'YYYY-MM-DD', 10)}
        {field('endsOn', 'YYYY-MM-DD', 10)}
      </div>
    </>
  )
}

type FieldProps = {
  label: string
  placeholder: string
  maxLength: number | undefined
  readOnly: boolean
  'data-proposed': true | undefined
  value: string
  onChange: (text: string) => void
}

/**
 * onChange is taken out of the spread because it expects the text, not the DOM event. useId gives
 * each field its own id, which its label needs to point at the right input.
 */
function Field({ label, onChange, ...input }: FieldProps) {
  const id = useId()
  return (
    <div>
      <label htmlFor={id} className={css.label}>
        {label}
      </label>
      <input
        {...input}
        id={id}
        className={css.field}
        autoComplete="off"
        spellCheck={false}
        onChange={({ target }) => onChange(target.value)}
      />
    </div>
  )
}
