/*
 * Draws whichever question the bot-making dialogue stands at, going by `dialogue.step` in the
 * store. The step comes from the service: a press sends an action through `master`, and the next
 * card appears once the reload after it has stored a new dialogue. What is typed lives in the same
 * store, not in a component.
 */
import { useStore } from 'zustand'
import { CloudButton, CloudCard, CloudForm, CloudInput, CloudText, LoadAgain } from '../kit/index.ts'
import type { BotMaster } from './botMaster.ts'
import css from './BotMasterScreen.module.css'

const questions = {
  name: {
    label: 'Как будет называться ваш бот?',
    placeholder: 'Мой магазин',
    autoCapitalize: 'sentences',
  },
  username: {
    label: 'Придумайте имя для поиска',
    placeholder: 'magazin_bot',
    autoCapitalize: 'none',
    spellCheck: false,
    hint: '5–32 символа. Латинские буквы, цифры и _. Первая — буква, окончание — bot. Имя должно быть свободным.',
  },
} as const

/** How a bot is made: one question after the other. */
export function Dialogue({ master }: { master: BotMaster }) {
  const { dialogue, busy, error } = useStore(master.store)
  // Without a dialogue it isn't known which question is next, so nothing can be answered until a
  // reload succeeds.
  if (!dialogue) return <LoadAgain failed={!!error} onPress={master.reload} />
  const { step, draft } = dialogue
  const cancel = (
    <CloudButton secondary title="Отменить" disabled={busy} onPress={() => void master.cancel()} />
  )

  // The key makes a new Question for the second step, so `autoFocus` takes effect again. The typed
  // answer isn't lost by that, as it is in the store.
  if (step === 'name' || step === 'username')
    return (
      <CloudCard>
        <Question key={step} step={step} master={master} />
        {cancel}
      </CloudCard>
    )
  if (step === 'confirm')
    return (
      <CloudCard>
        <CloudText>{`${draft.name}\n@${draft.username}`}</CloudText>
        <CloudButton title="Создать бота" disabled={busy} onPress={() => void master.confirm()} />
        {cancel}
      </CloudCard>
    )
  // With no question open there are two ways on, and both use `begin`, which first lets go of the
  // chosen bot.
  return (
    <CloudCard>
      <div className={css.pair}>
        <CloudButton title="Создать бота" disabled={busy} onPress={() => void master.begin('/newbot')} />
        <CloudButton
          secondary
          title="Мои боты"
          disabled={busy}
          onPress={() => void master.begin('/mybots')}
        />
      </div>
    </CloudCard>
  )
}

function Question({ step, master }: { step: keyof typeof questions; master: BotMaster }) {
  const { answer, busy } = useStore(master.store)
  // `trim` serves the check alone: "  " keeps the button disabled, while " Кофе " is sent with its
  // spaces.
  return (
    <CloudForm title="Продолжить" disabled={busy || !answer.trim()} onPress={() => void master.answer()}>
      <CloudInput {...questions[step]} autoFocus value={answer} onChangeText={master.typeAnswer} />
    </CloudForm>
  )
}
