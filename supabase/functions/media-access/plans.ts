/*
 * Checks what a page wants to upload and turns it into a path, a size and a part size. Attachments
 * and photos each have their own rules for the path and the limit, then both go through begin,
 * which records the upload in the database and returns the plan that the signed addresses are made
 * from.
 */
import { type Body, type Caller, Refusal, text } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'

const SEAL = 16 // bytes that sealing adds to each part
const PART = 4_194_304 + SEAL
const PHOTO_BYTES = 6_291_456

const limits: Record<string, number> = {
  image: 104_857_600,
  video: 83_886_080,
  audio: 15_728_640,
  document: 2_147_483_648,
}

const uuid = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}'
const id = new RegExp(`^${uuid}$`)
const photo = new RegExp(`^(profiles|groups)/(${uuid})/${uuid}\\.jpg$`)

/** The same message always gives the same path, and parts that have arrived stay: an upload may take days. */
export async function planAttachment(platform: Platform, caller: Caller, body: Body) {
  const conversation = text(body, 'conversationId')
  const message = text(body, 'messageId')
  const variant = body['variant'] ?? ''
  // An unknown kind gets the limit 0, which size then refuses as too big, since it accepts no less
  // than 1 byte.
  const limit = Object.hasOwn(limits, text(body, 'mediaKind')) ? limits[text(body, 'mediaKind')] : 0
  if (!id.test(conversation) || !id.test(message) || (variant !== '' && variant !== 'soundtrack')) {
    throw new Refusal(400, 'Запрос неполный.')
  }
  const path = `${conversation}/${message}${variant && `-${variant}`}`
  // The limits count bytes before sealing, while the page reports the sealed size. An image of
  // 104,857,600 bytes fills 25 parts, so 25 times 16 is added and 104,858,000 bytes are allowed.
  const byteSize = size(body, limit + SEAL * Math.ceil(limit / (PART - SEAL)))
  const type = 'application/octet-stream'
  return begin(platform, { path, byteSize, partSize: PART }, [
    caller.id,
    'attachment',
    conversation,
    message,
    variant,
    type,
  ])
}

export async function planPhoto(platform: Platform, caller: Caller, body: Body) {
  const path = text(body, 'path')
  const scope = text(body, 'scope')
  const [, folder, owner] = photo.exec(path) ?? []
  const expected = { 'profile-avatar': 'profiles', 'group-avatar': 'groups' }[scope]
  // A path that does not match leaves owner undefined, and an unknown scope matches neither
  // folder, so both end here.
  if (!owner || folder !== expected || body['contentType'] !== 'image/jpeg') {
    throw new Refusal(400, 'Запрос неполный.')
  }
  if (folder === 'profiles' && owner !== caller.id) throw new Refusal(403, 'Можно менять только своё фото.')
  const byteSize = size(body, PHOTO_BYTES)
  const conversation = folder === 'groups' ? owner : null
  // A photo is one part, however big: its part size is its whole size.
  return begin(platform, { path, byteSize, partSize: byteSize }, [
    caller.id,
    scope,
    conversation,
    null,
    '',
    'image/jpeg',
  ])
}

/**
 * The values in the last array go by position and share one type, so the compiler would not notice
 * two of them swapped.
 */
async function begin(
  { query, media }: Platform,
  file: { path: string; byteSize: number; partSize: number },
  [person, scope, conversation, message, variant, type]: (string | null)[],
) {
  const [begun] = await query<{ started_anew: boolean }>(
    'select private.begin_upload($1, $2, $3, $4, $5, $6, $7, $8, $9) as started_anew',
    [person, file.path, scope, conversation, message, variant, type, file.byteSize, file.partSize],
  )
  // Parts left at this path by an earlier upload go before new ones arrive; when the upload is
  // continued they are kept.
  if (begun.started_anew) await media.remove([file.path])
  return file
}

function size(body: Body, most: number) {
  const bytes = body['byteSize']
  // Also turns away numbers sent as strings, fractions and a missing size.
  if (!Number.isSafeInteger(bytes) || (bytes as number) < 1) throw new Refusal(400, 'Запрос неполный.')
  if ((bytes as number) > most) throw new Refusal(413, 'Файл слишком большой.')
  return bytes as number
}
