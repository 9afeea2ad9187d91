/*
 * Shows one bot with the forms and buttons to run it. What the owner types lives in the master's
 * store, not in the card: each input writes its field there, and the buttons call the master,
 * which takes the typed values from the same place. What is already in force, such as the status,
 * the delivery and the username, is read from `bot`. While the master is busy, the avatar and the
 * buttons that call it are disabled.
 */
import { useStore } from 'zustand'
import type { CloudBot } from '../../../supabase/functions/_cloud/contract.ts'
import { useTranslation } from '../../i18n/index.ts'
import { webLink } from '../client/webLink.ts'
import { CloudAvatar, CloudButton, CloudCard, CloudInput, CloudText, CopyButton } from '../kit/index.ts'
import type { BotFields, BotMaster } from './botMaster.ts'

type Props = { bot: CloudBot; master: BotMaster }

/** All that the owner of a bot can do with it. */
export function BotCard({ bot, master }: Props) {
  const { fields, busy } = useStore(master.store)
  const { id, username, avatar_file_id, status } = bot
  // Decides both the label and the order given: a paused bot offers to resume and calls
  // `pause(false)`, one of any other status calls `pause(true)`.
  const isPaused = status === 'paused'
  // Ties an input to one field of the store. A key typed under `url` sends `{ url: text }` to the
  // master, and the new value comes back through `fields`.
  const field = (name: keyof BotFields) => ({
    value: fields[name],
    onChangeText: (text: string) => master.type({ [name]: text }),
  })
  // For what a program reads or what must match exactly: a capital put in by a phone's keyboard
  // would change a command, an address or the secret, or spoil the confirmation.
  const plain = { autoCapitalize: 'none', spellCheck: false }

  return (
    <CloudCard>
      <CloudAvatar
        of={{ id, kind: 'bot' }}
        fileId={avatar_file_id}
        disabled={busy}
        onChange={master.saveAvatar}
      />
      <Delivery bot={bot} />
      <CopyButton secondary title="Скопировать ссылку на бота" text={webLink(`/b/${username}`)} />

      <CloudInput label="Название" {...field('name')} />
      <CloudInput multiline label="Описание" {...field('description')} />
      <CloudInput
        multiline
        label="Команды: команда — описание, каждая с новой строки"
        {...plain}
        {...field('commands')}
      />
      <CloudButton title="Сохранить сведения" disabled={busy} onPress={() => void master.saveDetails()} />

      <CloudInput
        label="Адрес webhook вашей программы"
        type="url"
        placeholder="https://example.com/webhook"
        {...plain}
        {...field('url')}
      />
      <CloudInput
        label="Секрет проверки webhook"
        type="password"
        autoComplete="off"
        {...plain}
        {...field('secret')}
      />
      <CloudButton
        title="Подключить webhook"
        disabled={busy || !fields.url || !fields.secret}
        onPress={() => void master.connect()}
      />
      <CloudButton
        secondary
        title="Проверить состояние подключения"
        disabled={busy}
        onPress={() => void master.reload()}
      />
      <CloudButton
        secondary
        title="Отключить webhook и использовать polling"
        disabled={busy}
        onPress={() => void master.disconnect()}
      />

      <CloudButton
        secondary
        title={isPaused ? 'Возобновить бота' : 'Приостановить бота'}
        disabled={busy}
        onPress={() => void master.pause(!isPaused)}
      />
      <CloudText quiet>Новый токен сразу отключит прежний. Обновите его в подключённой программе.</CloudText>
      <CloudButton
        secondary
        title="Выпустить новый токен"
        disabled={busy}
        onPress={() => void master.renewToken()}
      />

      <CloudInput label={`Для удаления введите ${username}`} {...plain} {...field('confirmation')} />
      <CloudButton
        secondary
        title="Удалить бота"
        disabled={busy || fields.confirmation !== username}
        onPress={() => void master.remove()}
      />
    </CloudCard>
  )
}

/** How events reach the owner's program, and how the last one did. */
function Delivery({ bot }: { bot: CloudBot }) {
  const { language } = useTranslation()
  const { username, status, delivery_mode, last_delivery_at, last_error } = bot
  // A pause outranks the way of delivery: a paused bot with a webhook reads as paused. Any mode
  // but `webhook` counts as polling.
  const state =
    status === 'paused'
      ? 'Бот приостановлен'
      : delivery_mode === 'webhook'
        ? 'Webhook настроен'
        : 'Используется polling'
  // The language shapes the date and time alone; the words around them are fixed. Without a
  // delivery time no date is made, as `new Date(null)` would show 1970.
  const last = last_delivery_at
    ? `Последняя доставка: ${new Date(last_delivery_at).toLocaleString(language, { dateStyle: 'short', timeStyle: 'short' })}`
    : 'События ещё не получены'
  // The error stands beside the last delivery and doesn't replace it, so both can be seen at once.
  return (
    <div>
      <CloudText>
        @{username} · {state}
      </CloudText>
      <CloudText quiet>
        {last}
        {last_error && `\nОшибка доставки: ${last_error.category}, ${last_error.status}`}
      </CloudText>
    </div>
  )
}
