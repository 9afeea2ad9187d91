/*
 * Lets somebody create bots and manage their own, by dialogue, by buttons or by typed commands.
 * One master, made when the screen is first drawn, holds the state and is handed to the dialogue,
 * the card and the command line, so all three act on the same bots. It calls the service through
 * the cloud client and gets the means to refresh the inbox. A new token is shown from the master's
 * state until it is hidden.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { appState } from '../../page/appState.ts'
import { webLink } from '../client/webLink.ts'
import { useCloud, useCloudClient } from '../CloudProvider.tsx'
import {
  CloudButton,
  CloudForm,
  CloudInput,
  CloudPage,
  CloudStatus,
  CloudText,
  CopyButton,
} from '../kit/index.ts'
import { BotCard } from './BotCard.tsx'
import { type BotMaster, createBotMaster } from './botMaster.ts'
import css from './BotMasterScreen.module.css'
import { Dialogue } from './Dialogue.tsx'

export const BotMasterScreen = () => (
  <CloudPage title="Мастер ботов">
    <Bots />
  </CloudPage>
)

function Bots() {
  const { call } = useCloudClient()
  const { refresh } = useCloud()
  // The initializer runs once per mount, so redrawing keeps the same master with its dialogue and
  // typed fields. It also keeps the `call` and `refresh` of that first drawing.
  const [master] = useState(() => createBotMaster({ call, appState, refreshInbox: refresh }))
  // What `open` returns goes to React as the effect's cleanup, which runs when the screen is left.
  useEffect(() => master.open(), [master])

  const { dialogue, bots, chosenId, error, notice, token } = useStore(master.store)
  // Looked up in the current list by id, so the card gets the bot's latest data after a reload,
  // and disappears when the bot is no longer listed.
  const chosen = bots.find(({ id }) => id === chosenId)
  // The list of bots shows at the dialogue's `bots` step and stays as long as one is chosen, so
  // the owner can switch from one card to another. The note about having none belongs to that step
  // alone.
  return (
    <>
      <CloudText quiet>
        Официальный сервис Talvek. Здесь можно создать бота и управлять своими ботами.
      </CloudText>
      <CloudStatus error={error} notice={notice} />
      {token && <NewToken token={token} onClose={master.hideToken} />}
      <Dialogue master={master} />
      {dialogue?.step === 'bots' && !bots.length && <CloudText quiet>У вас пока нет ботов.</CloudText>}
      {(dialogue?.step === 'bots' || chosen) &&
        bots.map((bot) => (
          <CloudButton
            key={bot.id}
            secondary
            title={`${bot.name} · @${bot.username}`}
            aria-pressed={bot === chosen}
            onPress={() => master.choose(bot)}
          />
        ))}
      {chosen && <BotCard bot={chosen} master={master} />}
      <CommandLine master={master} />
      <CloudText quiet>
        Создание бота даёт адрес и доступ к API. Чтобы он отвечал, подключите свою программу.
      </CloudText>
      <CloudButton
        secondary
        title="Документация API и polling"
        onPress={() => void window.open(webLink('/ru/developers'), '_blank', 'noreferrer')}
      />
    </>
  )
}

/** It was asked for far below, and must not be missed. */
const intoView = (card: HTMLElement | null) => card?.scrollIntoView({ block: 'center' })

/**
 * `intoView` is defined outside the component, so its identity is stable and React calls it when
 * the card appears. An inline function would be called again on each redraw and pull the page
 * back.
 */
const NewToken = ({ token, onClose }: { token: string; onClose: () => void }) => (
  <div ref={intoView} className={css.token} role="status">
    <CloudText>
      Токен создан. Скопируйте его сейчас и сохраните в настройках своей программы. После закрытия он больше
      не показывается.
    </CloudText>
    <code>{token}</code>
    <div className={css.pair}>
      <CopyButton title="Скопировать токен" text={token} />
      <CloudButton secondary title="Я сохранил — закрыть" onPress={onClose} />
    </div>
  </div>
)

/**
 * The typed text is kept here and not in the master. It is cleared only when `command` returns
 * something truthy; otherwise it stays to be corrected. Spaces alone leave the button disabled,
 * but the text is passed on untrimmed.
 */
function CommandLine({ master }: { master: BotMaster }) {
  const [text, setText] = useState('')
  // Selects `busy` alone, so other changes in the store don't redraw this form by themselves.
  const busy = useStore(master.store, (state) => state.busy)
  return (
    <CloudForm
      secondary
      title="Отправить команду"
      disabled={busy || !text.trim()}
      onPress={() => master.command(text) && setText('')}
    >
      <CloudInput
        label="Команда — необязательно"
        value={text}
        onChangeText={setText}
        autoCapitalize="none"
        spellCheck={false}
        placeholder="/start, /newbot, /mybots, /cancel или /help"
      />
    </CloudForm>
  )
}
