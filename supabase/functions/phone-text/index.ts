import { type Body, forEverybody, Refusal } from '../_platform/function.ts'
import { confirm } from '../phone-auth/requests.ts'

// Gateways call this with each text that comes in. Their key stands in the header `Authorization: Bearer …`, or for
// those that can't send one in the address, as `?key=…`. Each has its own names for the sender and the words.
const names = { from: ['from', 'sender', 'msisdn', 'phone'], text: ['text', 'body', 'message', 'content'] }

export default forEverybody(async ({ body, platform }, request) => {
  const { searchParams } = new URL(request.url)
  const key = platform.setting('TALVEK_TEXTS_KEY')
  const given = request.headers.get('authorization')?.replace(/^Bearer /i, '')
  if (!key || (given !== key && searchParams.get('key') !== key))
    throw new Refusal(403, 'Только для шлюза сообщений.')
  const told: Body = { ...Object.fromEntries(searchParams), ...body }
  const fields = new Map(Object.entries(told).map(([name, value]) => [name.toLowerCase(), value]))
  const read = (known: string[]) =>
    String((known.map((name) => fields.get(name)).find(Boolean) as string | number | undefined) ?? '')
  await confirm(platform, { from: read(names.from), text: read(names.text) })
  return {} // also for texts that nobody waits for: a gateway would send them again and again
})
