import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import * as icons from 'ionicons/icons'
import { defineConfig, type Plugin, type Rolldown } from 'vite'

/**
 * `ionicons/icons` is one module of 1,300 drawings. Each icon becomes a module of its own, so that it travels with
 * the screens that show it and not with the first one.
 */
function oneModuleForEachIcon(): Plugin {
  const drawings = new Map(Object.entries(icons))
  return {
    name: 'one-module-for-each-icon',
    apply: 'build',
    enforce: 'pre',
    transform: {
      filter: { code: 'ionicons/icons' },
      handler: (code) =>
        code.replace(/import\s*\{([^}]*)\}\s*from\s*'ionicons\/icons'/g, (_, names: string) =>
          names
            .split(',')
            .filter((name) => name.trim())
            .map((name) => `import { ${name.trim()} } from 'icon:${name.trim().split(/\s/)[0]}'`)
            .join(';'),
        ),
    },
    resolveId: { filter: { id: /^icon:/ }, handler: (id) => `\0${id}` },
    load: {
      filter: { id: /^\0icon:/ },
      handler(id) {
        const name = id.slice('\0icon:'.length)
        const drawing = drawings.get(name)
        if (!drawing) this.error(`There is no icon named ${name}`)
        return `export const ${name} = ${JSON.stringify(drawing)}`
      },
    },
  }
}

const DOOR = /[\\/]routes[\\/]index\.tsx$/
const CHATS =
  /[\\/](routes[\\/]\((tabs|workspace)\)[\\/](_layout|chats|chat[\\/]\[id\])\.tsx|messaging[\\/]session\.ts)$/

/** The module itself and all that import it, directly or through others. */
function usersOf(id: string, bundle: Rolldown.ChunkingContext) {
  const users = new Set([id]) // it grows while it is walked through
  for (const user of users)
    for (const importer of bundle.getModuleInfo(user)?.importers ?? []) users.add(importer)
  return [...users]
}

const ours = (path: string) => fileURLToPath(new URL(path, import.meta.url))

// The interface's page, as the shell serves it.
export default defineConfig(({ mode }) => ({
  plugins: [oneModuleForEachIcon(), react()],
  publicDir: false,
  resolve: {
    alias: [
      { find: '@supabase/storage-js', replacement: ours('src/service/noStorage.ts') },
      { find: /^@supabase\/realtime-js$/, replacement: ours('src/service/laterRealtime.ts') },
      { find: /^\.\/GoTrueAdminApi$/, replacement: ours('src/service/laterAdmin.ts') },
      { find: /^\.\/lib\/(webauthn|web3\/ethereum)$/, replacement: ours('src/service/noPasskeys.ts') },
    ],
  },
  // Classes have readable names only where somebody reads them.
  css: { modules: mode === 'production' ? { generateScopedName: '[hash:base64:6]' } : {} },
  build: {
    outDir: 'build/desktop-dist',
    emptyOutDir: true,
    target: 'esnext',
    modulePreload: { polyfill: false },
    rolldownOptions: {
      output: {
        // What a start needs comes in few files, each with all that it imports. `npm run bench start` names what is in
        // them: whatever the first picture can do without is loaded on demand.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 3 },
            // The door would fetch all of the chats for what it has in common with them.
            {
              debugName: 'common',
              name: (id, bundle) => {
                const users = usersOf(id, bundle)
                return [DOOR, CHATS].every((screen) => users.some((user) => screen.test(user)))
                  ? 'common'
                  : null
              },
              priority: 2,
            },
            { name: 'chats', test: CHATS, priority: 1 },
          ],
        },
      },
    },
    chunkSizeWarningLimit: 600, // kB; the encryption library is one file of this size, loaded when needed
  },
}))
