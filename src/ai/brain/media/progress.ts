/** Of a film that the service makes: still made, waiting to be posted, or looked for again. Never made twice. */
export type MediaJobStage = 'generating' | 'delivering' | 'retrying'
export type MediaProgress = { count: number; stage: MediaJobStage }

const STAGES: readonly MediaJobStage[] = ['generating', 'delivering', 'retrying']

const rooms = new Map<string, Map<string, MediaJobStage>>()
const finished = new Set<string>()
const listeners = new Set<() => void>()
/** What a hook reads: the same object as long as nothing changed. */
const shown = new Map<string, MediaProgress>()

function changed() {
  shown.clear()
  for (const tell of listeners) tell()
}

const keyOf = (room: string, job: string) => `${room}:${job}`

function put(room: string, jobs: Map<string, MediaJobStage>) {
  if (jobs.size) rooms.set(room, jobs)
  else rooms.delete(room)
  changed()
}

export function subscribeMediaProgress(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function readMediaProgress(room: string): MediaProgress | undefined {
  const jobs = rooms.get(room)
  if (!jobs) return undefined
  const stages = [...jobs.values()]
  const progress = shown.get(room) ?? {
    count: jobs.size,
    stage: STAGES.find((stage) => stages.includes(stage))!,
  }
  shown.set(room, progress)
  return progress
}

export function trackMediaJobs(room: string, ids: readonly string[], stage: MediaJobStage): void {
  const jobs = new Map(rooms.get(room))
  for (const id of ids) if (id && !finished.has(keyOf(room, id))) jobs.set(id, stage)
  put(room, jobs)
}

export function finishMediaJob(room: string, id: string): void {
  finished.add(keyOf(room, id))
  const jobs = new Map(rooms.get(room))
  jobs.delete(id)
  put(room, jobs)
}

/** What the service tells of a room takes the place of all that was known. */
export function reconcileMediaJobs(room: string, jobs: readonly { id: string; pending: boolean }[]): void {
  const known = jobs.filter(({ id }) => !finished.has(keyOf(room, id)))
  put(room, new Map(known.map(({ id, pending }) => [id, pending ? 'generating' : 'delivering'])))
}

/** Somebody else signs in. */
export function clearMediaProgress(): void {
  rooms.clear()
  finished.clear()
  changed()
}
