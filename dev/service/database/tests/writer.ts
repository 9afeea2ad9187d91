/*
 * Inserts rows without end and reports each count to the parent process once its insert has
 * returned.
 */
import { openDatabase } from '../index.ts'

const { query } = await openDatabase({ directory: process.argv[2] })
for (let count = 1; ; count++) {
  await query("insert into private.attempts (bucket) values ('written')")
  await new Promise((sent) => process.send!(count, sent))
}
