/*
 * Carries out what a list offers for a chosen chat: renaming a group, leaving it, or deleting the
 * conversation. The caller owns the state: the chat and the step it has reached come in as chosen,
 * and moves go back through onChange, so a single step decides which of the three sheets is
 * visible. Pressing a menu entry moves the step on and keeps the chat; the messenger is called
 * here just for the removal, once that has been confirmed.
 */
import { createOutline, exitOutline, trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { hapticWarning, useAppAlert } from '../../ui/index.ts'
import { ConfirmSheet, SecureActionSheet, type SheetAction } from '../../ui/sheets/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { useMessenger, type Conversation } from '../../messaging/index.ts'
import { RenameGroupSheet } from '../groups/RenameGroupSheet.tsx'

export type ChosenChat = {
  chat: Conversation
  /**
   * In the closed step the chat is still set, so the sheets stay mounted and are hidden by
   * visible, not dropped with the whole component.
   */
  step: 'menu' | 'rename' | 'remove' | 'closed'
}

type Props = { chosen: ChosenChat | undefined; onChange: (next: ChosenChat) => void }

/** What can be done with a chat without opening it. */
export function ChatActions({ chosen, onChange }: Props) {
  const userId = useAuth().user?.id
  const { leaveGroup, deleteConversation } = useMessenger()
  const { showAlert } = useAppAlert()
  const [busy, setBusy] = useState(false)
  if (!chosen) return null

  const { chat, step } = chosen
  const isGroup = chat.type === 'group'
  // An owner deletes the group for everyone, other members just leave it. With owner 3 and user 7
  // this is true and picks the leave texts and leaveGroup; in a direct chat it is false whatever
  // the owner.
  const isLeaving = isGroup && chat.ownerId !== userId
  const go = (next: ChosenChat['step']) => onChange({ chat, step: next })

  async function remove() {
    setBusy(true)
    try {
      await (isLeaving ? leaveGroup(chat.id) : deleteConversation(chat.id))
      hapticWarning()
      // Reached on success alone: after a failure the step stays at remove, so the confirmation is
      // still there for another try.
      go('closed')
    } catch (error) {
      const failure = isLeaving ? 'Не удалось выйти из группы' : 'Группа не удалена'
      showAlert(failure, errorText(error, 'Проверьте соединение и повторите попытку'))
    }
    // The catch doesn't throw again, so this line ends the busy state after success and failure
    // alike.
    setBusy(false)
  }

  const renaming: SheetAction = {
    id: 'rename',
    title: 'Переименовать',
    detail: 'Новое название будет зашифровано',
    icon: createOutline,
    onPress: () => go('rename'),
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
      <RenameGroupSheet group={chat} visible={step === 'rename'} onClose={() => go('closed')} />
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

/**
 * Has to stand above removalTexts, which reads it while the module loads.
 */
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
