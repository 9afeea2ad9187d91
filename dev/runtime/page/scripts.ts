// The texts of the scripts that the browser runs in every new document of the window.
import { bridgeWorld, type BridgeOptions } from './bridge-world.ts'
import { mainWorld } from './main-world.ts'
import { pack, putBack, takeOut, unpack } from './values.ts'
import { joinWorlds } from './worlds.ts'

const tools = [takeOut, putBack, pack, unpack, joinWorlds].map(String).join('\n')
const run = (call: string) => `(() => {\n${tools}\nreturn ${call}\n})()`

/** `media` leads from a scheme to the address where its content is served. */
export const pageScript = (greeting: string, media: Record<string, string>) =>
  run(`(${String(mainWorld)})(joinWorlds, ${JSON.stringify(greeting)}, ${JSON.stringify(media)})`)

/** Without a bridge script it gives whoever runs it the plain message functions. */
export const bridgeScript = (options: BridgeOptions, script?: string) =>
  run(
    `(${String(bridgeWorld)})({ join: joinWorlds, pack, unpack }, ${JSON.stringify(options)}` +
      (script === undefined ? ')' : `, function (require, module, exports, process) {\n${script}\n})`),
  )
