// Small texts that outlive a restart and are no secret. The page keeps its origin, so its own storage will do;
// asynchronous, so that callers never depend on where the texts lie.

export const keyValue = {
  async get(key: string): Promise<string | null> {
    return localStorage.getItem(key)
  },
  /** In the order of the keys. */
  async getMany(keys: readonly string[]): Promise<(string | null)[]> {
    return keys.map((key) => localStorage.getItem(key))
  },
  async set(key: string, value: string): Promise<void> {
    localStorage.setItem(key, value)
  },
  async remove(key: string): Promise<void> {
    localStorage.removeItem(key)
  },
}

export type KeyValue = typeof keyValue
