/*
 * Checks the filters and the order of select on one deliberately unsorted list. Each row fills in
 * part of a wish; the rest defaults to the ruvo tab, all categories and no search.
 */
import { expect, test } from 'vitest'
import type { Translate } from '../../i18n/index.ts'
import { type AgentListing, OFFICIAL_LISTINGS } from '../data/index.ts'
import { select, type Wish } from './selection.ts'

/**
 * Gives back the default text except for the description of b, so the search rows can match a
 * translated text that the listing itself lacks.
 */
const t = ((key: string, { defaultValue } = { defaultValue: key }) =>
  key.endsWith('b.description') ? 'Пишет письма' : defaultValue) as Translate

const listing = (id: string, more: Partial<AgentListing>): AgentListing => ({
  ...OFFICIAL_LISTINGS[0],
  id,
  agentTemplateId: id,
  title: id,
  subtitle: '',
  featured: false,
  category: 'sales',
  ...more,
})
const own = { official: false, creatorId: 'self' }
const listings = [
  listing('c', { featured: true }),
  listing('б', {}),
  listing('b', { category: 'content' }),
  listing('a', { featured: true }),
  listing('draft', { ...own, status: 'draft' }),
  listing('mine', { ...own, status: 'published' }),
  listing('theirs', { ...own, creatorId: 'boris', status: 'published' }),
  listing('paused', { ...own, creatorId: 'boris', status: 'paused' }),
]

// Featured a and c come first, then b before the Cyrillic title. The search ignores case but isn't
// trimmed: the trailing space finds nothing, because the description ends with that word. A
// published listing of one's own is in both community and mine, a draft only in mine.
test.each([
  [{}, ['a', 'c', 'b', 'б']],
  [{ category: 'content' }, ['b']],
  [{ search: 'ПИСЬМА' }, ['b']],
  [{ search: 'письма ' }, []],
  [{ tab: 'community' }, ['mine', 'theirs']],
  [{ tab: 'mine' }, ['draft', 'mine']],
] as [Partial<Wish>, string[]][])('%j finds %j', (wish, found) => {
  const whole: Wish = { tab: 'ruvo', category: 'all', search: '', ...wish }
  expect(select(listings, whole, { t, language: 'en' }).map(({ id }) => id)).toEqual(found)
})
