// Bundles the shell into build/app/: the privileged process, its cache worker and the bridge script.
import { cpSync, existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'
import type { InlineConfig } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))
type Options = { watch?: boolean; outDir?: string }

export async function buildShell({ watch = false, outDir = join(root, 'build/app') }: Options = {}) {
  mkdirSync(outDir, { recursive: true })
  const icons = join(root, 'assets/icons')
  if (existsSync(icons)) cpSync(icons, outDir, { recursive: true })

  // Three bundles: bridge script and cache worker can't load other files, so nothing may be shared.
  await bundle({ input: { main: 'app/main.ts' }, format: 'es', watch, outDir })
  await bundle({ input: { 'cache-worker': 'app/cache/worker.ts' }, format: 'es', watch, outDir })
  await bundle({ input: { bridge: 'app/bridge.ts' }, format: 'cjs', watch, outDir })
}

/** Answers when the files are there, also when it goes on watching. */
async function bundle(options: Parameters<typeof settings>[0]) {
  const result = await build(settings(options))
  if (!('on' in result)) return
  await new Promise<void>((resolve) => {
    result.on('event', ({ code }) => {
      if (code === 'END') resolve()
    })
  })
}

function settings(options: {
  input: Record<string, string>
  format: 'es' | 'cjs'
  watch: boolean
  outDir: string
}): InlineConfig {
  return {
    root,
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: {
      ssr: true, // leaves Node's own modules and the packages below where they are
      target: 'esnext',
      outDir: options.outDir,
      emptyOutDir: false,
      watch: options.watch ? {} : null,
      rolldownOptions: {
        input: options.input,
        external: ['electron', 'electron-updater'],
        output: {
          format: options.format,
          entryFileNames: options.format === 'cjs' ? '[name].cjs' : '[name].js',
          chunkFileNames: '[name].js',
        },
      },
    },
  }
}
