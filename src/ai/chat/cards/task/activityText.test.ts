/*
 * Checks the titles of the working row in English, from status and activity to the finished
 * sentence. The cases cover which of the two wins, how a service is named, and how many agents
 * are.
 */
import { beforeAll, expect, test } from 'vitest'
import type { BrainActivity, BrainTaskStatus } from '../../../../../supabase/functions/_brain/rules/wire.ts'
import { i18n, loadAiTexts } from '../../../../i18n/index.ts'
import { brainActivityText } from './activityText.ts'

// The language has to be set before the AI texts are loaded, and both before the first case, since
// the expected titles are real translations.
beforeAll(async () => {
  await i18n.changeLanguage('en')
  await loadAiTexts()
})

const tool = (key: string, operation: 'read' | 'write', connectionType: string): BrainActivity => ({
  phase: 'tool',
  tool: { key, operation, connectionType },
})
const read = tool('analytics.read', 'read', 'google-analytics')
/**
 * One more than a title names, so the case with agents also shows that the fifth is cut off.
 */
const people = [1, 2, 3, 4, 5].map((id) => ({ id: `own-${id}`, name: `Agent ${id}` }))

test.each<[BrainTaskStatus, BrainActivity | undefined, string]>([
  ['queued', read, 'Talvek Brain · Waiting for the next run'],
  ['waiting_retry', undefined, 'Talvek Brain · Waiting to retry'],
  ['running', read, 'Talvek Brain · Reading data from Google Analytics'],
  ['waiting_external', read, 'Talvek Brain · Waiting for Google Analytics'],
  [
    'running',
    tool('x', 'write', 'unheard-of'),
    'Talvek Brain · Executing an action in the connected service',
  ],
  ['running', tool('content.publish', 'write', 'ruvo-room'), 'Talvek Brain · Executing the planned action'],
  ['running', { agents: people }, 'Agent 1, Agent 2, Agent 3, Agent 4 · Preparing the response'],
  ['paused', { agents: people }, 'Talvek Brain · Preparing the response'],
])('%s, at %o', (status, activity, title) => {
  expect(brainActivityText({ runtime: { status, activity } }, i18n.t).title).toBe(title)
})
