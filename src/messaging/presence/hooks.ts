/*
 * One hook turns what is known about the other person into a line for the header, the other passes
 * the composer's state on to a publisher. The first listens to a store and keeps a clock of its
 * own, because a label can change by the mere passing of time. The second holds its publisher in a
 * ref, so the function given to the composer stays the same while chats and connections change.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { useMessenger } from '../MessengerProvider.tsx'
import type { ActivityPublisher } from './activity.ts'
import { lastSeenLabel } from './lastSeen.ts'
import { unknownPresence, type PeerPresence } from './presence.ts'

const CLOCK_MS = 1000

/** What the header of a direct chat says about the other person, while somebody looks at it. */
export function useChatPresence(conversationId: string, peerId: string | undefined, active: boolean) {
  const { presence } = useMessenger()
  const { t, language } = useTranslation()
  // `by` is the watch that the values belong to, compared by identity.
  const [seen, setSeen] = useState<{ by?: object; peer: PeerPresence }>({ peer: unknownPresence })
  const [now, setNow] = useState(Date.now)
  // Each chat and each return to it begins with nothing known.
  const watch = useMemo(
    () => (active && peerId ? { conversationId, peerId } : undefined),
    [conversationId, peerId, active],
  )

  useEffect(() => {
    if (!watch || !presence) return undefined
    const { store, stop } = presence.watchPeer(watch.conversationId, watch.peerId)
    const stopListening = store.subscribe((peer) => {
      setNow(Date.now())
      setSeen({ by: watch, peer })
    })
    const clock = setInterval(() => setNow(Date.now()), CLOCK_MS)
    return () => {
      clearInterval(clock)
      stopListening()
      stop()
    }
  }, [presence, watch])

  // After a change of chat, the first render still holds the former person's values; they must not
  // show under the new title.
  const peer = seen.by === watch ? seen.peer : unknownPresence
  const { activity, onlineUntil = 0, lastSeenAt, clockOffset } = peer
  // If this computer is a minute slow, the offset is 60,000 and brings `now` level with
  // `onlineUntil`.
  const serverNow = now + clockOffset
  const isBusy = active && activity !== 'idle'
  // Activity that is heard counts as being online, even before the next poll says so.
  const online = active && (isBusy || onlineUntil > serverNow)
  const label = isBusy
    ? t(`chatPresence.${activity}`)
    : online
      ? t('chat.online')
      : lastSeenLabel(lastSeenAt, language, t, serverNow)
  return { online, label }
}

/** Tells the other person what one is doing. Gives the function that the composer calls at each change. */
export function useChatActivity({
  conversationId,
  userId,
  active,
  hasText,
  records,
}: {
  /** None in a group: too many would hear it. */
  conversationId: string | undefined
  userId: string | undefined
  active: boolean
  hasText: boolean
  records: 'voice' | 'video' | undefined
}): (hasText: boolean) => void {
  const { presence } = useMessenger()
  const publisher = useRef<ActivityPublisher>(null)

  useEffect(() => {
    if (!active || !conversationId || !userId || !presence) return undefined
    const publishing = presence.publishChatActivity(conversationId, userId)
    publisher.current = publishing.publisher
    return () => {
      publisher.current = null
      publishing.dispose()
    }
  }, [presence, conversationId, userId, active])

  // Only emptying is passed on here. Text that appears without typing must not look like typing,
  // which comes through the returned function.
  useEffect(() => {
    if (!hasText) publisher.current?.input(false)
  }, [hasText])

  // Must stay below the effect that sets the ref, and share its dependencies: a new publisher
  // starts idle and has to learn of a recording already under way.
  useEffect(
    () => publisher.current?.record(records ?? 'idle'),
    [presence, conversationId, userId, active, records],
  )

  return useCallback((typing: boolean) => publisher.current?.input(typing), [])
}
