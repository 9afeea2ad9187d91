import { personRemoveOutline, shieldCheckmarkOutline, shieldOutline } from 'ionicons/icons'
import { useAuth } from '../../../accounts/index.ts'
import { useMessenger, type Conversation, type GroupMember } from '../../../messaging/index.ts'
import { ConfirmSheet, SecureActionSheet, type SheetAction } from '../../../ui/index.ts'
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
  const { removeGroupMember, setGroupMemberRole } = useMessenger()
  if (!chosen) return null

  const { member, step } = chosen
  const name = member.displayName || member.handle
  const isAdmin = member.groupRole === 'admin'
  const go = (next: ChosenMember['step']) => onChange({ member, step: next })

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
  const remove: SheetAction = {
    id: 'remove-member',
    title: 'Удалить из группы',
    detail: 'Участник потеряет доступ к сообщениям группы',
    icon: personRemoveOutline,
    tone: 'danger',
    onPress: () => go('remove'),
  }

  return (
    <>
      <SecureActionSheet
        visible={step === 'menu'}
        title={name || 'Участник'}
        subtitle={`@${member.handle} · управление участником`}
        actions={group.ownerId === userId ? [role, remove] : [remove]}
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
