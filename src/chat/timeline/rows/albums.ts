// Photos that were sent together share one row. Each of them names all others, so that the row is complete before
// they are loaded.
import type { Message } from '../../../messaging/index.ts'

/** A photo of an album; one that isn't loaded yet is a placeholder with the right size. */
export type AlbumItem = Message & { albumPlaceholder?: true }

export type GroupedAlbums = {
  rows: readonly Message[]
  /** For each loaded photo of an album: what its row shows, in the album's order. */
  groups: ReadonlyMap<string, readonly AlbumItem[]>
}

const NO_GROUPS: GroupedAlbums['groups'] = new Map()

/** The whole record: a peer may give two albums one id. It stays the same while their photos arrive. */
export const albumKey = ({ conversationId, senderId, attachment }: Message) =>
  JSON.stringify([conversationId, senderId, attachment?.album?.id, attachment?.album?.items])

/** Keeps of each album the first of its messages. */
export function groupImageAlbums(messages: readonly Message[]): GroupedAlbums {
  const albums = new Map<string, Message[]>()
  for (const message of messages) {
    const album = message.kind === 'image' ? message.attachment?.album : undefined
    if (!album?.items.some(({ messageId }) => messageId === message.id)) continue
    const key = albumKey(message)
    const members = albums.get(key)
    if (!members) albums.set(key, [message])
    else if (!members.some(({ id }) => id === message.id)) members.push(message)
  }
  if (!albums.size) return { rows: messages, groups: NO_GROUPS }

  const groups = new Map<string, readonly AlbumItem[]>()
  for (const members of albums.values()) {
    const shown = albumItems(members)
    if (shown.length > 1) for (const { id } of members) groups.set(id, shown)
  }
  const seen = new Set<readonly AlbumItem[]>()
  const rows = messages.filter(({ id }) => {
    const group = groups.get(id)
    if (!group) return true
    const isFirst = !seen.has(group)
    seen.add(group)
    return isFirst
  })
  return { rows, groups }
}

function albumItems(members: readonly Message[]): AlbumItem[] {
  const [lead] = members.toSorted((a, b) => indexOf(a) - indexOf(b))
  const { attachment } = lead
  const album = attachment?.album
  if (!attachment || !album) return []
  const gone = new Set(members.flatMap(({ unavailableAlbumIds = [] }) => unavailableAlbumIds))
  return album.items.flatMap(({ messageId, width, height }, index): AlbumItem[] => {
    if (gone.has(messageId)) return []
    const loaded = members.find(({ id }) => id === messageId)
    if (loaded) return [loaded]
    return [
      {
        ...lead,
        id: messageId,
        albumPlaceholder: true,
        plaintext: '',
        attachment: {
          ...attachment,
          id: messageId,
          localUri: undefined,
          caption: undefined,
          width,
          height,
          album: { ...album, index },
        },
      },
    ]
  })
}

const indexOf = ({ attachment }: Message) => attachment?.album?.index ?? 0
