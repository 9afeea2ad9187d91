/*
 * Turns what a person changes on a task card into commands for the service, or refuses. Goal and
 * budget are checked against the latest runtime and come back as a result with a reason, while the
 * picture and file functions throw errors with fixed codes. Both of those take their outside work
 * as ports and ask `current()` again after waiting, so that nothing collected for one room ends up
 * in another. Restoring is stricter than adding: each file has to match the id and type that the
 * snapshot names.
 */
import { WORKING } from '../../../../supabase/functions/_brain/rules/statuses.ts'
import type {
  BrainDocument,
  BrainImage,
  BrainRuntime,
  BrainTaskCommand,
  BrainTaskSnapshot,
} from '../../../../supabase/functions/_brain/rules/wire.ts'

const GOAL_CHARACTERS = 32_000
const MOST_FILES = 4
const SMALLEST_IMAGE = 16
const LARGEST_IMAGE = 5_242_880
/**
 * 12 MiB for all pictures together, which is less than four of the largest: two of 5 MiB fit, a
 * third doesn't.
 */
const LARGEST_TOTAL = 12_582_912
const IMAGE_TYPES = ['image/png', 'image/jpeg', 'image/webp']
const MOST_EURO = 100_000_000

type Amended = Omit<Extract<BrainTaskCommand, { kind: 'amend' }>, 'kind'>
type Refused<Reason> = { ok: false; reason: Reason }
type Runtime = BrainRuntime | undefined

/** The task as it is now, when it is still the one that the card shows and can be changed. */
function same(card: Runtime, latest: Runtime, statuses: readonly string[]): BrainRuntime | undefined {
  // The revision may differ from the card's, the plan version may not. The caller gets `latest`,
  // so its command expects the newest revision: a card at revision 5 and a task at 6 give 6.
  const isSame =
    card?.version === '3' &&
    !!card.taskId &&
    latest?.version === '3' &&
    latest.taskId === card.taskId &&
    [latest.revision, latest.planVersion].every((number) => Number.isSafeInteger(number) && number !== 0) &&
    latest.planVersion === card.planVersion &&
    statuses.includes(latest.status)
  return isSame ? latest : undefined
}

/**
 * A budget can be changed in these statuses; a goal also in "uncertain".
 */
const BUDGETED = [...WORKING, 'waiting_input', 'waiting_approval', 'paused']

export function taskAmendmentCommand(
  text: string,
  card: Runtime,
  latest: Runtime,
  images?: BrainImage[],
  documents?: Amended['documents'],
): Refused<'changed' | 'text'> | ({ ok: true; taskId: string; expectedRevision: number } & Amended) {
  const runtime = same(card, latest, [...BUDGETED, 'uncertain'])
  if (!runtime) return { ok: false, reason: 'changed' }
  const prompt = text.trim()
  // The length is taken after trimming, so spaces around a goal of exactly 32,000 characters don't
  // get it refused.
  if (!prompt || prompt.length > GOAL_CHARACTERS) return { ok: false, reason: 'text' }
  // Pictures and documents are copied field by field, which keeps any further properties of the
  // caller's objects out of the command. A list that wasn't given leaves no key, an empty one is
  // sent as empty.
  return {
    ok: true,
    taskId: runtime.taskId,
    expectedRevision: runtime.revision,
    planVersion: runtime.planVersion,
    prompt,
    ...(images && { images: images.map(({ id, mimeType, data }) => ({ id, mimeType, data })) }),
    ...(documents && {
      documents: documents.map(({ id, name, mimeType, data, byteLength }) => ({
        id,
        name,
        mimeType,
        data,
        ...(byteLength !== undefined && { byteLength }),
      })),
    }),
  }
}

/** "12,5" and "12.5": euros with at most six places. */
export function parseTaskBudget(text: string, minimum: number): number | null {
  // A comma is a decimal sign and never groups thousands: "1,000" is one euro, and "1,000.5" fails
  // because it ends up with two points.
  const written = text.trim().replaceAll(',', '.')
  if (!/^\d+(?:\.\d{1,6})?$/.test(written) || !Number.isFinite(minimum) || minimum < 0) return null
  const value = Number(written)
  // The minimum itself is allowed, the upper limit is not. Zero is refused even when the minimum
  // is 0.
  return value > 0 && value < MOST_EURO && value >= minimum ? value : null
}

