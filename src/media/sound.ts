// One thing sounds at a time: whoever begins silences whoever sounded before, in whatever chat or call that was.

export type Sound = ReturnType<typeof createSound>

export function createSound() {
  let current: { silence: () => void } | null = null
  return {
    /** `silence` is called when somebody else begins. To be given back when the sound ends by itself. */
    take(silence: () => void): () => void {
      const mine = { silence }
      const before = current
      current = mine
      before?.silence()
      return () => {
        if (current === mine) current = null
      }
    },
  }
}

/** The page has one pair of loudspeakers. */
export const sound = createSound()
