import { randomBytes } from 'node:crypto'
import { Hono } from 'hono'
import type { Platform } from '../../../supabase/functions/_platform/platform.ts'

type Text = Parameters<NonNullable<Platform['awaitText']>>[0]

/** A number that nobody has: what is texted to it comes in here. */
const RECIPIENT = '+447700900100'
const MOST_AWAITED = 200

/** Stands in for phones, their network and a gateway: whoever sees what is awaited opens an address to have sent it. */
export function createTexts({
  key,
  url,
  call,
  say,
}: {
  /** Known to the gateway alone. */
  key: string
  url: () => string
  /** Calls a function of the service. */
  call: (name: string, headers: Record<string, string>, body: object) => Promise<Response>
  say: (line: string) => void
}) {
  const awaited = new Map<string, Text>()
  const app = new Hono()

  async function receive(from: string, text: string) {
    const response = await call('phone-text', { Authorization: `Bearer ${key}` }, { from, text })
    if (!response.ok) throw new Error(`The text was refused: ${await response.text()}`)
  }

  app.get('/:id', async (context) => {
    const text = awaited.get(context.req.param('id'))
    if (!text) return context.text('Nobody waits for this text.', 404)
    await receive(text.from, text.text)
    return context.text(`"${text.text}" has come in from ${text.from}.`)
  })

  return {
    app,
    receive,
    settings: { TALVEK_TEXTS_KEY: key, TALVEK_TEXTS_NUMBER: RECIPIENT } as Record<string, string>,
    await(text: Text) {
      const id = randomBytes(9).toString('base64url')
      awaited.set(id, text)
      for (const oldest of awaited.keys()) if (awaited.size > MOST_AWAITED) awaited.delete(oldest)
      say(`Text "${text.text}" from ${text.from} to ${text.to}, or open ${url()}/texts/${id}`)
    },
  }
}
