import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import type { NewFile } from '../task/files.ts'
import { say } from '../texts.ts'

const DEADLINE_MS = 60_000

/** What a voice message says; nothing when there is none. */
export async function hear(
  { setting }: Pick<Platform, 'setting'>,
  files: NewFile[],
  locale: string,
): Promise<string | undefined> {
  const voice = files.find(({ kind }) => kind === 'audio')
  if (!voice) return undefined
  const model = setting('TALVEK_AI_SPEECH_MODEL')
  if (!model) throw new Refusal(400, say('deaf', locale), 'brain_deaf')
  const form = new FormData()
  form.append('model', model)
  form.append('file', new Blob([voice.bytes], { type: voice.mimeType }), 'voice')
  const response = await fetch(`${setting('TALVEK_AI_URL')}/audio/transcriptions`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${setting('TALVEK_AI_KEY')}` },
    body: form,
    signal: AbortSignal.timeout(DEADLINE_MS),
  }).catch(() => null)
  const answer = (await response?.json().catch(() => null)) as { text?: string } | null
  const text = response?.ok ? answer?.text?.trim() : undefined
  if (!text) throw new Refusal(400, 'Голосовое сообщение не удалось разобрать. Напишите текстом.')
  return text
}
