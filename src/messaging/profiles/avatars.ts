// Photos of people and groups: stored under a new path each time, named by the row they belong to.
import type { SupabaseClient } from '@supabase/supabase-js'

import { tables } from '../backend/names.ts'
import { answer } from '../../service/requests.ts'
import type { Translate } from '../../i18n/index.ts'
import type { MediaService } from '../transfer/index.ts'
import type { GroupPhoto } from '../types.ts'

/**
 * 6,291,456 bytes, held against the decoded picture and not its base64 text, which is about a
 * third longer. A picture of exactly this size passes.
 */
const AVATAR_MAX_BYTES = 6 * 1024 * 1024

/** Addresses live for 48 hours; a day of use leaves room for a clock that is wrong. */
const LIFETIME_MS = 24 * 60 * 60_000
/**
 * 23 hours. An address between 23 and 24 hours old is asked for anew, yet still served when that
 * request brings nothing.
 */
const REFRESH_AFTER_MS = LIFETIME_MS - 60 * 60_000

/** A picture that was picked but never stored, as in chats without a service. */
const EXTERNAL = /^(https?|file|content|blob|data):/

type AvatarUpload = { path: string; url?: string }
export type Avatars = ReturnType<typeof createAvatars>

/**
 * Chooses three things together: the start of the stored path, the scope of the upload and the
 * table whose row names the photo.
 */
type Folder = 'profiles' | 'groups'

