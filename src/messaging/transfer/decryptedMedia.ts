/** A readable file held by the page alone: an object URL and its size. */
type Held = { uri: string; size: number }

export type DecryptedMedia = ReturnType<typeof createDecryptedMedia>

/** Keeps opened attachments in memory while there is no cache on disk. */
export function createDecryptedMedia({
  revoke = (uri) => URL.revokeObjectURL(uri),
}: { revoke?: (uri: string) => void } = {}) {
  const entries = new Map<string, Held>()
  const owned = new Set<string>()
  const pending = new Map<string, Promise<Held>>()
  let version = 0

  const keyOf = (messageId: string, mime: string) => `${messageId}:${mime}`

  function get(messageId: string, mime: string, size?: number): string | undefined {
    const held = entries.get(keyOf(messageId, mime))
    return held && (size === undefined || size === held.size) ? held.uri : undefined
  }

  async function load(key: string, loader: () => Promise<Held>): Promise<Held> {
    const began = version
    const held = await loader()
    if (began !== version) {
      revoke(held.uri)
      throw new Error('media_session_changed')
    }
    entries.set(key, held)
    owned.add(held.uri)
    return held
  }

  return {
    get,
    owns: (uri: string) => owned.has(uri),
    version: () => version,

    /** Those who ask for the same file at the same time share one loading. */
    async restore(messageId: string, mime: string, loader: () => Promise<Held>, size?: number) {
      const known = get(messageId, mime, size)
      if (known) return known
      const key = keyOf(messageId, mime)
      let run = pending.get(key)
      if (!run) {
        run = load(key, loader).finally(() => {
          if (pending.get(key) === run) pending.delete(key)
        })
        pending.set(key, run)
      }
      const held = await run
      if (size !== undefined && size !== held.size) throw new Error('media_size_mismatch')
      return held.uri
    },

    /** For addresses made for a single use; those kept here live until they are cleared. */
    releaseDecryptedAttachmentUri(uri: string) {
      if (!owned.has(uri)) revoke(uri)
    },

    clear() {
      version += 1
      for (const uri of owned) revoke(uri)
      owned.clear()
      entries.clear()
      pending.clear()
    },
  }
}
