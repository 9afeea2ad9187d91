import type { TransferProgress } from './types.ts'

export type TransferProgresses = ReturnType<typeof createTransferProgresses>

/** How far each moving file has come. Whoever shows one listens to that one alone. */
export function createTransferProgresses() {
  const moving = new Map<string, TransferProgress>()
  const listeners = new Map<string, Set<() => void>>()
  return {
    fileTransferProgress: (messageId: string) => moving.get(messageId),

    observeFileTransfer(messageId: string, listener: () => void) {
      const mine = listeners.get(messageId) ?? new Set()
      listeners.set(messageId, mine.add(listener))
      return () => {
        mine.delete(listener)
        if (!mine.size && listeners.get(messageId) === mine) listeners.delete(messageId)
      }
    },

    /** Without a progress the transfer is over. */
    setFileTransferProgress(messageId: string, progress?: TransferProgress) {
      if (progress)
        moving.set(messageId, { ...progress, fraction: Math.min(1, Math.max(0, progress.fraction)) })
      else moving.delete(messageId)
      for (const listener of listeners.get(messageId) ?? []) listener()
    },
  }
}
