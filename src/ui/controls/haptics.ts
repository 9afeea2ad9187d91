const PAUSE_MS = 100

type Cue = 'selection' | 'longPress' | 'confirm' | 'warning'

// Vibration patterns, in ms.
const patterns: Record<Cue, number[]> = {
  selection: [8],
  longPress: [18],
  confirm: [12, 60, 12],
  warning: [20, 80, 20],
}

type Service = { now: () => number; vibrate: (pattern: number[]) => void }

/** One pause for all cues: two in quick succession feel like a fault. */
function createHaptics({ now, vibrate }: Service) {
  let quietUntil = -Infinity

  return (cue: Cue) => {
    const time = now()
    if (time < quietUntil) return
    quietUntil = time + PAUSE_MS
    try {
      vibrate(patterns[cue])
    } catch {
      // a machine that can't vibrate is no reason to fail a press
    }
  }
}

const give = createHaptics({
  now: () => performance.now(),
  vibrate: (pattern) => void navigator.vibrate?.(pattern),
})

export const hapticSelection = () => give('selection')
export const hapticLongPress = () => give('longPress')
export const hapticConfirm = () => give('confirm')
export const hapticWarning = () => give('warning')
