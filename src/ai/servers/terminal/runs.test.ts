import { expect, test } from 'vitest'
import type { Translate } from '../../../i18n/index.ts'
import type { ServerConnection } from '../../data/index.ts'
import { endOf, type Run, sharedText, withRun } from './runs.ts'

const t = ((key: string) => key.split('.')[1]) as Translate
const run: Run = { id: 'one', command: 'env; echo token=abc', state: 'running', output: '' }
const result = {
  stdout: 'HOME=/root\nDB_PASSWORD=qwerty\n',
  stderr: 'warning',
  exitCode: 0,
  truncated: false,
  command: run.command,
  workingDirectory: '/srv',
  connection: {} as ServerConnection,
}

test('a room reads what a command did, without its secrets', () => {
  const ended = endOf(run, { ...result, status: 'succeeded' })
  expect(sharedText(t, 'Склад', ended)).toBe(
    [
      '[Склад] $ env; echo token=[REDACTED]',
      'completed · exitCode 0',
      'currentDirectory: /srv',
      '```\nHOME=/root\nDB_PASSWORD=[REDACTED]\nwarning\n```',
    ].join('\n\n'),
  )
})

test('what nobody saw the end of has not succeeded', () => {
  const ended = endOf(run, { ...result, status: 'uncertain', stdout: '', stderr: '', exitCode: null })
  expect(ended.state).toBe('failed')
  expect(sharedText(t, 'Склад', ended)).toMatch(/failed · exitCode —[\s\S]+noOutput$/)
})

test('the last runs are remembered, each once', () => {
  let runs: readonly Run[] = []
  for (let nth = 0; nth < 30; nth++) runs = withRun(runs, { ...run, id: String(nth) })
  runs = withRun(runs, { ...run, id: '29', state: 'completed' })
  expect([runs.length, runs[0].id, runs.at(-1)]).toEqual([24, '6', { ...run, id: '29', state: 'completed' }])
})
