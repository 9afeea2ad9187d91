/*
 * Lists a channel's invitations and join requests and lets an administrator create, copy, revoke,
 * approve or decline them. Both lists come from the channel's store and aren't edited here: a
 * press starts an action there, and the reload after it brings the new lists.
 */
import { useState } from 'react'
import { useStore } from 'zustand'
import { webLink } from '../client/webLink.ts'
import { CloudButton, CloudCard, CloudText, CopyButton } from '../kit/index.ts'
import css from './cards.module.css'
import type { Channel } from './channel.ts'

/** The links by which people come in, and those who ask to be let in. */
export function Invites({ channel }: { channel: Channel }) {
  // Both lists are empty until a load has read them. Revoked invitations have been left out by
  // then, so what remains can be copied.
  const { invites, requests, busy } = useStore(channel.store)
  // Belongs to the next invitation, not to the channel. It is sent with `invite`, and changing it
  // leaves existing links as they are.
  const [needsApproval, setNeedsApproval] = useState(false)
  // The switch names the way that is set now, not the one that a press would bring. With false it
  // reads as direct entry, and `invite(false)` follows.
  return (
    <>
      <CloudCard>
        <h2 className={css.heading}>Приглашения</h2>
        <CloudButton
          secondary
          title={needsApproval ? 'Вступление с одобрением заявки' : 'Прямое вступление по ссылке'}
          onPress={() => setNeedsApproval(!needsApproval)}
        />
        <CloudButton
          title="Создать приглашение"
          disabled={busy}
          onPress={() => void channel.invite(needsApproval)}
        />
        {invites.map(({ id, token, approval_required }) => (
          <CloudCard key={id}>
            <CloudText>{approval_required ? 'С одобрением' : 'Прямое вступление'}</CloudText>
            <div className={css.pair}>
              <CopyButton secondary title="Скопировать приглашение" text={webLink(`/j/${token}`)} />
              <CloudButton secondary title="Отозвать ссылку" onPress={() => void channel.revoke(id)} />
            </div>
          </CloudCard>
        ))}
      </CloudCard>
      <CloudCard>
        <h2 className={css.heading}>Заявки на вступление: {requests.length}</h2>
        {requests.map(({ id, user_id }) => (
          <CloudCard key={id}>
            <CloudText>{user_id}</CloudText>
            <div className={css.pair}>
              <CloudButton title="Одобрить" disabled={busy} onPress={() => void channel.approve(id)} />
              <CloudButton
                secondary
                title="Отклонить"
                disabled={busy}
                onPress={() => void channel.decline(id)}
              />
            </div>
          </CloudCard>
        ))}
      </CloudCard>
    </>
  )
}
