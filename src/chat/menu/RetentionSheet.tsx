/*
 * Lets somebody choose after how many minutes the history goes, or only read the current value if
 * they may not change it. The outer sheet picks between the two. The editing part holds the typed
 * text as its only state and derives the number, its validity and the pressed preset from it.
 * Saving hands a number from 1 to 60, or null, to `onSave`; closing afterwards is left to the
 * owner of `visible`.
 */
import { hourglassOutline } from 'ionicons/icons'
import { useId, useState, type KeyboardEvent } from 'react'

import { Button, ErrorLine, HapticPressable, Icon, moveWithArrows } from '../../ui/index.ts'
import { BottomSheet, SheetCancelButton } from '../../ui/sheets/index.ts'
import css from './RetentionSheet.module.css'

const PRESETS = [1, 5, 15, 30, 60]
/**
 * The input cuts after two digits and the error text names 60, so a higher limit has to be changed
 * in those places too.
 */
const LONGEST = 60

type Props = {
  visible: boolean
  /** None while it is off. */
  currentMinutes: number | undefined
  /**
   * When false, the value is shown without any control that could call `onSave`.
   */
  canManage: boolean
  busy: boolean
  onClose: () => void
  /** Null turns it off. */
  onSave: (minutes: number | null) => void
}

/** After how many minutes the messages of a chat go by themselves. */
export function RetentionSheet({ visible, canManage, ...rest }: Props) {
  // `onSave` stays inside `rest`, since only the editing part needs it.
  const { currentMinutes, busy, onClose } = rest
  return (
    <BottomSheet visible={visible} label={title} busy={busy} onClose={onClose} className={css.sheet}>
      <header className={css.heading}>
        <span className={css.tile}>
          <Icon icon={hourglassOutline} />
        </span>
        <h2>{title}</h2>
      </header>
      <p className={css.about}>
        После включения текущая история удалится через выбранное время. Новые сообщения будут удаляться через
        такой же срок после отправки.
      </p>
      {canManage ? (
        // Somebody else may change it meanwhile: then what was typed here is out of date.
        <Choice key={currentMinutes} {...rest} />
      ) : (
        <>
          <section className={css.panel}>
            <b>{currentMinutes ? `Сейчас: ${currentMinutes} мин.` : 'Сейчас выключено'}</b>
            <p>В группе эту настройку может менять только владелец или администратор.</p>
          </section>
          <Button className={css.wide} data-autofocus onPress={onClose}>
            Понятно
          </Button>
        </>
      )}
    </BottomSheet>
  )
}

const title = 'Автоудаление истории'

function Choice({ currentMinutes, busy, onClose, onSave }: Omit<Props, 'visible' | 'canManage'>) {
  // Read once per mount: a changed `currentMinutes` gets in through the `key` that mounts this
  // component afresh. While the setting is off, 15 is proposed.
  const [text, setText] = useState(String(currentMinutes ?? 15))
  const errorId = useId()
  // An empty field gives 0 and so counts as invalid without a check of its own; "05" gives 5 and
  // shows the preset 5 as pressed.
  const minutes = Number(text)
  // Being whole needs no test, because the input drops everything but digits. Of what two digits
  // can say, 0 and 61 to 99 are refused.
  const isValid = minutes >= 1 && minutes <= LONGEST

  function press({ key, nativeEvent }: KeyboardEvent) {
    // Enter does not go through the button, so the button's conditions are repeated here. While an
    // input method is composing, Enter belongs to it and must not save.
    if (key === 'Enter' && !nativeEvent.isComposing && isValid && !busy) onSave(minutes)
  }

  return (
    <>
      <div className={css.presets} onKeyDown={moveWithArrows}>
        {PRESETS.map((preset) => (
          <HapticPressable
            key={preset}
            aria-pressed={preset === minutes}
            disabled={busy}
            onPress={() => setText(String(preset))}
          >
            {preset}
          </HapticPressable>
        ))}
      </div>
      <label className={css.minutes}>
        <input
          data-autofocus
          inputMode="numeric"
          autoComplete="off"
          value={text}
          readOnly={busy}
          aria-invalid={!isValid}
          aria-describedby={errorId}
          onFocus={({ target }) => target.select()} // the first digit typed begins a new number
          onChange={({ target }) => setText(target.value.replace(/[^0-9]/g, '').slice(0, 2))}
          onKeyDown={press}
        />
        минут
      </label>
      <div className={css.error}>
        {!isValid && <ErrorLine id={errorId}>Введите целое число от 1 до 60</ErrorLine>}
      </div>
      <Button className={css.wide} busy={busy} disabled={!isValid} onPress={() => onSave(minutes)}>
        Включить автоудаление
      </Button>
      <Button look="plain" className={css.wide} disabled={busy} onPress={() => onSave(null)}>
        {currentMinutes ? 'Выключить автоудаление' : 'Оставить выключенным'}
      </Button>
      <SheetCancelButton disabled={busy} onClose={onClose} />
    </>
  )
}
