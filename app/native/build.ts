// Builds the add-on that tells whether macOS shows our notices, for both kinds of Mac. Needs Apple's command line tools.
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const source = fileURLToPath(new URL('notification-permissions.mm', import.meta.url))
const headers = new URL('include', import.meta.resolve('node-api-headers/package.json'))
const target = new URL('build/Release/notification-permissions.node', import.meta.url)

mkdirSync(new URL('.', target), { recursive: true })
const options =
  '-bundle -undefined dynamic_lookup -std=c++17 -O2 -fobjc-arc -arch arm64 -arch x86_64 ' +
  '-mmacosx-version-min=12.0 -framework Foundation -framework UserNotifications'
const files = ['-I', fileURLToPath(headers), source, '-o', fileURLToPath(target)]
execFileSync('clang++', [...options.split(' '), ...files], { stdio: 'inherit' })
