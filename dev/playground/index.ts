// Opens the whole interface with made-up people in a browser of its own: no shell, no service, hundreds of messages.
// For whatever only a real page can answer, such as how a list scrolls and how long a key press takes.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'

import { findChromium } from '../runtime/find-chromium.ts'

const root = fileURLToPath(new URL('../..', import.meta.url))

export type PlaygroundOptions = {
  chats?: number
  /** In each chat. */
  messages?: number
  /** Memory holds the open chat only; others come out of a made-up cache. */
  cached?: true
  /** The first chat ends with a message of every kind. */
  files?: true
  /** In the first chat every fifth message is one emoji, and the others have reactions. */
  emoji?: true
  /** The first chat is a room with agents; `agents.tell` on the page says what they are at. */
  agents?: true | 'scheduled'
  /** Each chat has a history of calls. */
  calls?: true
  /** A made-up call, as `audio-incoming` or `video-group-active`. */
  call?: string
  /** Bots and channels are there. */
  cloud?: 'full' | 'empty' | 'slow' | 'broken'
  /** Where it opens; the first chat otherwise. */
  path?: string
  theme?: 'light' | 'dark'
  language?: string
}

export async function startPlayground() {
  const outDir = await mkdtemp(join(tmpdir(), 'talvek-playground-'))
  await build({
    root,
    mode: 'workshop',
    logLevel: 'error',
    build: { outDir, rollupOptions: { input: join(root, 'dev/playground/index.html') } },
  })
  const server = await preview({
    root,
    logLevel: 'silent',
    preview: { port: 0, host: '127.0.0.1' },
    build: { outDir },
  })
  const [url] = server.resolvedUrls!.local
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'], // a made-up microphone and camera
  })

  const newPage = (size = { width: 1240, height: 800 }) => browser.newPage({ viewport: size })

  return {
    newPage,
    async open(options: PlaygroundOptions = {}, size?: { width: number; height: number }) {
      const page = await newPage(size)
      const query = new URLSearchParams(Object.entries(options).map(([name, value]) => [name, String(value)]))
      await page.goto(`${url}dev/playground/index.html?${query}`)
      await page
        .getByRole(options.path ? 'region' : 'feed')
        .first()
        .waitFor()
      return page
    },
    async close() {
      await browser.close()
      await server.close()
      await rm(outDir, { recursive: true })
    },
  }
}
