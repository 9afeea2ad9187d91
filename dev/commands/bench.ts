// `npm run bench [name]`: measures what we promise about speed, always against a reference in the same run.
import { readdirSync } from 'node:fs'

import type { Bench } from '../../bench/bench.ts'

const wanted = process.argv[2]?.toLowerCase()
const folder = new URL('../../bench/', import.meta.url)
/**
 * For display only: 1234.5 is shown as 1230, while the limit is checked against the exact ratio.
 */
const rounded = (value: number) => Number(value.toPrecision(3))
let over = 0

for (const file of readdirSync(folder).filter((name) => name.endsWith('.bench.ts'))) {
  const { default: benches } = (await import(new URL(file, folder).href)) as { default: Bench[] }
  for (const bench of benches) {
    // Matches any part of the file name or the bench's name, so `media` runs both media benches
    // and `voice` the whole voice file.
    if (wanted && !`${file} ${bench.name}`.toLowerCase().includes(wanted)) continue
    const { measured, reference, unit, atMost, made } = await bench.run()
    const ratio = measured / reference
    // Written as a negation so that NaN, as from 0 / 0, counts as missed; `ratio > atMost` would
    // let it pass.
    const missed = !(ratio <= atMost)
    if (missed) over += 1
    const figures = [
      `measured ${rounded(measured)} ${unit}`,
      `reference ${rounded(reference)} ${unit}`,
      `ratio ${rounded(ratio)}`,
      `limit ${atMost}`,
    ]
    console.log(`${bench.name}: ${figures.join(', ')}${missed ? ', over' : ''}`)
    if (made) console.log(`  made of ${made.join(', ')}`)
  }
}
process.exit(over ? 1 : 0)
