// Changes what a room's Brain remembers: one thing at a time, each once, however often it is asked for.
import type { RoomMemory, RoomMemoryCommand, RoomMemoryReceipt, RoomMemoryStatus } from '../../data/index.ts'

/**
 * 'failed' also covers a command whose outcome is unknown.
 */
export type MemoryFailure = 'stale' | 'forgotten' | 'forbidden' | 'unavailable' | 'failed'

/**
 * Holds error messages and error codes side by side, as memoryFailure looks up both.
 */
const failures: Partial<Record<string, MemoryFailure>> = {
  brain_memory_version_conflict: 'stale',
  brain_memory_command_conflict: 'stale',
  brain_memory_forgotten: 'forgotten',
  brain_memory_forbidden: 'forbidden',
  '42501': 'forbidden',
  PGRST202: 'unavailable',
  '42883': 'unavailable',
}

/**
 * The message is looked up before the code, and whatever neither explains is 'failed'. { code:
 * '42501' } has no message, so its code makes it 'forbidden'; null is read as an empty object.
 */
export function memoryFailure(error: unknown): MemoryFailure {
  const { message = '', code = '' } = (error ?? {}) as { message?: string; code?: string }
  return failures[message] ?? failures[code] ?? 'failed'
}

export function createMemoryControls({
  conversationId,
  current,
  newId,
  busy,
  send,
  applied,
  failed,
}: {
  conversationId: string
  /** Whether results still matter. */
  current: () => boolean
  newId: () => string
  busy: (memoryId?: string) => void
  send: (command: RoomMemoryCommand) => Promise<RoomMemoryReceipt>
  applied: (receipt: RoomMemoryReceipt) => void
  failed: (failure: MemoryFailure) => void
}) {
  // One flag for all entries: while any command is out, further requests are dropped.
  let isSending = false
  /** Not confirmed yet: the next try is the same command. */
  const pending = new Map<string, RoomMemoryCommand>()
  // Changes already confirmed, by the same key as `pending`.
  const finished = new Set<string>()

  return async function update(memory: RoomMemory, status: RoomMemoryStatus): Promise<void> {
    const { id: memoryId, version, editable } = memory
    if (!current() || isSending || !editable) return
    // An entry from another conversation, or without a whole version of at least 1, gives the
    // service nothing to compare with.
    if (memory.conversationId !== conversationId || !Number.isSafeInteger(version) || version! < 1)
      return failed('stale')
    // The version is part of the key: once an entry has moved from 3 to 4, the same status may be
    // asked for again.
    const change = JSON.stringify([memoryId, version, status])
    if (finished.has(change)) return
    const command = pending.get(change) ?? {
      memoryId,
      conversationId,
      expectedVersion: version!,
      status,
      commandId: newId(),
    }
    // Stored before sending and removed only on a receipt, so a failure leaves the command, with
    // its id, for the next try.
    pending.set(change, command)
    isSending = true
    busy(memoryId)
    try {
      const receipt = await send(command)
      pending.delete(change)
      finished.add(change)
      // The change is recorded as finished even when nobody is left to be told.
      if (current()) applied(receipt)
    } catch (error) {
      if (current()) failed(memoryFailure(error))
    }
    isSending = false
    if (current()) busy()
  }
}
