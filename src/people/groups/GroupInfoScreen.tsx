/*
 * Shows a group's page for the id in the route: a card, a notice on the secure chat and the list
 * of members. Anything that isn't a group in the messenger's state gets the not-found view, and an
 * effect sends the user back to the chats once loading is over. What gets past that check goes
 * through listMembers, whose rows and count feed the card and the list.
 */
import { peopleOutline, shieldCheckmarkOutline } from 'ionicons/icons'
import { useEffect } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { useConversation, useMessengerState } from '../../messaging/index.ts'
import { Page } from '../../page/layout/Page.tsx'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { Missing } from '../parts/Missing.tsx'
import { Notice } from '../parts/Notice.tsx'
import { GroupCard } from './GroupCard.tsx'
import { MemberList } from './members/MemberList.tsx'
import { listMembers } from './members/members.ts'

/** What a group is called, who is in it, and what they may do. */
export function GroupInfoScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { id = '' } = useScreenParams()
  const { user } = useAuth()
  const group = useConversation(id)
  const loading = useMessengerState((state) => state.loading)
  const isThere = group?.type === 'group'
  // While the state is loading, a group that isn't there yet may still come, so the not-found view
  // shows but nobody is sent away.
  const isGone = !isThere && !loading

  useEffect(() => {
    if (isGone) router.startOver('/chats')
  }, [isGone, router])

  if (!isThere) {
    return (
      <Missing
        icon={peopleOutline}
        text={t('group.notFound')}
        wayOut={t('group.backToChats')}
        onLeave={() => router.startOver('/chats')}
      />
    )
  }

  const { rows, count } = listMembers(group, user)
  return (
    <Page title={t('group.about')} backLabel="Назад к чату" scrollId="group-info-scroll">
      <GroupCard group={group} count={count} />
      <Notice icon={shieldCheckmarkOutline} title={t('group.secureChat')} text={t('group.secureChatHint')} />
      <MemberList group={group} rows={rows} count={count} />
    </Page>
  )
}
