// Writes to cache and secure storage without end, and tells what has been answered. The test beside it kills it.
import { writeSync } from 'node:fs'
import { join } from 'node:path'
import { startCache } from '../cache/index.ts'
import { createSecureStore } from '../secrets/secureStore.ts'

const [directory = '', from = '0'] = process.argv.slice(2)
/**
 * Written synchronously, so no report waits in a buffer of this process when the kill comes.
 */
const told = (what: string, count: number) => writeSync(1, `${what} ${count}\n`)

async function writeTexts() {
  const cache = startCache({ directory })
  const token = String(await cache.request({ op: 'open', actor: 'a'.repeat(64) }))
  for (let batch = Number(from); ; batch++) {
    const writes = Array.from({ length: 50 }, (_, i) => ({
      statement: 'putOutbox',
      params: [`${batch}-${i}`, 'room', JSON.stringify({ batch, text: 'x'.repeat(400) }), batch],
    }))
    await cache.request({ op: 'batch', token, writes })
    // Told only after the answer. Before the `await` the number would promise something that may
    // not be stored yet.
    told('batch', batch)
  }
}

async function writeSecrets() {
  const secrets = createSecureStore({
    file: join(directory, 'secure-store.json'),
    encryption: {
      isEncryptionAvailable: () => true,
      // No real encryption: the bytes stay readable, and the test can get the count back from the
      // file.
      encryptString: (text) => Buffer.from(text),
      decryptString: String,
    },
  })
  for (let count = Number(from); ; count++) {
    // Both are set at the same time, so the store has to cope with overlapping writes. The
    // remainder keeps the file at no more than 200 names.
    await Promise.all(
      ['a', 'b'].map((name) => secrets.set(`${name}${count % 100}`, `${count} ${'x'.repeat(2000)}`)),
    )
    told('secret', count)
  }
}

await Promise.all([writeTexts(), writeSecrets()])
