/*
 * Collects what a new channel needs, creates it and leaves for a screen of that channel. The
 * answers are held in the component's own state, as there is no channel model before there is an
 * id. Who may read the channel decides which further field is shown, whether a username is sent
 * and where the router goes afterwards.
 */
import { useState } from 'react'
import { useRouter } from '../../page/navigation/index.ts'
import { createChanges } from '../client/changes.ts'
import { messageOf } from '../client/errors.ts'
import { useCloud, useCloudClient } from '../CloudProvider.tsx'
import { CloudButton, CloudCard, CloudInput, CloudPage, CloudText } from '../kit/index.ts'

export const NewChannelScreen = () => (
  <CloudPage title="Создать канал">
    <NewChannel />
  </CloudPage>
)

function NewChannel() {
  const router = useRouter()
  const { call } = useCloudClient()
  const { refresh } = useCloud()
  // The initializer runs once, so the same `change` serves repeated attempts while the form is
  // mounted.
  const [change] = useState(() => createChanges(call))
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const [username, setUsername] = useState('')
  // Undefined until somebody chooses. That is why the buttons compare with true and false: neither
  // looks pressed at first, and the channel can't be created yet.
  const [isPublic, setIsPublic] = useState<boolean>()
  const [needsApproval, setNeedsApproval] = useState(false)
  const [error, setError] = useState('')
  const [isCreating, setIsCreating] = useState(false)

  // Takes a plain boolean, as the button stays disabled while the choice is undefined.
  async function create(is_public: boolean) {
    setIsCreating(true)
    setError('')
    try {
      // A username typed before switching to closed stays in the state but isn't sent: the spread
      // of false adds nothing.
      const { id } = await change('channels.create', {
        name,
        description,
        is_public,
        creates_join_request: needsApproval,
        ...(is_public && { username }),
      })
      // Not awaited, so a slow inbox doesn't hold up the way to the new channel.
      void refresh()
      // Replacing keeps the filled form out of the way back, where it could be sent a second time.
      router.replace(is_public ? '/cloud/[id]' : '/channels/[id]', { id }) // a closed one needs its invitations first
    } catch (error) {
      setError(messageOf(error, 'Не удалось создать канал'))
      // Reset on failure alone. After success the button stays busy until the screen is replaced,
      // so a second press can't create another channel.
      setIsCreating(false)
    }
  }

  // A name of nothing but spaces doesn't count, though a valid one is sent as typed. A public
  // channel needs a username as well, a closed one doesn't.
  return (
    <>
      <CloudInput autoFocus label="Название канала" value={name} onChangeText={setName} maxLength={80} />
      <CloudInput
        multiline
        label="Описание — необязательно"
        value={description}
        onChangeText={setDescription}
      />
      <CloudCard>
        <CloudText>Кто сможет читать канал?</CloudText>
        <CloudButton
          title="Публичный — доступен в поиске и по ссылке"
          secondary={isPublic !== true}
          aria-pressed={isPublic === true}
          onPress={() => setIsPublic(true)}
        />
        <CloudButton
          title="Закрытый — только по приглашению"
          secondary={isPublic !== false}
          aria-pressed={isPublic === false}
          onPress={() => setIsPublic(false)}
        />
      </CloudCard>
      {isPublic === false && (
        <CloudButton
          secondary
          title={needsApproval ? 'Вступление после одобрения заявки' : 'Прямое вступление по приглашению'}
          onPress={() => setNeedsApproval(!needsApproval)}
        />
      )}
      {isPublic && (
        <CloudInput
          label="Уникальное имя для поиска"
          value={username}
          onChangeText={setUsername}
          autoCapitalize="none"
          spellCheck={false}
          placeholder="moy_kanal"
          hint="5–32 латинские буквы, цифры или _. Первая — буква."
        />
      )}
      <CloudText quiet>
        Публикации канала обрабатываются сервером. Сквозное шифрование здесь не используется.
      </CloudText>
      {error && <CloudText error>{error}</CloudText>}
      <CloudButton
        title="Создать канал"
        busy={isCreating}
        disabled={!name.trim() || isPublic === undefined || (isPublic && !username)}
        onPress={() => void create(!!isPublic)}
      />
    </>
  )
}
