const ANOTHER_TRY_AFTER_MS = 2000

/** For code of its own file. One that can't be read just now is read again: nobody could do without it. */
export async function untilLoaded<Loaded>(load: () => Promise<Loaded>): Promise<Loaded> {
  for (;;) {
    try {
      return await load()
    } catch {
      await new Promise((resolve) => setTimeout(resolve, ANOTHER_TRY_AFTER_MS))
    }
  }
}
