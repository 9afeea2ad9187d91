/*
 * Fetches a web page for the agent and returns it as plain text, with the page named as the
 * source. The address must first be among those that addressesIn gathers from what people wrote;
 * the same set decides whether the tool is useful for a task. After that `open` follows redirects,
 * `firstOf` bounds the bytes that are read, and HTML is converted to text.
 */
import { convert } from 'html-to-text'
import { z } from 'zod'
import { type Reach, reachOf } from '../../_platform/reach.ts'
import { decode, describe } from '../../link-preview/describe.ts'
import type { Task } from '../task/task.ts'
import { ToolFailure, working } from './tool.ts'

const PAGE_BYTES = 2_000_000
const CHARACTERS = 20_000
const DEADLINE_MS = 15_000
const REDIRECTS = 5

export function addressesOf(text: string): Set<string> {
  const found = text.match(/https?:\/\/[^\s<>"'`]+/giu) ?? []
  // Closing punctuation is trimmed first, so an address written as '/a).' is kept as '/a'. What
  // URL.parse can't read gives null and drops out through the empty list. The set holds normalised
  // hrefs, so a lookup has to use an href too.
  return new Set(found.flatMap((address) => URL.parse(address.replace(/[).,;:!?»…]+$/u, ''))?.href ?? []))
}

/** Addresses that a person wrote. Any other could carry the room's secrets away in its own letters. */
export function addressesIn({ log: { asked, typed = [] } }: Pick<Task, 'log'>): Set<string> {
  // Texts under any other role are left out, so an address doesn't become openable merely by
  // standing in the context.
  const said = asked.context.flatMap(({ role, text }) => (role === 'user' ? text : []))
  return addressesOf([asked.prompt, ...said, ...typed].join('\n'))
}

export const webRead = working({
  description:
    'Reads a web page as text. Only addresses that a person in this room has written can be opened, exactly as written.',
  input: z.object({ url: z.string() }),
  isUseful: (_, task) => addressesIn(task).size > 0,
  summary: ({ url }) => url,
  async run({ url }, { task, platform, signal }) {
    const address = URL.parse(url)?.href
    if (!address || !addressesIn(task).has(address)) {
      throw new ToolFailure('Only addresses that a person wrote can be opened. Ask for the address.')
    }
    const deadline = AbortSignal.any([signal, AbortSignal.timeout(DEADLINE_MS)])
    const page = await open(reachOf(platform), address, deadline).catch(() => {
      // When the task's own signal has fired, its reason is thrown on, so that a stop isn't
      // reported as a silent page. The 15 s deadline is a separate signal and ends in the
      // ToolFailure below.
      signal.throwIfAborted()
      throw new ToolFailure('This address does not answer.')
    })
    const isHtml = /html/i.test(page.type)
    const title = isHtml ? describe(page.text).title : ''
    // Links keep their words and lose their addresses; images, menus, footers and forms are
    // skipped, which leaves more of the limit for the text itself.
    const text = isHtml
      ? convert(page.text, {
          wordwrap: false,
          selectors: [
            { selector: 'a', options: { ignoreHref: true } },
            { selector: 'img', format: 'skip' },
            ...['nav', 'footer', 'form'].map((selector) => ({ selector, format: 'skip' })),
          ],
        })
      : page.text
    // Only the body is cut to 20,000 characters; the title comes on top. Without a title the host
    // names the source.
    return {
      text: `${title}\n\n${text.slice(0, CHARACTERS)}`.trim(),
      sources: [{ title: title || new URL(address).host, url: address }],
    }
  },
})

async function open(reach: Reach, start: string, signal: AbortSignal) {
  let address = start
  // Steps 0 to 5 make at most six requests: the first and five redirects. A sixth redirect leaves
  // the loop and fails.
  for (let step = 0; step <= REDIRECTS; step++) {
    const response = await reach(address, { headers: { Accept: 'text/html,text/plain' }, signal })
    const next = response.headers.get('location')
    const type = response.headers.get('content-type') ?? ''
    // A 3xx without a Location falls to the next branch and fails there, since `ok` covers 200 to
    // 299 alone.
    if (response.status >= 300 && response.status < 400 && next) {
      await response.body?.cancel()
      // A Location may be relative, so it is resolved against the address just asked: '/b' stays
      // on the same host.
      address = new URL(next, address).href
    } else if (!response.ok || !/^(text\/|application\/xhtml)/i.test(type)) {
      await response.body?.cancel()
      throw new ToolFailure('There is no page with text at this address.')
    } else {
      return { type, text: decode(await firstOf(response.body, PAGE_BYTES), type) }
    }
  }
  throw new ToolFailure('This address leads in circles.')
}

async function firstOf(body: ReadableStream<Uint8Array> | null, most: number) {
  const parts: Uint8Array[] = []
  let length = 0
  for await (const part of body ?? []) {
    parts.push(part)
    length += part.length
    // The part that reaches the limit is kept whole, so the result can be somewhat longer than
    // `most`. A null body gives zero bytes.
    if (length >= most) break // leaving the loop closes the connection
  }
  return new Uint8Array(await new Blob(parts as BlobPart[]).arrayBuffer())
}
