/*
 * Lists a group's members with their roles and opens the sheets to manage or invite them. One
 * useMemberChange is shared by the rows, MemberActions and InviteSheet, so a change begun in one
 * place disables the buttons that could start another. Pressing a row goes to the profile, while
 * the ellipsis button sets chosen, which MemberActions then moves from step to step.
 */
import { chevronForward, ellipsisHorizontal, personAddOutline } from 'ionicons/icons'
import { useState, type ReactNode } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { useTranslation } from '../../../i18n/index.ts'
import type { Conversation, GroupMember } from '../../../messaging/index.ts'
import { AI_PLATFORM_ENABLED, useRouter } from '../../../page/navigation/index.ts'
import { Button, Icon, IconButton, Spinner } from '../../../ui/index.ts'
import { PersonButton } from '../PersonButton.tsx'
import { InviteSheet } from './InviteSheet.tsx'
import { MemberActions, type ChosenMember } from './MemberActions.tsx'
import css from './MemberList.module.css'
import { canManage, roleOf } from './members.ts'
import { useMemberChange } from './useMemberChange.ts'

/**
 * count may be above rows.length while members are still to be listed: with 2 rows and a count of
 * 8, the syncing line shows.
 */
type Props = { group: Conversation; rows: readonly GroupMember[]; count: number }

export function MemberList({ group, rows, count }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const userId = useAuth().user?.id
  const change = useMemberChange()
  // undefined until a menu is first opened; after that it keeps the last member with the step
  // 'closed'.
  const [chosen, setChosen] = useState<ChosenMember>()
  const [isInviting, setIsInviting] = useState(false)

  return (
    <section>
      <h2 className={css.heading}>
        {t('group.participants')} <span className={css.count}>{count}</span>
      </h2>
      <ul className={css.list}>
        {rows.map((member) => {
          const name = member.displayName || member.handle
          // Marks the one row being changed; the menu buttons of the other rows look at whether
          // busyId is set at all. During an invitation busyId is the invited person's, so until
          // they are listed no row shows a spinner, yet the menus are off.
          const isBusy = change.busyId === member.id
          // False for oneself and the owner. A managed row has the menu button where the others
          // have the chevron or the label for oneself.
          const isManaged = canManage(member, group, userId)
          return (
            <li key={member.id}>
              <PersonButton
                person={member}
                avatarSize={50}
                note={<Role member={member} group={group} />}
                aria-label={`Открыть профиль ${name}`}
                disabled={isBusy}
                onPress={() => router.push('/profile/[id]', { id: member.id })}
                end={
                  member.id === userId ? (
                    <span className={css.you}>{t('common.you')}</span>
                  ) : (
                    !isManaged && <Icon icon={chevronForward} size={16} className={css.chevron} />
                  )
                }
              />
              {isBusy ? (
                <span className={css.busy}>
                  <Spinner />
                </span>
              ) : (
                isManaged && (
                  <IconButton
                    icon={ellipsisHorizontal}
                    label={`Управление участником ${name}`}
                    className={css.more}
                    disabled={!!change.busyId}
                    onPress={() => setChosen({ member, step: 'menu' })}
                  />
                )
              )}
            </li>
          )
        })}
      </ul>
      {rows.length < count && <p className={css.syncing}>{t('group.syncing')}</p>}
      {group.canManageMembers && (
        <Button
          look="muted"
          icon={personAddOutline}
          className={css.invite}
          disabled={!!change.busyId}
          onPress={() => setIsInviting(true)}
        >
          Пригласить участника
        </Button>
      )}
      <MemberActions group={group} chosen={chosen} onChange={setChosen} change={change} />
      <InviteSheet
        group={group}
        listed={rows}
        visible={isInviting}
        onClose={() => setIsInviting(false)}
        change={change}
      />
    </section>
  )
}

function Role({ member, group }: { member: GroupMember; group: Conversation }): ReactNode {
  const role = roleOf(member, group)
  if (role === 'owner') {
    return (
      <>
        {' · '}
        <span className={css.owner}>Владелец чата</span>
      </>
    )
  }
  // An admin's AI rights aren't listed one by one, in line with MemberActions, which offers no
  // such switches for admins.
  if (role === 'admin') return ' · Администратор'
  if (!AI_PLATFORM_ENABLED) return null
  // A right not held leaves a falsy value in the array, for which React renders nothing: with the
  // project right alone, the note is ' · Проект'.
  const rights = [member.canManageAiProject && 'Проект', member.canManageAiAgents && 'AI-агенты']
  return rights.map((right) => right && ` · ${right}`)
}
