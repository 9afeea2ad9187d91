/** Waits for all, also after one has failed: whoever clears up then finds nothing still being written. */
export async function allEnded<T extends readonly unknown[]>(work: T) {
  await Promise.allSettled(work)
  return Promise.all(work)
}
