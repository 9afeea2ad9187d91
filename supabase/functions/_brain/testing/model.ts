/*
 * Runs a local HTTP server for tests that answers chat completion requests with whatever a
 * callback decides. Each such request is parsed, kept in `asked` and handed with its count to the
 * current callback, whose reply is held back if wanted and then sent as a bare status or as a
 * completion. Two media paths are answered from `media` instead. The test shares `asked`, `media`
 * and the callback with the running server, so it can inspect or change them between requests.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

export type ModelMessage = {
  role: 'system' | 'user' | 'assistant' | 'tool'
  content: string | { type: string; text?: string; image_url?: { url: string } }[] | null
  tool_calls?: { id: string; function: { name: string; arguments: string } }[]
  tool_call_id?: string
}
export type ModelRequest = {
  /** "Bearer" and the key. */
  authorization: string
  model: string
  messages: ModelMessage[]
  /** Names of the tools that were offered. */
  tools: string[]
  /** Everything that was said, in one text. */
  said: string
}
export type ModelReply =
  | string
  | { text?: string; calls: { tool: string; input: object }[]; after?: number }
  | { status: number; headers?: Record<string, string>; body?: string; after?: number }
  | { text: string; after: number }

/** A model that says what a test tells it to, in the protocol that nearly all of them speak. */
export async function startScriptedModel(answer: (request: ModelRequest, nth: number) => ModelReply) {
  const asked: ModelRequest[] = []
  const script = { answer }
  /** A picture that it makes, in base64 text, and what it hears in any voice. */
  const media = { picture: '', heard: '' }

  async function respond(incoming: IncomingMessage, response: ServerResponse) {
    const sent = await textOf(incoming)
    const made = {
      '/v1/images/generations': { data: [{ b64_json: media.picture }] },
      '/v1/audio/transcriptions': { text: media.heard },
    }[incoming.url!]
    // Media requests end here: they are not kept in `asked`, so `nth` counts chat requests only.
    if (made) return response.end(JSON.stringify(made))
    const body = JSON.parse(sent) as {
      model: string
      messages: ModelMessage[]
      tools?: { function: { name: string } }[]
    }
    // `said` holds each content as JSON, so quotes and line breaks appear escaped in it; the
    // arguments in `tool_calls` are not part of it.
    const request: ModelRequest = {
      authorization: incoming.headers.authorization ?? '',
      model: body.model,
      messages: body.messages,
      tools: (body.tools ?? []).map((tool) => tool.function.name),
      said: body.messages.map(({ content }) => JSON.stringify(content)).join('\n'),
    }
    asked.push(request)
    // The request is already in `asked`, so the first one gets `nth` 1. The reply is chosen before
    // the wait: a `say` in the meantime does not change it.
    const reply = script.answer(request, asked.length)
    const { after = 0 } = typeof reply === 'string' ? {} : reply
    await new Promise((resolve) => setTimeout(resolve, after))
    // The presence of `status` decides, not its value: even 200 sends the given body as it is,
    // without wrapping it in a completion.
    if (typeof reply === 'object' && 'status' in reply) {
      response.writeHead(reply.status, reply.headers)
      return response.end(reply.body ?? JSON.stringify({ error: { message: 'refused' } }))
    }
    const { text = '', calls = [] } = typeof reply === 'string' ? { text: reply } : { calls: [], ...reply }
    response.writeHead(200, { 'Content-Type': 'application/json' })
    return response.end(JSON.stringify(completion(body.model, text, calls)))
  }

  const server = createServer((incoming, response) => void respond(incoming, response))
  // Port 0 lets the system pick a free one; `address()` below knows it only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`,
    asked,
    media,
    /** From now on it answers like this. */
    say(next: typeof answer) {
      script.answer = next
    },
    async close() {
      // `close` calls back only when no connection is left, so one still waiting out its `after`
      // would hold it up.
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
    },
  }
}

/**
 * Without text the content is null, and without calls `tool_calls` is absent altogether. Usage is
 * the same for each reply, 1000 + 100 = 1100 tokens, so a cost reckoned from it is predictable.
 */
const completion = (model: string, text: string, calls: { tool: string; input: object }[]) => ({
  id: 'scripted',
  object: 'chat.completion',
  created: 0,
  model,
  choices: [
    {
      index: 0,
      finish_reason: calls.length ? 'tool_calls' : 'stop',
      message: {
        role: 'assistant',
        content: text || null,
        ...(calls.length && {
          // numbered anew in each reply, as some endpoints do
          tool_calls: calls.map(({ tool, input }, nth) => ({
            id: `call_${nth}`,
            type: 'function',
            function: { name: tool, arguments: JSON.stringify(input) },
          })),
        }),
      },
    },
  ],
  usage: { prompt_tokens: 1000, completion_tokens: 100, total_tokens: 1100 },
})

async function textOf(incoming: IncomingMessage) {
  // Joined as bytes before decoding: a character split between two chunks would otherwise be
  // garbled.
  const parts: Buffer[] = []
  for await (const part of incoming as AsyncIterable<Buffer>) parts.push(part)
  return Buffer.concat(parts).toString()
}
