import { createStore } from 'zustand/vanilla'

import type { AttachmentKind, LocalCache } from '../../../../messaging/index.ts'

/** In the order in which they are listed. */
export const mediaKinds: readonly AttachmentKind[] = ['image', 'video', 'audio', 'document']

type MemoryState = {
  /** Nothing until it was read for the first time. */
  media: readonly { kind: AttachmentKind; bytes: number }[]
  historyBytes: number
  /** What is to be cleared. */
  chosen: ReadonlySet<AttachmentKind>
  isClearing: boolean
  problem?: string | undefined
}

/** How much room chats and files take on this computer. These words are the same in every language. */
export function createMemory({ getLocalCache }: { getLocalCache: () => Promise<LocalCache | null> }) {
  const store = createStore<MemoryState>(() => ({
    media: [],
    historyBytes: 0,
    chosen: new Set(mediaKinds),
    isClearing: false,
  }))
  const set = store.setState

  async function load() {
    try {
      const cache = await getLocalCache()
      if (!cache) return set({ problem: 'Постоянное хранилище доступно в новой версии приложения.' })
      const [stats, historyBytes] = await Promise.all([cache.stats(), cache.historyBytes()])
      const bytesOf = (kind: AttachmentKind) => stats.find((row) => row.kind === kind)?.bytes ?? 0
      set({ historyBytes, media: mediaKinds.map((kind) => ({ kind, bytes: bytesOf(kind) })) })
    } catch {
      set({ problem: 'Не удалось прочитать хранилище' })
    }
  }

  return {
    store,

    show() {
      set({ problem: undefined })
      return load()
    },

    toggle: (kind: AttachmentKind) =>
      set(({ chosen }) => {
        const next = new Set(chosen)
        if (!next.delete(kind)) next.add(kind)
        return { chosen: next }
      }),

    /** Files that are open or yet to be sent stay. */
    async clear() {
      set({ isClearing: true, problem: undefined })
      try {
        await (await getLocalCache())?.clearMedia([...store.getState().chosen])
      } catch {
        set({ problem: 'Часть кэша не удалось очистить. Закройте открытое видео и попробуйте ещё раз.' })
      }
      await load()
      set({ isClearing: false })
    },
  }
}

export type Memory = ReturnType<typeof createMemory>
