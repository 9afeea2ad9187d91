/*
 * Makes one channel model for the id among the screen's parameters and shows those parts of its
 * management that the loaded chat permits. The parts share the model's store, so an action in one
 * of them, and the reload after it, shows in the others too.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useCloud, useCloudClient } from '../CloudProvider.tsx'
import { CloudPage, CloudStatus, LoadAgain } from '../kit/index.ts'
import { Administrators } from './Administrators.tsx'
import { createChannel } from './channel.ts'
import { Invites } from './Invites.tsx'
import { Members } from './Members.tsx'
import { Settings } from './Settings.tsx'

export function ChannelManageScreen() {
  const { id = '' } = useScreenParams()
  // `Management` makes its channel once, on mounting. Without the key another id would go on
  // showing and changing the old channel.
  return (
    <CloudPage title="Управление каналом">
      <Management key={id} id={id} />
    </CloudPage>
  )
}

/** Shows everybody only what they have the right to look after. */
function Management({ id }: { id: string }) {
  const { call } = useCloudClient()
  const { refresh } = useCloud()
  const [channel] = useState(() => createChannel({ chatId: id, call, refreshInbox: refresh }))
  // `void` keeps the promise from being returned to React, which expects a cleanup function or
  // nothing.
  useEffect(() => void channel.reload(), [channel])

  const { chat, error, notice } = useStore(channel.store)
  // Until the chat is loaded there is neither an owner nor a permission, so no part is drawn.
  // Afterwards the settings depend on `is_owner` alone and the rest on permissions.
  const { is_owner, permissions = [] } = chat ?? {}
  return (
    <>
      <CloudStatus error={error} notice={notice} />
      {!chat && <LoadAgain failed={!!error} onPress={channel.reload} />}
      {is_owner && <Settings id={id} channel={channel} />}
      {permissions.includes('members') && <Invites channel={channel} />}
      {permissions.includes('members') && <Members channel={channel} />}
      {permissions.includes('admins') && <Administrators held={permissions} channel={channel} />}
    </>
  )
}
