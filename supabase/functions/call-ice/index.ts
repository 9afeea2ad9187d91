import { forCallers } from '../_platform/function.ts'

const LIFE_S = 6 * 3600 // pages keep the list for 45 minutes, and a call may last long

/**
 * Relays for calls between computers behind routers, from the settings `TALVEK_TURN_URLS` (separated by commas) and
 * `TALVEK_TURN_SECRET`. Without them the list is empty and the page uses its own public servers.
 */
export default forCallers(async ({ caller, platform: { setting } }) => {
  const urls = setting('TALVEK_TURN_URLS')?.split(',').filter(Boolean)
  const secret = setting('TALVEK_TURN_SECRET')
  if (!urls?.length || !secret) return { iceServers: [] }
  // the relay knows the same secret and reads the end of the right from the name
  const username = `${Math.floor(Date.now() / 1000) + LIFE_S}:${caller.id}`
  const key = await crypto.subtle.importKey(
    'raw',
    new TextEncoder().encode(secret),
    { name: 'HMAC', hash: 'SHA-1' },
    false,
    ['sign'],
  )
  const signature = await crypto.subtle.sign('HMAC', key, new TextEncoder().encode(username))
  return {
    iceServers: [{ urls, username, credential: btoa(String.fromCharCode(...new Uint8Array(signature))) }],
  }
})
