// Brings files to what is being written: chosen in a dialog or pasted. Whoever changed their mind meanwhile, or went on
// to another chat, isn't surprised by a late one.
import { createStore } from 'zustand/vanilla'

import { i18n } from '../../../i18n/index.ts'
import { chooseFiles } from '../../../media/picking/chooseFiles.ts'
import {
  documentRefusal,
  MEDIA_LIMITS,
  type Attachment,
  type Message,
  type MountedMessenger,
} from '../../../messaging/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import type { Layers } from '../../layers.ts'
import type { Draft } from '../draft.ts'

/** Needed once somebody has chosen something. */
const picking = () => import('../../../media/picking/picked.ts')

const MOST_PHOTOS = 10
const PASTED = /^image\/(png|jpeg|gif|webp|avif|bmp)$/i
/** Nobody tells when a message has its own copy of a file, or is gone: whatever is lent is looked through again. */
const TIDY_MS = 5_000

type State = { isSheetOpen: boolean; busy: boolean; takesDocuments: boolean }

export type Attaching = ReturnType<typeof createAttaching>

export function createAttaching({
  layers,
  draft,
  messenger,
  messages,
  hasAgents,
  isShown,
  showAlert,
}: {
  layers: Layers
  draft: Draft
  messenger: Pick<MountedMessenger, 'foundation'>
  messages: () => readonly Message[]
  /** They read nothing but short texts. */
  hasAgents: () => boolean
  isShown: () => boolean
  showAlert: (title: string, message: string) => void
}) {
  const store = createStore<State>(() => ({ isSheetOpen: false, busy: false, takesDocuments: false }))
  /** Addresses of picked files. Each keeps its file in memory until it is given up. */
  const lent = new Set<string>()
  let newest = 0
  let tidying: ReturnType<typeof setTimeout> | undefined

  const closeSheet = () => store.setState({ isSheetOpen: false })
  layers.add('sheet', { isOpen: () => store.getState().isSheetOpen, close: closeSheet })

  function tidySoon() {
    clearTimeout(tidying)
    if (lent.size) tidying = setTimeout(tidy, TIDY_MS)
  }
  function tidy() {
    const used = new Set(messages().map(({ attachment }) => attachment?.localUri))
    for (const uri of lent) {
      if (used.has(uri) || draft.holds(uri)) continue
      URL.revokeObjectURL(uri)
      lent.delete(uri)
    }
    tidySoon()
  }
  draft.store.subscribe((now, before) => now.files !== before.files && tidySoon())

  async function bring(work: () => Promise<Attachment[]>, fail: (error: unknown) => void) {
    if (store.getState().busy || draft.store.getState().editing) return
    const mine = ++newest
    const isWanted = () => mine === newest && !draft.store.getState().editing
    store.setState({ busy: true })
    try {
      const files = await work()
      for (const { localUri } of files) if (localUri) lent.add(localUri)
      if (files.length && isWanted()) draft.attach(files)
      else tidySoon()
    } catch (error) {
      if (isWanted() && isShown()) fail(error)
    } finally {
      store.setState({ busy: false })
    }
  }

  const notPicked = (error: unknown) =>
    showAlert('Файл не отправлен', errorText(error, 'Не удалось выбрать файл'))

  return {
    store,
    closeSheet,

    /** Frees this address too, once the recording has ended for good and no message names it any more. */
    lend(uri: string, recording: AbortSignal) {
      const add = () => {
        lent.add(uri)
        tidySoon()
      }
      if (recording.aborted) add()
      else recording.addEventListener('abort', add)
    },

    openSheet() {
      layers.makeWayFor('sheet')
      store.setState({ isSheetOpen: true })
      // Asked each time: a service may learn it while the chat is open.
      void messenger.foundation?.media
        .fileAttachmentsAvailable()
        .then((takesDocuments) => store.setState({ takesDocuments }))
    },

    pickPhotos: () =>
      bring(async () => {
        const files = await chooseFiles({ accept: 'image/*', multiple: true })
        return Promise.all(files.slice(0, MOST_PHOTOS).map((await picking()).pickedPhoto))
      }, notPicked),
    pickVideo: () =>
      bring(async () => {
        const files = await chooseFiles({ accept: 'video/*', multiple: false })
        return Promise.all(files.map((await picking()).pickedVideo))
      }, notPicked),
    pickDocument: () =>
      bring(
        async () => {
          const textsOnly = hasAgents()
          const files = await chooseFiles({ accept: textsOnly ? '.txt,.csv' : '', multiple: false })
          const { pickedDocument, pickedText } = await picking()
          return Promise.all(files.map(textsOnly ? pickedText : pickedDocument))
        },
        (error) =>
          showAlert(i18n.t('documents.title'), i18n.t(`documents.${documentRefusal(error) ?? 'size'}`)),
      ),
    /** Which documents are taken here; nothing when any is. */
    documentHint: () => (hasAgents() ? i18n.t('documents.pickHint') : undefined),

    /** True when there was a picture among what was pasted: it isn't text then. */
    paste(data: DataTransfer): boolean {
      const file = [...data.files].find(({ type }) => type.startsWith('image/'))
      if (!file) return false
      void bring(
        async () => {
          const fits = file.size > 0 && file.size <= MEDIA_LIMITS.image.maxBytes && PASTED.test(file.type)
          if (!fits) throw new Error(i18n.t('chat.pasteImageFailedHint'))
          return [await (await picking()).pickedPhoto(file)]
        },
        () => showAlert(i18n.t('chat.pasteImageFailedTitle'), i18n.t('chat.pasteImageFailedHint')),
      )
      return true
    },

    remove(index: number) {
      newest += 1
      draft.attach(draft.store.getState().files.toSpliced(index, 1))
    },
    moveLeft(index: number) {
      const files = [...draft.store.getState().files]
      files.splice(index - 1, 2, files[index], files[index - 1])
      draft.attach(files)
    },
  }
}
