/*
 * Draws one line about the Brain's work in a single room. It starts the shared activity, reads
 * this room's counts from its store, and has `selectRoomActivity` pick the one status and count to
 * show. With nothing picked it draws nothing; with counts but no available service it says so and
 * leaves the status out.
 */
import {
  alertCircleOutline,
  cloudOfflineOutline,
  helpCircleOutline,
  pauseCircleOutline,
  timeOutline,
} from 'ionicons/icons'
import { useEffect } from 'react'
import { useStore } from 'zustand'
import { useTranslation } from '../../i18n/index.ts'
import { Icon, type IconDrawing } from '../../ui/index.ts'
import { useAi } from '../AiProvider.tsx'
import { selectRoomActivity } from '../data/roomBrain/activity.ts'
import css from './BrainRoomActivity.module.css'

const WAITS: readonly string[] = ['waiting_input', 'waiting_approval']
/**
 * A status without an entry here gets the clock.
 */
const icons: Partial<Record<string, IconDrawing>> = {
  waiting_input: helpCircleOutline,
  waiting_approval: helpCircleOutline,
  uncertain: alertCircleOutline,
  paused: pauseCircleOutline,
}

/** Below an AI room's last message: what its Brain waits for, or works on. */
export function BrainRoomActivity({ roomId }: { roomId: string }) {
  const { t } = useTranslation()
  // Suspends until the AI code has loaded, and throws where the platform is switched off.
  const { activity } = useAi()
  // Many lines may call this, as only the first call has an effect. There is no cleanup: the watch
  // goes on when a line disappears.
  useEffect(() => activity.start(), [activity])
  const isKnown = useStore(activity.store, ({ snapshot }) => snapshot?.available)
  const counts = useStore(activity.store, ({ snapshot }) => snapshot?.rooms[roomId])
  const selected = selectRoomActivity(counts)
  // Has to stay below the hooks, which must run on each render.
  if (!selected) return null
  const { status, count } = selected

  // `|| undefined` drops the attribute altogether; React would write a false one out as "false",
  // which a `[data-waits]` selector still matches.
  return (
    <span className={css.line} data-waits={(isKnown && WAITS.includes(status)) || undefined}>
      <Icon icon={isKnown ? (icons[status] ?? timeOutline) : cloudOfflineOutline} size={13} />
      <span className={css.cut}>
        {isKnown
          ? `Brain · ${t(`brainTask.status.${status}`)} · ${count}`
          : t('brainTask.activityUnavailable')}
      </span>
    </span>
  )
}
