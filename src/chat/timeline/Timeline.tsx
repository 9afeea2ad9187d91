/*
 * Draws the messages and calls of the open chat as rows and moves the scroller to wherever
 * `follow` points. Messages come from the messenger state; `rowsOf` merges them with the calls,
 * and a hook limits how many older rows are drawn at first. The drawn rows then feed scrolling,
 * the held message and the jump to a target. Clicks, focus and keys are handled once on the
 * scroller rather than per row.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState, type Ref } from 'react'

import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState, type Message } from '../../messaging/index.ts'
import { Spinner } from '../../ui/index.ts'
import { useChat, useSlice } from '../useChat.ts'
import { EmptyHistory } from './blank/EmptyHistory.tsx'
import { HistoryLoadingSkeleton } from './blank/HistoryLoadingSkeleton.tsx'
import { FloatingDate } from './FloatingDate.tsx'
import { createGestures } from './input/gestures.ts'
import { createRowKeys } from './input/keys.ts'
import { rowHolds, type TimelineRow as Row } from './rows/rows.ts'
import { glideTo, standAt, toNewest } from './scroller.ts'
import css from './Timeline.module.css'
import { TimelineRow } from './TimelineRow.tsx'
import { useHeldMessage } from './useHeldMessage.ts'
import { useScrolling } from './useScrolling.ts'

/** Drawn before anything else. */
const AT_ONCE = 40
/** The rest follows piece by piece, whenever there is time. */
const AT_LEISURE = 80
/**
 * After this long the browser runs the waiting piece even if it was never idle.
 */
const LATEST_MS = 500
/**
 * One shared array: a new `[]` from the selector each time would look like a change and make the
 * rows be computed again.
 */
const NO_MESSAGES: readonly Message[] = []

/** The messages of the open chat. `end` is the free room below the newest. */
export function Timeline({ end }: { end: Ref<HTMLDivElement> }) {
  const view = useChat()
  const voice = useTranslation()
  const { conversationId, userId, follow, search, selection, rowsOf } = view
  const calls = useSlice(view.calls, ({ items }) => items)
  const messages = useMessengerState((state) => state.messages[conversationId] ?? NO_MESSAGES)
  const ready = useMessengerState((state) => state.history[conversationId]?.ready ?? false)
  const hasLater = useMessengerState((state) => state.history[conversationId]?.hasLater ?? false)
  const hasEarlier = useMessengerState((state) => state.history[conversationId]?.hasEarlier ?? false)
  const inGroup = useMessengerState(
    ({ conversations }) => conversations.find(({ id }) => id === conversationId)?.type === 'group',
  )
  const chosen = useSlice(selection, ({ ids }) => ids)
  const inMenu = useSlice(view.actions, (state) => state.selection?.message.id)
  const highlighted = useSlice(follow, (state) => state.highlighted)
  const hit = useSlice(search, ({ hits, index }) => hits[index])
  const target = useSlice(follow, (state) => state.target)

  const all = useMemo(
    () => rowsOf(messages, calls, { ready, hasEarlier, hasLater }),
    [rowsOf, messages, calls, ready, hasEarlier, hasLater],
  )
  // A message to jump to may be among the older rows not drawn yet, so all are drawn while such a
  // target is set.
  const rows = useNewestFirst(all, target?.to === 'message')

  const scroller = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const onScroll = useScrolling({ scroller, list, rows })
  useHeldMessage({ scroller, list, rows, id: inMenu })

  // Runs before the browser paints, so a jump at once is not preceded by a frame at the old place.
  useLayoutEffect(() => {
    if (!target) return
    if (target.to === 'newest') {
      toNewest(scroller.current!)
    } else {
      // Finds the element by the index of its row, which relies on each row being exactly one
      // child of the list, in the same order.
      const row = list.current!.children[rows.findIndex((one) => rowHolds(one, target.id))]
      if (row) void (target.atOnce ? standAt(row) : glideTo(scroller.current!, row))
    }
    follow.arrived(target)
  }, [target, rows, follow])

  // Created once per mount. `onKeyDown` is taken out because the row keys need the same event;
  // spread with the rest, it would be replaced by the handler below.
  const [{ onKeyDown, ...gestures }] = useState(() => createGestures(view))
  const [keys] = useState(createRowKeys)

  return (
    <>
      <div
        ref={scroller}
        className={css.scroller}
        {...gestures}
        onFocus={keys.onFocus}
        onKeyDown={(event) => {
          keys.onKeyDown(event)
          onKeyDown(event)
        }}
        onScroll={onScroll}
      >
        <div ref={end} className={css.end} />
        <div ref={list} role="feed" className={css.list}>
          {rows.map((row, index) => (
            <TimelineRow
              key={row.key}
              row={row}
              voice={voice}
              userId={userId}
              inGroup={inGroup}
              selecting={chosen.size > 0}
              selected={chosen.has(row.message.id)}
              chosen={row.album && chosen.size > 0 ? chosen : undefined}
              marked={rowHolds(row, inMenu) || rowHolds(row, highlighted) || rowHolds(row, hit)}
              isStop={index === rows.length - 1}
            />
          ))}
        </div>
        {/* Seen only by whoever is faster than the service. */}
        {hasEarlier && rows.length > 0 && (
          <div className={css.earlier}>
            <Spinner />
          </div>
        )}
      </div>
      {!rows.length && (ready ? <EmptyHistory /> : <HistoryLoadingSkeleton />)}
      <FloatingDate />
    </>
  )
}

/** Older rows join piece by piece. What was drawn once stays: somebody may be reading it. */
function useNewestFirst(rows: readonly Row[], needsAll: boolean): readonly Row[] {
  // A key and not an index, because indexes shift when earlier messages are put in front.
  const [oldest, setOldest] = useState<string>()
  const known = rows.findIndex(({ key }) => key === oldest)
  // With 200 rows the first drawing starts at 160, the next at 80, the last at 0. Should the
  // remembered row be gone, `known` is -1 and everything is drawn.
  const first = needsAll ? 0 : Math.max(0, oldest === undefined ? rows.length - AT_ONCE : known)
  // Setting state while rendering makes React render again at once; the comparison of keys ends
  // that after one round.
  if (rows.length && rows[first].key !== oldest) setOldest(rows[first].key)

  const next = first > 0 ? rows[Math.max(0, first - AT_LEISURE)].key : undefined
  // Each piece changes `next`, which schedules the following one until row 0 is reached. The
  // cleanup drops a piece that is out of date.
  useEffect(() => {
    if (next === undefined) return undefined
    const idle = requestIdleCallback(() => setOldest(next), { timeout: LATEST_MS })
    return () => cancelIdleCallback(idle)
  }, [next])
  // Keeps the same array while nothing changed, so the effects that depend on the rows do not run
  // again.
  return useMemo(() => rows.slice(first), [rows, first])
}
