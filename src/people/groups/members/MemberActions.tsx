/*
 * Offers the actions on one member as a menu, with a second sheet to confirm removal. The step in
 * chosen decides which of the two is visible: menu leads to remove or closed, remove leads to
 * closed, and the parent holds that state. The owner gets the role, the AI rights where they
 * apply, and removal; another manager gets removal alone. The requests go to the messenger through
 * change.run, which blocks a second change and tells of failures.
 */
import {
  folderOpenOutline,
  folderOutline,
  personAddOutline,
  personRemoveOutline,
  shieldCheckmarkOutline,
  shieldOutline,
  sparklesOutline,
} from 'ionicons/icons'
import { useAuth } from '../../../accounts/index.ts'
import {
  useMessenger,
  type AiPermissions,
  type Conversation,
  type GroupMember,
} from '../../../messaging/index.ts'
import { AI_PLATFORM_ENABLED } from '../../../page/navigation/index.ts'
import { hapticConfirm } from '../../../ui/index.ts'
import { ConfirmSheet, SecureActionSheet, type SheetAction } from '../../../ui/sheets/index.ts'
import type { MemberChange } from './useMemberChange.ts'

/** Stays known while a sheet closes. */
export type ChosenMember = { member: GroupMember; step: 'menu' | 'remove' | 'closed' }

type Props = {
  group: Conversation
  chosen: ChosenMember | undefined
  onChange: (next: ChosenMember) => void
  change: MemberChange
}

/** What managers can do with one member. */
export function MemberActions({ group, chosen, onChange, change }: Props) {
  const userId = useAuth().user?.id
  const { removeGroupMember, setGroupMemberRole, setGroupMemberAiPermissions } = useMessenger()
  // Stands after the hooks, which React needs called in the same order on every render.
  if (!chosen) return null

  const { member, step } = chosen
  const name = member.displayName || member.handle
  const isAdmin = member.groupRole === 'admin'
  const go = (next: ChosenMember['step']) => onChange({ member, step: next })

  // The menu closes before the request starts, so progress shows in the member's row instead.
  // isAdmin picks both the wording and the new role: an admin is offered the withdrawing text and
  // becomes 'member'.
  const role: SheetAction = {
    id: 'member-role',
    ...(isAdmin ? withdrawing : appointing),
    onPress() {
      go('closed')
      void change.run(
        member.id,
        () => setGroupMemberRole(group.id, member.id, isAdmin ? 'member' : 'admin'),
        'Не удалось изменить права',
      )
    },
  }
  // Missing rights count as not granted. Both are needed as plain booleans, as a change to one
  // sends the pair.
  const rights = {
    canManageAiProject: member.canManageAiProject === true,
    canManageAiAgents: member.canManageAiAgents === true,
  }
  const permission = (right: keyof AiPermissions): SheetAction => ({
    ...aiRights[right][rights[right] ? 'withdraw' : 'grant'],
    id: aiRights[right].id,
    ...(rights[right] && { tone: 'danger' }),
    onPress() {
      go('closed')
      void change.run(
        member.id,
        async () => {
          // The pair goes out with one side flipped: with the project right true and the agents
          // right false, pressing the agents action sends true and true.
          await setGroupMemberAiPermissions(group.id, member.id, { ...rights, [right]: !rights[right] })
          hapticConfirm()
        },
        'Не удалось изменить права',
      )
    },
  })
  // Admins are left out: the wording for appointing says they manage the AI room in full already.
  const hasAiRights = AI_PLATFORM_ENABLED && !!group.aiRoom && !isAdmin
  const permissions = hasAiRights ? [permission('canManageAiProject'), permission('canManageAiAgents')] : []
  const remove: SheetAction = {
    id: 'remove-member',
    title: 'Удалить из группы',
    detail: 'Участник потеряет доступ к сообщениям группы',
    icon: personRemoveOutline,
    tone: 'danger',
    // Only moves to the confirm step; nothing is removed until onConfirm.
    onPress: () => go('remove'),
  }

  return (
    <>
      <SecureActionSheet
        visible={step === 'menu'}
        title={name || 'Участник'}
        subtitle={`@${member.handle} · управление участником`}
        actions={group.ownerId === userId ? [role, ...permissions, remove] : [remove]}
        onClose={() => go('closed')}
      />
      <ConfirmSheet
        visible={step === 'remove'}
        title="Удалить участника?"
        message={`${name} больше не сможет читать и отправлять сообщения в этой группе.`}
        confirmLabel="Удалить из группы"
        busy={!!change.busyId}
        onClose={() => go('closed')}
        onConfirm={() =>
          void change.run(
            member.id,
            async () => {
              await removeGroupMember(group.id, member.id)
              // Unlike the menu actions, this closes after the request: the confirm sheet shows
              // busy meanwhile and stays open if removal fails.
              go('closed')
            },
            'Не удалось удалить участника',
          )
        }
      />
    </>
  )
}

const appointing = {
  title: 'Сделать администратором',
  detail: 'Разрешить приглашать участников и полностью управлять AI-комнатой',
  icon: shieldCheckmarkOutline,
}
const withdrawing = {
  title: 'Снять права администратора',
  detail: 'Оставить обычным участником группы',
  icon: shieldOutline,
}

/**
 * Keyed by the right's name in AiPermissions, so permission finds its words with the same key it
 * flips.
 */
const aiRights = {
  canManageAiProject: {
    id: 'ai-project-permission',
    grant: {
      title: 'Разрешить управление проектом',
      detail: 'Участник сможет создать или привязать проект и настроить его подключения',
      icon: folderOpenOutline,
    },
    withdraw: {
      title: 'Запретить управление проектом',
      detail: 'Участник больше не сможет создавать и привязывать проект этой комнаты',
      icon: folderOutline,
    },
  },
  canManageAiAgents: {
    id: 'ai-agents-permission',
    grant: {
      title: 'Разрешить управление AI-агентами',
      detail: 'Участник сможет добавлять и удалять AI-агентов в этой комнате',
      icon: personAddOutline,
    },
    withdraw: {
      title: 'Запретить управление AI-агентами',
      detail: 'Участник больше не сможет добавлять и удалять агентов',
      icon: sparklesOutline,
    },
  },
} as const
