// One picture of each film and note that has played. It stands there until the film moves again, also when its chat
// is opened the next time.
import { createStore } from 'zustand/vanilla'

import type { Foundation, Message } from '../../messaging/index.ts'

const MOST = 32

type Caches = Pick<
  Foundation['caches'],
  | 'activeLocalCache'
  | 'observeMessageRemovals'
  | 'observeCacheEvictions'
  | 'observeCacheEnds'
  | 'observeMediaClears'
>
type Still = {
  image: string
  uri: string | undefined
  /** Names the encrypted file; unknown while an own film is on its way. */
  file: string | undefined
  roomEpoch: number
}

export type Stills = ReturnType<typeof createStills>

export function createStills(caches?: Caches) {
  /** By message. Whoever was in view last stands at the end. */
  const store = createStore<ReadonlyMap<string, Still>>(() => new Map())

  const roomEpoch = ({ conversationId }: Message) =>
    caches?.activeLocalCache()?.roomEpoch(conversationId) ?? 0

  function forget(isGone: (still: Still, id: string) => boolean) {
    const known = [...store.getState()]
    const left = known.filter(([id, still]) => !isGone(still, id))
    if (left.length < known.length) store.setState(new Map(left), true)
  }

  // What was deleted, or cleared from this computer, isn't shown by its picture either.
  caches?.observeMessageRemovals((_, messageId) => forget((_still, id) => id === messageId))
  caches?.observeCacheEvictions((gone) => forget(({ uri }) => uri === gone))
  caches?.observeMediaClears(() => forget(() => true))
  caches?.observeCacheEnds(() => forget(() => true))

  return {
    store,

    of(message: Message): string | undefined {
      const still = store.getState().get(message.id)
      const file = fileOf(message)
      const isSame = !still?.file || still.file === file
      return still && isSame && still.roomEpoch === roomEpoch(message) ? still.image : undefined
    },

    keep(message: Message, image: string) {
      const { id, attachment } = message
      const still = { image, uri: attachment?.localUri, file: fileOf(message), roomEpoch: roomEpoch(message) }
      const others = [...store.getState()].filter(([other]) => other !== id)
      store.setState(new Map([...others.slice(1 - MOST), [id, still]]), true)
    },

    /** These are the last to be forgotten. */
    inView(ids: readonly string[]) {
      const stills = store.getState() as Map<string, Still>
      for (const id of ids) {
        const still = stills.get(id)
        // Their order is nobody else's business: no one has to draw anything anew.
        if (still && stills.delete(id)) stills.set(id, still)
      }
    },
  }
}

const fileOf = ({ attachment }: Message) =>
  attachment?.encryptedPath && `${attachment.encryptedPath}:${attachment.encryptedNonce ?? ''}`

const known = new WeakMap<Caches, Stills>()

/** All chats of this page share them. */
export function stillsOf(caches: Caches | undefined): Stills {
  const stills = (caches && known.get(caches)) ?? createStills(caches)
  if (caches) known.set(caches, stills)
  return stills
}