export function taskBudgetCommand(
  text: string,
  card: Runtime,
  latest: Runtime,
): Refused<'changed' | 'amount'> | { ok: true; taskId: string; expectedRevision: number; budgetEur: number } {
  const runtime = same(card, latest, BUDGETED)
  if (!runtime) return { ok: false, reason: 'changed' }
  // What the task has already cost is the lowest budget it can get. Without usage the minimum is
  // 0.
  const budgetEur = parseTaskBudget(text, runtime.usage?.estimatedCostEur ?? 0)
  if (budgetEur === null) return { ok: false, reason: 'amount' }
  return { ok: true, taskId: runtime.taskId, expectedRevision: runtime.revision, budgetEur }
}

const invalid = () => new Error('brain_invalid_task_images')
const changed = () => new Error('brain_input_restore_changed')
const unavailable = () => new Error('brain_input_original_unavailable')

/**
 * The size in bytes of base64 text, worked out from its length without decoding. "AAAA" gives 3,
 * "AAA=" gives 3 - 1 = 2, and "AA==" gives 3 - 2 = 1.
 */
const bytesOf = (data: string) =>
  Math.floor((3 * data.length) / 4) - (data.endsWith('==') ? 2 : data.endsWith('=') ? 1 : 0)

export async function prepareTaskImageChanges<Picked extends { uri: string }>(
  picked: readonly Picked[],
  ports: {
    current: () => boolean
    /**
     * Has to give bare base64: a prefix such as that of a data URL would be counted as picture
     * bytes and sent along.
     */
    read: (uri: string) => Promise<string>
    id: () => string
    mime: (image: Picked) => string
  },
): Promise<BrainImage[]> {
  if (!ports.current()) throw changed()
  if (!picked.length || picked.length > MOST_FILES) throw invalid()
  const images: BrainImage[] = []
  let total = 0
  // One after the other, so that the total is known before the next file is read. One bad picture
  // refuses the whole choice; no shorter list comes back.
  for (const image of picked) {
    const mimeType = ports.mime(image)
    if (!IMAGE_TYPES.includes(mimeType)) throw invalid()
    const data = await ports.read(image.uri)
    // Reading takes time, and the person may have moved on meanwhile. This comes before the size
    // check, so a change is reported as such and not as a bad picture.
    if (!ports.current()) throw changed()
    const size = bytesOf(data)
    total += size
    if (!data || size < SMALLEST_IMAGE || size > LARGEST_IMAGE || total > LARGEST_TOTAL) throw invalid()
    images.push({ id: ports.id(), mimeType, data })
  }
  return images
}

type RoomImage = { conversationId: string; id: string; mimeType: string; data: string }
type Restored = {
  id: string
  conversationId: string
  kind: string
  attachment?: { kind?: string; mimeType?: string; fileName?: string; localUri?: string }
}
type OriginalsPorts = {
  snapshot: BrainTaskSnapshot
  roomId: string
  current: () => boolean
  cached: () => Promise<readonly RoomImage[]>
  restore: (ids: string[]) => Promise<{ images: Restored[]; release: () => void }>
  read: (uri: string) => Promise<string>
  restoreDocuments?: (ids: string[]) => Promise<{ documents: Restored[]; release: () => void }>
  readDocument?: (attachment: NonNullable<Restored['attachment']>, id: string) => Promise<BrainDocument>
}

