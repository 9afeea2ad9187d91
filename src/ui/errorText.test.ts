/*
 * Checks which failures keep their own sentence, which fall back to the caller's text and which
 * become the disk message.
 */
import { beforeAll, expect, test } from 'vitest'

import { i18n } from '../i18n/index.ts'
import { FOR_PEOPLE } from '../lib/refusals.ts'
import { errorText } from './errorText.ts'

// The disk message comes from the translations, so the language must be set before the cases run.
beforeAll(() => i18n.changeLanguage('ru'))

const NO_SPACE = 'Не удалось записать на диск. Проверьте, есть ли на нём место.'

// "duplicate key value" has spaces like a sentence, yet its code without the FOR_PEOPLE hint sends
// it to the fallback.
test.each([
  [new Error('Ключ ещё не доставлен'), 'Ключ ещё не доставлен'],
  [new Error('file_plan_invalid'), 'Проверьте соединение'],
  [new TypeError('Failed to fetch'), 'Проверьте соединение'],
  [Object.assign(new Error('duplicate key value'), { code: '23505' }), 'Проверьте соединение'],
  [Object.assign(new Error('Группа полна'), { code: 'P0001', hint: FOR_PEOPLE }), 'Группа полна'],
  [new Error('cache_disk_full'), NO_SPACE],
  [new Error('room_media_cache_unavailable'), NO_SPACE],
  [new Error("Error invoking remote method 'ruvo:cache': Error: cache_operation_failed"), NO_SPACE],
])('of "%s" people read "%s"', (error, text) => {
  expect(errorText(error, 'Проверьте соединение')).toBe(text)
})
