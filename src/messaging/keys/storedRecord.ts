import type { TextStore } from '../../service/surroundings.ts'

/** A value that memory holds and storage follows: many changes at once cost one write and lose none. */
export function createStoredRecord<T>({
  store,
  name,
  read,
  write,
}: {
  store: TextStore
  name: string
  read: (text: string | null) => T
  /** Null when nothing is left to store. */
  write: (value: T) => string | null
}) {
  let value: Promise<T> | undefined
  let writing: Promise<void> = Promise.resolve()
  let written: Promise<void> | undefined
  const get = () => (value ??= store.get(name).then(read))

  return {
    get,
    /** Stores the value as it stands when its turn comes. */
    save(): Promise<void> {
      written ??= writing = writing
        .catch(() => {})
        .then(async () => {
          written = undefined
          const text = write(await get())
          await (text === null ? store.remove(name) : store.set(name, text))
        })
      return written
    },
  }
}
