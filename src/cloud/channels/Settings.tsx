/*
 * Edits a channel's name, description, visibility and username as a draft in the channel's store.
 * Typing changes `fields` alone, and `saveSettings` sends them together. The avatar goes its own
 * way: `saveAvatar` sends it at once and leaves the draft unsaved.
 */
import { useStore } from 'zustand'
import { CloudAvatar, CloudButton, CloudCard, CloudInput } from '../kit/index.ts'
import type { Channel } from './channel.ts'

export function Settings({ id, channel }: { id: string; channel: Channel }) {
  const { chat, fields, busy } = useStore(channel.store)
  // The draft, while `chat` is what the channel is known to be. The username field is locked by
  // `chat.username`, so typing a first name doesn't lock it halfway.
  const { name, description, username, isPublic } = fields
  // Switching the visibility shows or hides the username field at once, but readers are affected
  // no sooner than the draft is saved.
  return (
    <CloudCard>
      <CloudAvatar
        of={{ id, kind: 'channel' }}
        fileId={chat?.avatar_file_id}
        disabled={busy}
        onChange={channel.saveAvatar}
      />
      <CloudInput label="Название" value={name} onChangeText={(text) => channel.type({ name: text })} />
      <CloudInput
        multiline
        label="Описание"
        value={description}
        onChangeText={(text) => channel.type({ description: text })}
      />
      <CloudButton
        secondary
        title={isPublic ? 'Публичный канал — изменить на закрытый' : 'Закрытый канал — изменить на публичный'}
        onPress={() => channel.type({ isPublic: !isPublic })}
      />
      {isPublic && (
        <CloudInput
          label="Имя для поиска"
          value={username}
          onChangeText={(text) => channel.type({ username: text })}
          disabled={!!chat?.username}
          autoCapitalize="none"
          spellCheck={false}
        />
      )}
      <CloudButton title="Сохранить" disabled={busy} onPress={() => void channel.saveSettings()} />
    </CloudCard>
  )
}
