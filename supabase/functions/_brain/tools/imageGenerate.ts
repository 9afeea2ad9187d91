/*
 * Has an image service make one picture from a description and keeps it with the task as a result
 * file. The task's uses of this tool are counted before any request goes out, and the bytes that
 * come back must begin like a known image format before they are stored. The agent hears one
 * sentence and gets no image data.
 */
import { Buffer } from 'node:buffer'
import { z } from 'zod'
import { createFiles } from '../task/files.ts'
import { ToolFailure, working } from './tool.ts'

/**
 * Covers the answer's body as well as its headers; the task's own signal can end the request
 * sooner.
 */
const DEADLINE_MS = 100_000
/** For one request, this one included: whatever a model is talked into, the operator pays for it. */
const MOST = 8
const SIDES = { square: [1024, 1024], wide: [1536, 1024], tall: [1024, 1536] } as const

export const imageGenerate = working({
  description:
    'Makes one picture from a description. It appears in the room by itself, under your answer; describe it in English, in detail.',
  input: z.object({
    description: z.string().min(1).max(4000),
    shape: z.enum(['square', 'wide', 'tall']),
    caption: z.string().max(300).describe('A few words for the people, in their language.'),
  }),
  setting: 'TALVEK_AI_IMAGE_MODEL',
  summary: ({ caption, description }) => `${caption}: ${description}`,
  async run({ description, shape, caption }, { task, operationId, platform, signal }) {
    const [{ made }] = await platform.query<{ made: number }>(
      `select count(*)::int as made from private.ai_operations where task_id = $1 and tool_key = 'image.generate'`,
      [task.id],
    )
    // With 8 counted the call goes on, with 9 it fails. The query doesn't ask how a use ended, so
    // failed ones count too.
    if (made > MOST) throw new ToolFailure('This request has all the pictures it may have.')
    const [width, height] = SIDES[shape]
    const response = await fetch(`${platform.setting('TALVEK_AI_URL')}/images/generations`, {
      method: 'POST',
      headers: {
        Authorization: `Bearer ${platform.setting('TALVEK_AI_KEY')}`,
        'Content-Type': 'application/json',
      },
      body: JSON.stringify({
        model: platform.setting('TALVEK_AI_IMAGE_MODEL'),
        prompt: description,
        size: `${width}x${height}`,
        response_format: 'b64_json',
      }),
      signal: AbortSignal.any([signal, AbortSignal.timeout(DEADLINE_MS)]),
    })
    // A body that isn't JSON becomes null and so ends in the same ToolFailure as a bad status or a
    // missing picture.
    const answer = (await response.json().catch(() => null)) as { data?: { b64_json?: string }[] } | null
    const data = answer?.data?.[0]?.b64_json
    if (!response.ok || !data) throw new ToolFailure('The picture could not be made.')
    const bytes = new Uint8Array(Buffer.from(data, 'base64'))
    // The request names no file format, so the type is read from the bytes themselves.
    const mimeType = typeOf(bytes)
    if (!mimeType) throw new ToolFailure('The picture could not be read.')
    await createFiles(platform).keep(task.id, 'result', {
      id: operationId,
      kind: 'image',
      name: caption,
      mimeType,
      bytes,
      width,
      height,
    })
    return { text: 'The picture is made and will appear in the room.' }
  },
})

function typeOf(bytes: Uint8Array) {
  // latin1 makes one character of each byte, so the signatures can be compared as text. Twelve
  // bytes are enough for the longest, WebP: "RIFF", four bytes of size, "WEBP".
  const start = Buffer.from(bytes.subarray(0, 12)).toString('latin1')
  if (start.startsWith('\x89PNG')) return 'image/png'
  if (start.startsWith('\xff\xd8\xff')) return 'image/jpeg'
  // The `s` flag matters: one of the four size bytes may be a line break, which a plain dot would
  // not match.
  return /^RIFF.{4}WEBP$/s.test(start) ? 'image/webp' : undefined
}
