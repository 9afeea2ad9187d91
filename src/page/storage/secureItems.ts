import type { DesktopBridge } from '../../lib/bridge.ts'
import { keyValue } from './keyValue.ts'

/** The shell around the page; undefined in a plain browser. */
export const desktopBridge = (): DesktopBridge | undefined => globalThis.ruvoDesktop

// A plain page, as in development, has no better place for secrets than the key-value store. Inside the shell a
// refusal stays a failure: a secret must not end up in the clear because the safe place was busy.

export async function getSecureItem(key: string): Promise<string | null> {
  const bridge = desktopBridge()
  return bridge ? bridge.secureGet(key) : keyValue.get(key)
}

export async function setSecureItem(key: string, value: string): Promise<void> {
  const bridge = desktopBridge()
  await (bridge ? bridge.secureSet(key, value) : keyValue.set(key, value))
}

export async function removeSecureItem(key: string): Promise<void> {
  const bridge = desktopBridge()
  await (bridge ? bridge.secureRemove(key) : keyValue.remove(key))
}
