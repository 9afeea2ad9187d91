import type { SupabaseClient } from '@supabase/supabase-js'
import type {
  CloudFile,
  CloudMethod,
  CloudParams,
  CloudResponse,
  CloudResult,
} from '../../../supabase/functions/_cloud/contract.ts'
import { withRequestDeadline } from '../../service/deadlines.ts'
import { CloudError } from './errors.ts'

/** As the file picker gives it. */
export type PickedFile = { name: string; file: Blob; mimeType?: string; size?: number }
/** What it takes to fetch a file's bytes, and for whom. */
export type CloudDownload = CloudFile & { authorization: string; userId: string }

export type CloudClient = ReturnType<typeof createCloudClient>
export type CloudCall = CloudClient['call']

const FAILED = 'Операция не выполнена'
const UNREACHED = 'Не удалось связаться с сервером. Повторите попытку.'

const signedOut = () => new CloudError('UNAUTHORIZED', 'Войдите в Talvek')

/** Bots and channels live on a service of their own, outside the sealed chats; nothing of them is kept here. */
export function createCloudClient({
  backend,
  fetch,
  origin,
}: {
  backend: SupabaseClient
  fetch: typeof globalThis.fetch
  /** Without a slash at its end. */
  origin: string
}) {
  async function session() {
    const { data } = await backend.auth.getSession()
    if (!data.session) throw signedOut()
    return { authorization: `Bearer ${data.session.access_token}`, userId: data.session.user.id }
  }

  /** After a wait somebody else may be signed in, whom the answer is none of. */
  async function assertSession(userId: string) {
    const { data } = await backend.auth.getSession()
    if (data.session?.user.id !== userId) throw new CloudError('SESSION_CHANGED', 'Аккаунт изменён')
  }

  /** `requestId`: of a change, so that pressing again after a lost answer doesn't do it twice. */
  async function call<M extends CloudMethod>(
    method: M,
    params: CloudParams<M>,
    requestId?: string,
  ): Promise<CloudResult<M>> {
    const { authorization, userId } = await session()
    const { data, error } = await withRequestDeadline(
      (signal) =>
        backend.functions.invoke<CloudResponse>('cloud-owner', {
          body: { method, params },
          headers: { Authorization: authorization, ...(requestId && { 'Idempotency-Key': requestId }) },
          signal,
        }),
      undefined,
      UNREACHED,
    ).catch((error: unknown) => ({ data: null, error }))
    if (error) {
      const failure = await failureIn((error as { context?: unknown }).context)
      throw new CloudError(failure?.code || 'NETWORK', failure?.message || UNREACHED)
    }
    if (!data?.ok) {
      const failure = data?.error
      throw new CloudError(failure?.code || 'SERVICE_ERROR', failure?.message || FAILED)
    }
    await assertSession(userId)
    return data.result as CloudResult<M>
  }

  return {
    call,
    assertSession,

    async upload({ name, file, mimeType }: PickedFile, requestId: string): Promise<CloudFile> {
      const { authorization, userId } = await session()
      const form = new FormData()
      form.append(
        'file',
        file.type ? file : new Blob([file], { type: mimeType ?? 'application/octet-stream' }),
        name,
      )
      const response = await fetch(`${origin}/v1/owner/uploadFile`, {
        method: 'POST',
        headers: { Authorization: authorization, 'Idempotency-Key': requestId },
        body: form,
      }).catch(() => {
        throw new CloudError('NETWORK', UNREACHED)
      })
      const answer = (await response.json().catch(() => null)) as CloudResponse | null
      if (!response.ok || !answer?.ok) {
        const failure = answer?.ok ? undefined : answer?.error
        throw new CloudError(
          failure?.code || 'UPLOAD_FAILED',
          failure?.message || 'Не удалось загрузить файл',
        )
      }
      await assertSession(userId)
      return answer.result as CloudFile
    },

    /** The bytes of a file; nothing when access to them has ended. */
    async download(fileId: string): Promise<{ name: string; bytes: Blob } | undefined> {
      const file = await call('getFile', { file_id: fileId })
      // the token goes to no other address, whatever an answer names
      if (!file.download_url.startsWith(`${origin}/`)) return undefined
      const { authorization, userId } = await session()
      const bytes = await fetch(file.download_url, { headers: { Authorization: authorization } })
        .then((response) => {
          if (response.status >= 500) throw new Error()
          return response.ok ? response.blob() : undefined
        })
        .catch(() => {
          throw new CloudError('NETWORK', UNREACHED)
        })
      if (!bytes) return undefined
      await assertSession(userId)
      return { name: file.name, bytes }
    },
  }
}

async function failureIn(reply: unknown) {
  if (!(reply instanceof Response)) return undefined
  const answer = (await reply
    .clone()
    .json()
    .catch(() => null)) as Partial<Extract<CloudResponse, { ok: false }>> | null
  return answer?.error
}
