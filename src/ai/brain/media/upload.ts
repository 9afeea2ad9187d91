/*
 * Reads a local file, asks the social action for a place, puts the bytes there and reports
 * completion. The media id from the first answer ties the last step to it, and any step that fails
 * throws before the id is returned.
 */
import type { BrainActions } from '../actions.ts'

export type PublishMedia = {
  projectId: string
  roomId: string
  localUri: string
  mediaKind: 'image' | 'video'
  contentType: string
  /** What the file was when somebody chose it. */
  byteSize?: number | undefined
}

const unprepared = () => new Error('Сервер не подготовил загрузку публикации')

/** Brings one picture or film to where a social network fetches it. Gives its number there. */
export async function uploadSocialPublishMedia(
  callSocialAction: BrainActions['callSocialAction'],
  { localUri, byteSize, ...about }: PublishMedia,
): Promise<string> {
  const { projectId, roomId, contentType } = about
  const bytes = await (await fetch(localUri)).arrayBuffer()
  // Size is the only thing compared, and only if the caller gave one; a mismatch stops before
  // anything is prepared.
  if (byteSize !== undefined && byteSize !== bytes.byteLength) {
    throw new Error('Размер медиа изменился перед публикацией')
  }
  const { mediaId, uploadUrl, ready } = await callSocialAction({
    ...about,
    action: 'prepare_media',
    byteSize: bytes.byteLength,
  })
  if (typeof mediaId !== 'string' || !mediaId) throw unprepared()
  // With ready true the bytes aren't sent again, but completion is still reported below.
  if (ready !== true) {
    if (typeof uploadUrl !== 'string' || !/^https:\/\//i.test(uploadUrl)) throw unprepared()
    const headers = { 'Content-Type': contentType }
    const { ok } = await fetch(uploadUrl, { method: 'PUT', body: bytes, headers })
    if (!ok) throw new Error('Не удалось загрузить медиа для публикации')
  }
  const { ok } = await callSocialAction({ action: 'complete_media', projectId, roomId, mediaId })
  if (ok !== true) throw new Error('Сервер не подтвердил загрузку медиа')
  return mediaId
}