/** The very files that a paused task began with; nothing takes their place. */
export async function collectTaskOriginals(
  ports: OriginalsPorts,
): Promise<Extract<BrainTaskCommand, { kind: 'restore_inputs' }>> {
  const { snapshot, current } = ports
  const { runtime, inputRestoration } = snapshot
  const { images = [], documents = [] } = inputRestoration ?? {}
  // Images and documents share one set of ids: the same id in both lists makes the restoration
  // impossible, just like a double within one.
  const ids = [...images, ...documents].map(({ id }) => id)
  const isPossible =
    current() &&
    runtime.version === '3' &&
    runtime.status === 'paused' &&
    !!runtime.taskId &&
    !!runtime.revision &&
    !!runtime.planVersion &&
    !!ids.length &&
    images.length <= MOST_FILES &&
    documents.length <= MOST_FILES &&
    new Set(ids).size === ids.length
  if (!isPossible) throw changed()
  // Images come first; if one of them can't be had, the documents aren't asked for at all.
  const foundImages = images.length ? await originalImages(ports, images) : []
  const foundDocuments = documents.length ? await originalDocuments(ports, documents) : []
  return {
    kind: 'restore_inputs',
    planVersion: runtime.planVersion,
    images: foundImages,
    ...(documents.length && { documents: foundDocuments }),
  }
}

/** After every wait: the room on the screen may be another one. */
async function still<T>({ current }: OriginalsPorts, wait: Promise<T>): Promise<T> {
  // The promise is already running when it gets here. Its own failure passes through unchanged,
  // before the room is checked.
  const value = await wait
  if (!current()) throw changed()
  return value
}

async function originalImages(
  ports: OriginalsPorts,
  wanted: { id: string; mimeType: string }[],
): Promise<BrainImage[]> {
  const { roomId } = ports
  const cached = await still(ports, ports.cached())
  // A cached picture counts when room, id and type all agree and it has data. Anything else is
  // treated as missing and restored.
  const known = wanted.flatMap(({ id, mimeType }) => {
    const image = cached.find(
      (one) => one.conversationId === roomId && one.id === id && one.mimeType === mimeType && one.data,
    )
    return image ? { id, mimeType, data: image.data } : []
  })
  const missing = wanted.filter(({ id }) => !known.some((image) => image.id === id))
  if (!missing.length) return known
  // Not wrapped in `still`: that could throw before the `try` begins, and `release` would never be
  // called. The loop checks the room first thing instead.
  const { images, release } = await ports.restore(missing.map(({ id }) => id))
  try {
    const restored: BrainImage[] = []
    for (const { id, mimeType } of missing) {
      if (!ports.current()) throw changed()
      const message = images.find(
        (one) => one.id === id && one.conversationId === roomId && one.kind === 'image',
      )
      const uri = message?.attachment?.localUri
      const data = uri && (await still(ports, ports.read(uri)))
      if (!data) throw unavailable()
      restored.push({ id, mimeType, data })
    }
    // Cached pictures come first, so the order can differ from the wanted one: of a, b and c with
    // only b cached, the result is b, a, c. Match them by id.
    return [...known, ...restored]
  } finally {
    // Runs after the last read, and also when a read fails or the room has changed.
    release()
  }
}

type WantedDocument = { id: string; name: string; mimeType: string; byteLength: number }

async function originalDocuments(ports: OriginalsPorts, wanted: WantedDocument[]): Promise<BrainDocument[]> {
  const { roomId, restoreDocuments, readDocument } = ports
  // Both document ports are optional, but a task that began with documents can't be restored
  // without them.
  if (!restoreDocuments || !readDocument) throw unavailable()
  const { documents, release } = await restoreDocuments(wanted.map(({ id }) => id))
  try {
    const found: BrainDocument[] = []
    for (const { id, name, mimeType, byteLength } of wanted) {
      if (!ports.current()) throw changed()
      const message = documents.find((one) => one.id === id && one.conversationId === roomId)
      const { attachment } = message ?? {}
      const isSame =
        message?.kind === 'document' &&
        attachment?.kind === 'document' &&
        attachment.mimeType === mimeType &&
        attachment.fileName === name
      if (!isSame) throw unavailable()
      const document = await still(ports, readDocument(attachment, id))
      // The message matched already; this checks what was really read, and adds the byte length,
      // which the message doesn't carry.
      const { id: readId, name: readName, mimeType: type, byteLength: length } = document
      if (readId !== id || readName !== name || type !== mimeType || length !== byteLength)
        throw unavailable()
      found.push(document)
    }
    return found
  } finally {
    release()
  }
}
