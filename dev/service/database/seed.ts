import type { Database } from './index.ts'

/** Fills a chat with a long past, one message a minute until now. Triggers rest, so nobody is told of it. */
export async function seedMessages(
  database: Database,
  { conversation, sender, count }: { conversation: string; sender: string; count: number },
) {
  await database.transaction(async (query) => {
    await query('alter table messages disable trigger user')
    // in portions: a real server stops any statement after a few seconds
    for (let from = 1; from <= count; from += 50_000) {
      await query(
        `insert into messages (id, conversation_id, sender_id, kind, ciphertext, nonce, aad, created_at)
        select gen_random_uuid(), $1, $2, 'text', repeat('c', 160), repeat('n', 32), repeat('a', 100),
          now() - make_interval(mins => $3 - n)
        from generate_series($4::int, $5::int) n`,
        [conversation, sender, count, from, Math.min(count, from + 49_999)],
      )
    }
    await query('alter table messages enable trigger user')
  })
  await database.query('analyze')
}
