// The local cache in SQL: its tables, and every statement that the page may name.
// Times are ISO texts in UTC with milliseconds, so they compare as text.

/** Run in order at every opening, so each one must be harmless when its object exists. */
export const migrations = [
  `CREATE TABLE IF NOT EXISTS conversations (
    id TEXT PRIMARY KEY,
    data TEXT NOT NULL
  )`,
  `CREATE TABLE IF NOT EXISTS messages (
    id TEXT PRIMARY KEY,
    room TEXT NOT NULL,
    created TEXT NOT NULL,
    expires TEXT,
    data TEXT NOT NULL
  )`,
  `CREATE TABLE IF NOT EXISTS tombstones (id TEXT PRIMARY KEY)`,
  `CREATE TABLE IF NOT EXISTS media (
    id TEXT PRIMARY KEY,
    room TEXT NOT NULL,
    mime TEXT NOT NULL,
    size INTEGER NOT NULL,
    accessed INTEGER NOT NULL,
    pinned INTEGER NOT NULL DEFAULT 0,
    expires TEXT
  )`,
  `CREATE TABLE IF NOT EXISTS outbox (
    id TEXT PRIMARY KEY,
    room TEXT NOT NULL,
    data TEXT NOT NULL,
    updated INTEGER NOT NULL
  )`,
  // How often the outbox has changed: the shell keeps a second copy of it, and the newer one counts.
  `CREATE TABLE IF NOT EXISTS outbox_age (age INTEGER NOT NULL)`,
  `CREATE INDEX IF NOT EXISTS messages_room_created ON messages (room, created DESC, id DESC)`,
  `CREATE INDEX IF NOT EXISTS media_eviction ON media (pinned, accessed)`,
  // Expiry is looked for every few seconds, among up to a million rows of which few expire.
  `CREATE INDEX IF NOT EXISTS messages_expires ON messages (expires) WHERE expires IS NOT NULL`,
  `CREATE INDEX IF NOT EXISTS media_expires ON media (expires) WHERE expires IS NOT NULL`,
  // Files of earlier versions hold copies of messages here: nothing would ever expire them.
  `DROP TABLE IF EXISTS decrypted`,
  `PRAGMA user_version = 1`,
]

/** Read statements, for `all`. */
export const reads = {
  conversations: `SELECT data FROM conversations`,
  message: `SELECT data FROM messages WHERE id = ?`,
  tombstone: `SELECT id FROM tombstones WHERE id = ?`,
  roomMessageIds: `SELECT id FROM messages WHERE room = ?`,
  // `created <= ?` lets the index jump to the cursor; the bracket then drops what shares its instant.
  page: `SELECT data FROM messages
    WHERE room = ? AND (expires IS NULL OR expires > ?) AND created <= ? AND (created < ? OR id < ?)
    ORDER BY created DESC, id DESC LIMIT ?`,
  pageAfter: `SELECT data FROM messages
    WHERE room = ? AND (expires IS NULL OR expires > ?) AND created >= ? AND (created > ? OR id > ?)
    ORDER BY created, id LIMIT ?`,
  expiredMessages: `SELECT id FROM messages WHERE expires <= ? ORDER BY expires LIMIT 100`,
  media: `SELECT * FROM media WHERE id = ?`,
  roomMedia: `SELECT * FROM media WHERE room = ?`,
  expiredMedia: `SELECT * FROM media WHERE expires <= ? LIMIT 100`,
  mediaStats: `SELECT
      CASE
        WHEN mime LIKE 'image/%' THEN 'image'
        WHEN mime LIKE 'video/%' THEN 'video'
        WHEN mime LIKE 'audio/%' THEN 'audio'
        ELSE 'document'
      END AS kind,
      sum(size) AS bytes,
      count(*) AS count
    FROM media GROUP BY kind`,
  historyStats: `SELECT
      (SELECT coalesce(sum(octet_length(data)), 0) FROM messages)
      + (SELECT coalesce(sum(octet_length(data)), 0) FROM conversations) AS bytes`,
  allMedia: `SELECT * FROM media ORDER BY accessed`,
  mediaPage: `SELECT * FROM media WHERE id > ? ORDER BY id LIMIT 100`,
  evictionPage: `SELECT * FROM media
    WHERE pinned = 0 AND accessed >= ? AND (accessed > ? OR id > ?)
    ORDER BY accessed, id LIMIT 100`,
  outbox: `SELECT data FROM outbox ORDER BY updated, id`,
  albumTombstones: `SELECT id FROM tombstones WHERE id IN (SELECT value FROM json_each(?))`,
}

/** Write statements, for `batch`. */
export const writes = {
  putConversation: `INSERT INTO conversations (id, data) VALUES (?, ?)
    ON CONFLICT (id) DO UPDATE SET data = excluded.data`,
  removeConversation: `DELETE FROM conversations WHERE id = ?`,
  putTombstone: `INSERT INTO tombstones (id) VALUES (?) ON CONFLICT (id) DO NOTHING`,
  removeTombstone: `DELETE FROM tombstones WHERE id = ?`,
  putMessage: `INSERT INTO messages (id, room, created, expires, data) VALUES (?, ?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET
      room = excluded.room, created = excluded.created, expires = excluded.expires, data = excluded.data`,
  removeMessage: `DELETE FROM messages WHERE id = ?`,
  removeRoomMessages: `DELETE FROM messages WHERE room = ?`,
  expireConversationPreviews: `UPDATE conversations
    SET data = json_remove(
      json_set(data, '$.lastMessage', 'Защищённый чат'), '$.lastMessageKind', '$.lastMessageExpiresAt')
    WHERE json_extract(data, '$.lastMessageExpiresAt') <= ?`,
  // What still waits to be sent, and its files, expire only once the service has them.
  retentionMessages: `UPDATE messages SET expires = ?, data = json_set(data, '$.expiresAt', ?)
    WHERE room = ? AND (expires IS NULL OR expires > ?)
      AND coalesce(json_extract(data, '$.status'), '') NOT IN ('sending', 'failed')`,
  retentionMedia: `UPDATE media SET expires = ?
    WHERE room = ? AND (expires IS NULL OR expires > ?) AND pinned = 0`,
  retentionConversation: `UPDATE conversations SET data = json_set(data, '$.lastMessageExpiresAt', ?)
    WHERE id = ?`,
  putMedia: `INSERT INTO media (id, room, mime, size, accessed, pinned, expires) VALUES (?, ?, ?, ?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET
      room = excluded.room, mime = excluded.mime, size = excluded.size, accessed = excluded.accessed,
      pinned = excluded.pinned, expires = excluded.expires`,
  touchMedia: `UPDATE media SET accessed = ? WHERE id = ?`,
  unpinMedia: `UPDATE media SET pinned = 0 WHERE id = ?`,
  unpinAllBut: `UPDATE media SET pinned = 0 WHERE pinned = 1 AND id NOT IN (SELECT value FROM json_each(?))`,
  removeMedia: `DELETE FROM media WHERE id = ?`,
  putOutbox: `INSERT INTO outbox (id, room, data, updated) VALUES (?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET data = excluded.data, updated = excluded.updated`,
  removeOutbox: `DELETE FROM outbox WHERE id = ?`,
  removeRoomOutbox: `DELETE FROM outbox WHERE room = ?`,
}

export type ReadStatement = keyof typeof reads
export type WriteStatement = keyof typeof writes
