import { createOutline, exitOutline, trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useAuth } from '../../accounts/index.ts'
import {
  ConfirmSheet,
  hapticConfirm,
  hapticWarning,
  SecureActionSheet,
  TextEditorSheet,
  useAppAlert,
  type SheetAction,
} from '../../frame/ui/index.ts'
import { errorText } from '../../chat/errorText.ts'
import { useMessenger, type Conversation } from '../../messaging/index.ts'

export type ChosenChat = {
  chat: Conversation
  step: 'menu' | 'rename' | 'remove' | 'closed'
}

type Props = { chosen: ChosenChat | undefined; onChange: (next: ChosenChat) => void }

/** What can be done with a chat without opening it. */
export function ChatActions({ chosen, onChange }: Props) {
  const userId = useAuth().user?.id
  const { renameGroup, leaveGroup, deleteConversation } = useMessenger()
  const { showAlert } = useAppAlert()
  const [title, setTitle] = useState('')
  const [busy, setBusy] = useState(false)
  if (!chosen) return null

  const { chat, step } = chosen
  const isGroup = chat.type === 'group'
  const isLeaving = isGroup && chat.ownerId !== userId
  const go = (next: ChosenChat['step']) => onChange({ chat, step: next })

  async function run(work: () => Promise<void>, failure: string) {
    setBusy(true)
    try {
      await work()
      go('closed')
    } catch (error) {
      showAlert(failure, errorText(error, 'Проверьте соединение и повторите попытку'))
    }
    setBusy(false)
  }

  function rename() {
    const name = title.trim()
    if (!name) return
    void run(async () => {
      await renameGroup(chat.id, name)
      hapticConfirm()
    }, 'Название не сохранено')
  }

  const remove = () =>
    run(
      async () => {
        await (isLeaving ? leaveGroup(chat.id) : deleteConversation(chat.id))
        hapticWarning()
      },
      isLeaving ? 'Не удалось выйти из группы' : 'Группа не удалена',
    )

  const renaming: SheetAction = {
    id: 'rename',
    title: 'Переименовать',
    detail: 'Новое название будет зашифровано',
    icon: createOutline,
    onPress() {
      setTitle(chat.title)
      go('rename')
    },
  }
  const text = removalTexts[isLeaving ? 'leave' : isGroup ? 'group' : 'direct']
  const removing: SheetAction = { ...text.action, id: 'remove', tone: 'danger', onPress: () => go('remove') }

  return (
    <>
      <SecureActionSheet
        visible={step === 'menu'}
        title={chat.title || 'Чат'}
        subtitle={isGroup ? 'Управление зашифрованной группой' : 'Управление защищённой перепиской'}
        actions={isGroup && chat.canManageMembers !== false ? [renaming, removing] : [removing]}
        onClose={() => go('closed')}
      />
      <TextEditorSheet
        visible={step === 'rename'}
        title="Переименовать группу"
        description="Новое название шифруется на телефоне до сохранения."
        placeholder="Название группы"
        submitLabel="Сохранить"
        busy={busy}
        value={title}
        onChangeText={setTitle}
        onClose={() => go('closed')}
        onSubmit={rename}
      />
      <ConfirmSheet
        {...text.question}
        visible={step === 'remove'}
        busy={busy}
        onClose={() => go('closed')}
        onConfirm={() => void remove()}
      />
    </>
  )
}

const erased = 'Сообщения и вложения будут стёрты'

const removalTexts = {
  leave: {
    action: { title: 'Покинуть группу', detail: 'Удалит группу только из вашего списка', icon: exitOutline },
    question: {
      title: 'Покинуть группу?',
      message: 'Группа исчезнет только у вас. Остальные участники продолжат переписку.',
      confirmLabel: 'Покинуть',
    },
  },
  group: {
    action: { title: 'Удалить группу', detail: erased, icon: trashOutline },
    question: {
      title: 'Удалить группу?',
      message: 'Это навсегда удалит переписку и зашифрованные вложения для всех участников.',
      confirmLabel: 'Удалить группу',
    },
  },
  direct: {
    action: { title: 'Удалить чат', detail: erased, icon: trashOutline },
    question: {
      title: 'Удалить чат?',
      message: 'Это навсегда удалит переписку и зашифрованные вложения для обоих участников.',
      confirmLabel: 'Удалить чат',
    },
  },
}
