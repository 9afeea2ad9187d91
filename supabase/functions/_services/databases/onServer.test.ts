import { expect, test } from 'vitest'
import { accessIn } from './onServer.ts'

test.each([
  [
    'DB_CONNECTION=mysql\nDB_HOST=127.0.0.1\nDB_DATABASE="shop"\nDB_USERNAME=anna # login\nDB_PASSWORD=\'a#b\'\n',
    ['127.0.0.1', 3306, 'anna', 'a#b', 'shop'],
  ],
  ['export DATABASE_URL="mysql://anna:a%23b@db.local:3307/shop"', ['db.local', 3307, 'anna', 'a#b', 'shop']],
  ['DB_CONNECTION=pgsql\nDB_USERNAME=anna', undefined],
  ['APP_KEY=x', undefined],
])('%j leads to %j', (file, expected) => {
  const found = accessIn(file)
  expect(found && [found.host, found.port, found.username, found.password, found.database]).toEqual(expected)
})
