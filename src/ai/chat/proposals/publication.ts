/*
 * Carries a proposed post, or a proposed deletion, through the social service once a person has
 * agreed. The review flow in createReviewed drives it: it asks for a publication record, executes
 * it, and turns the result into a chat message or an error into an alert. Executing uploads the
 * room's picture or film if one is named, has the service draft the action, then carries that
 * draft out. The record is kept from one try to the next and holds the ids of the upload and the
 * draft, so a retry resumes at the step that failed.
 */
import type { SocialActionDraft } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { MessageAgent } from '../../../messaging/index.ts'
import { uploadSocialPublishMedia } from '../../brain/media/upload.ts'
import { createReviewed, type Reviewed } from './reviewed.ts'
import { type ProposalRoom, whileAtWork } from './room.ts'

/** What of it is done already: a try after a failure goes on from there. */
type Publication = { draft: SocialActionDraft; requestKey: string; mediaId?: string; draftId?: string }

export type SocialPublication = Reviewed<'socialAction', Publication>

export const isDeletion = ({ kind }: Pick<SocialActionDraft, 'kind'>) => kind === 'delete_content'

/** Something to be published in a social network, or taken away there. */
export function createSocialPublication(room: ProposalRoom): SocialPublication {
  const { place, messenger, t } = room
  const { callSocialAction } = room.brain

  // With `isTool` false the agent has no model entry; the message shown during the work is sent
  // that way, the final result with the entry.
  const agentFor = (draft: SocialActionDraft, id: string, isTool = true): MessageAgent => ({
    id,
    name: t(isDeletion(draft) ? 'socialPublish.deleteTitle' : 'socialPublish.title'),
    role: draft.connectionName,
    emoji: isDeletion(draft) ? '🗑️' : '📤',
    ...(isTool && { model: { kind: 'tool', provider: 'ruvo', id } }),
  })

  /** The picture or film of the room that is to go along. */
  async function upload({ projectId, mediaMessageId }: SocialActionDraft) {
    // Searches just the messages the store holds for this room. A message that isn't there, has no
    // attachment or lacks a local file ends in the same error, before the service is called.
    const messages = messenger.store.getState().messages[place.roomId] ?? []
    const attachment = messages.find(({ id }) => id === mediaMessageId)?.attachment
    const { kind, localUri, mimeType, size } = attachment ?? {}
    if (!localUri || !mimeType || (kind !== 'image' && kind !== 'video')) {
      throw new Error(t('socialPublish.mediaMissing'))
    }
    const { roomId } = place
    const media = { projectId, roomId, localUri, mediaKind: kind, contentType: mimeType, byteSize: size }
    return uploadSocialPublishMedia(callSocialAction, media)
  }

  // The request key comes from the publication and isn't made here, so a repeated request carries
  // the same key as the first.
  async function draftOf({ draft, requestKey, mediaId = '' }: Publication): Promise<string> {
    const { projectId, roomId, connectionId, providerPostId, providerPostUrl } = draft
    const { text, title, destination, linkUrl, privacyLevel, mediaKind, testMode, isAigc } = draft
    const about = { projectId, roomId, connectionId, requestKey }
    const reply = await callSocialAction(
      isDeletion(draft)
        ? { ...about, action: 'prepare_delete', providerPostId, providerPostUrl }
        : {
            ...about,
            action: 'prepare',
            text,
            title,
            destination,
            linkUrl,
            privacyLevel,
            mediaId,
            mediaKind,
            testMode,
            isAigc,
          },
    )
    // The reply is untyped, so the id is checked at run time; without a string there is no draft
    // to carry out, and the try fails here.
    const id = (reply['draft'] as { id?: unknown } | undefined)?.id
    if (typeof id === 'string') return id
    throw new Error(isDeletion(draft) ? 'Сервер не подготовил удаление' : 'Сервер не подготовил публикацию')
  }

  async function carryOut({ draft, draftId }: Publication) {
    const { projectId, roomId, connectionId } = draft
    const removes = isDeletion(draft)
    const { ok, state, deleted, providerPostId, providerPostUrl } = await callSocialAction({
      action: removes ? 'execute_delete' : 'execute',
      projectId,
      roomId,
      connectionId,
      draftId,
    })
    // An `ok` alone isn't enough. A post must be 'published' ('accepted' fails), a deletion needs
    // both the state 'deleted' and `deleted: true`, and either needs a post id that isn't blank.
    // Anything less throws, so it can't be reported as a success.
    const isDone = removes ? state === 'deleted' && deleted === true : state === 'published'
    if (ok !== true || !isDone || typeof providerPostId !== 'string' || !providerPostId.trim()) {
      throw new Error(removes ? 'Сервис не подтвердил удаление' : 'Сервис не подтвердил публикацию')
    }
    return {
      draft,
      providerPostId,
      providerPostUrl: typeof providerPostUrl === 'string' ? providerPostUrl : '',
    }
  }

  // `isKnownThere` is left out, so createReviewed has the decision recorded before it calls
  // execute. Once recorded, the proposal doesn't come back after a restart, even if the work was
  // cut short.
  return createReviewed('socialAction', room, {
    prepare: async (draft): Promise<Publication> => ({ draft, requestKey: crypto.randomUUID() }),
    execute(publication) {
      const { draft } = publication
      const text = t(isDeletion(draft) ? 'socialPublish.deleting' : 'socialPublish.publishing')
      return whileAtWork(room, agentFor(draft, 'social-publisher-activity', false), text, async () => {
        // A draft id means the upload stage is already behind, and a deletion has nothing to
        // upload. Both ids are assigned to the publication itself and not to a copy, because
        // createReviewed hands that same object to the next try.
        if (!publication.draftId && !isDeletion(draft) && draft.mediaMessageId) {
          publication.mediaId ??= await upload(draft)
        }
        publication.draftId ??= await draftOf(publication)
        return carryOut(publication)
      })
    },
    tell: ({ draft, providerPostId, providerPostUrl }) => ({
      agent: agentFor(draft, isDeletion(draft) ? 'social-deleter' : 'social-publisher'),
      text: [
        `${t(isDeletion(draft) ? 'socialPublish.deleted' : 'socialPublish.success')}.`,
        draft.connectionName,
        `ID: ${providerPostId}`,
        providerPostUrl,
      ]
        .filter(Boolean)
        .join('\n\n'), // lines of their own in an agent's message
    }),
    failed(draft) {
      const title = t(isDeletion(draft) ? 'socialPublish.deleteFailed' : 'socialPublish.failed')
      // Words of success, though they title an alert: they are used when the action went through
      // and the chat couldn't be told.
      const untold = t(isDeletion(draft) ? 'socialPublish.deleted' : 'socialPublish.success')
      return { title, prepare: title, execute: title, untold }
    },
  })
}