export function createAvatars({
  client,
  media,
  fetch,
  t,
  now,
}: {
  client: SupabaseClient
  media: MediaService
  fetch: typeof globalThis.fetch
  t: Translate
  now: () => number
}) {
  // Filled by resolveAvatarUrls and thinned by discard. The time is when the address arrived here,
  // by the clock that was passed in.
  const known = new Map<string, { url: string; since: number }>()
  const urlYoungerThan = (path: string, ms: number) => {
    const entry = known.get(path)
    return entry && now() - entry.since < ms ? entry.url : undefined
  }

  /** Never fails: a face without a picture shows its letters. */
  async function resolveAvatarUrls(
    paths: readonly (string | null | undefined)[],
  ): Promise<Map<string, string>> {
    const distinct = [...new Set(paths)].filter((path): path is string => !!path)
    const wanted = distinct.filter((path) => !EXTERNAL.test(path) && !urlYoungerThan(path, REFRESH_AFTER_MS))
    if (wanted.length) {
      // A failed request counts as an empty answer, so addresses from earlier stay in use until
      // they reach LIFETIME_MS.
      const found = await media.getMediaDownloads(wanted).catch(() => null)
      for (const [path, { urls }] of found ?? []) if (urls[0]) known.set(path, { url: urls[0], since: now() })
    }
    return new Map(
      distinct.flatMap((path): [string, string][] => {
        // The longer limit on purpose: with REFRESH_AFTER_MS here, a failed refresh would take
        // away a picture whose address still works. Paths without an address are left out of the
        // map.
        const url = EXTERNAL.test(path) ? path : urlYoungerThan(path, LIFETIME_MS)
        return url ? [[path, url]] : []
      }),
    )
  }

  async function bytesOf({ uri, base64 }: GroupPhoto): Promise<Uint8Array> {
    if (base64) return Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
    const response = await fetch(uri)
    if (!response.ok) throw new Error(t('photos.readFailed'))
    return new Uint8Array(await response.arrayBuffer())
  }

  // Gives back a path that no row names yet; upload has to name it or discard it.
  async function store(folder: Folder, ownerId: string, photo: GroupPhoto): Promise<string> {
    const bytes = await bytesOf(photo)
    if (bytes.length > AVATAR_MAX_BYTES) throw new Error(t('photos.tooLarge'))
    const path = `${folder}/${ownerId}/${crypto.randomUUID()}.jpg`
    const scope = folder === 'profiles' ? 'profile-avatar' : 'group-avatar'
    const contentType = 'image/jpeg'
    const plan = await media.prepareAvatarUpload({ scope, path, contentType, byteSize: bytes.length })
    try {
      await media.uploadPreparedMedia(plan, bytes, contentType)
      await media.completeMediaUpload(path)
    } catch (error) {
      // Reached once the upload is prepared, so a half-sent file doesn't stay behind. discard
      // swallows its own failure, and the caller gets the error that mattered.
      await discard(path)
      throw error
    }
    return path
  }

  async function discard(path: string | null | undefined) {
    if (!path || EXTERNAL.test(path)) return
    await media.removeExternalMedia([path]).catch(() => {})
    known.delete(path)
  }

  /** False when the row isn't there or isn't ours to change. */
  async function name(folder: Folder, ownerId: string, path: string | null): Promise<boolean> {
    const values = { avatar_path: path, updated_at: new Date(now()).toISOString() }
    // The select after the update returns the rows that were changed, so an empty list means that
    // none matched. For conversations the kind is asked too: a direct chat never gets a photo this
    // way.
    const changed = await answer<unknown[]>(
      folder === 'profiles'
        ? client.from(tables.profiles).update(values).eq('id', ownerId).select('id')
        : client.from(tables.conversations).update(values).eq('id', ownerId).eq('kind', 'group').select('id'),
    )
    return changed.length > 0
  }

  async function nameOf(folder: Folder, ownerId: string): Promise<string | null> {
    const table = client.from(folder === 'profiles' ? tables.profiles : tables.conversations)
    const [row] = await answer<{ avatar_path: string | null }[]>(
      table.select('avatar_path').eq('id', ownerId),
    )
    return row?.avatar_path ?? null
  }

  // The order matters: store the new file, name it in the row, and only then drop the previous
  // one. Stopped at any step, the row doesn't point to a file that was removed here.
  async function upload(
    folder: Folder,
    ownerId: string,
    photo: GroupPhoto,
    previous?: string,
  ): Promise<AvatarUpload> {
    const path = await store(folder, ownerId, photo)
    try {
      if (!(await name(folder, ownerId, path))) {
        throw new Error(t(folder === 'profiles' ? 'photos.saveFailed' : 'photos.noGroupPermission'))
      }
    } catch (error) {
      // The change may be made and only its answer lost: a file that a row names, or may name, stays.
      const named = await nameOf(folder, ownerId).catch(() => undefined)
      // Three cases. The row names the new path: the change was made, and the upload goes on as a
      // success. It names another or none: the new file goes and the error is thrown. The row
      // couldn't be read (undefined): the error is thrown, but the file stays.
      if (named !== path) {
        if (named !== undefined) await discard(path)
        throw error
      }
    }
    await discard(previous)
    // The address may be missing although the photo is saved, since resolving never throws.
    return { path, url: (await resolveAvatarUrls([path])).get(path) }
  }

  async function remove(folder: Folder, ownerId: string, previous?: string) {
    if (!(await name(folder, ownerId, null))) {
      throw new Error(t(folder === 'profiles' ? 'photos.removeFailed' : 'photos.noGroupPermission'))
    }
    await discard(previous)
  }

  return {
    resolveAvatarUrls,
    // Null becomes an empty string, which resolveAvatarUrls drops, so the answer is undefined.
    resolveAvatarUrl: async (path?: string | null) => (await resolveAvatarUrls([path])).get(path ?? ''),
    uploadProfileAvatar: (userId: string, photo: GroupPhoto, previous?: string) =>
      upload('profiles', userId, photo, previous),
    removeProfileAvatar: (userId: string, previous?: string) => remove('profiles', userId, previous),
    uploadGroupAvatar: (conversationId: string, photo: GroupPhoto, previous?: string) =>
      upload('groups', conversationId, photo, previous),
    removeGroupAvatar: (conversationId: string, previous?: string) =>
      remove('groups', conversationId, previous),
  }
}
