/*
 * Checks the merged order of conversations and cloud chats, then searches those same entries.
 */
import { expect, test } from 'vitest'
import type { CloudInboxChat } from '../../cloud/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import { entriesOf, holding } from './entries.ts'

/**
 * The title doubles as the id, so the keys expected below read as names.
 */
const person = (title: string, minute: number) =>
  ({ id: title, title, updatedAt: at(minute), lastMessage: '' }) as Conversation
const channel = (name: string, minute: number, username?: string) =>
  ({ id: name, name, username, updated_at: at(minute) }) as CloudInboxChat
const at = (minute: number) => new Date(2026, 9, 15, 7, minute).toISOString()
const say = (key: string) => key

/**
 * Марина and Ладога share minute 30 on purpose of the check: at an equal time the conversation has
 * to come before the channel.
 */
const people = [person('Марина', 30), person('Тимур', 10)]
const channels = [channel('Ладога', 30, 'ladoga_today'), channel('Дом', 20)]

test('bots and channels stand among the people by their time, and are found by either name', () => {
  const entries = entriesOf(people, channels, say)
  const keys = (query: string) => holding(entries, query).map(({ key }) => key)
  expect(keys('')).toEqual(['Марина', 'cloud:Ладога', 'cloud:Дом', 'Тимур'])
  expect(keys('МАР')).toEqual(['Марина'])
  expect(keys('today')).toEqual(['cloud:Ладога'])
})
