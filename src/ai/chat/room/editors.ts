// Another goal, other files or another budget for a task: written here, and sent as one command.
import { createStore } from 'zustand/vanilla'
import type {
  BrainDocument,
  BrainImage,
  BrainTaskCommand,
  BrainTaskSnapshot,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { Translate } from '../../../i18n/index.ts'
import { chooseFiles } from '../../../media/picking/chooseFiles.ts'
import { documentRefusal, documentMimeType, type MountedMessenger } from '../../../messaging/index.ts'
import {
  collectTaskOriginals,
  prepareTaskImageChanges,
  taskAmendmentCommand,
  taskBudgetCommand,
} from '../../brain/tasks/edits.ts'
import type { RoomPlace } from '../place.ts'
import { readDocumentForBrain } from '../requests/documents.ts'
import { readAiRoomImageData } from '../requests/images.ts'
import type { TaskBoard } from '../tasks/board.ts'
import type { TaskCommands } from '../tasks/commands.ts'

/**
 * Holds in two places: the button is switched off at this count, and a file picked beyond it is
 * dropped.
 */
export const MOST_DOCUMENTS = 4

/** Sent again under its own number, as long as nothing in the editor has changed. */
type Submission = { snapshot: BrainTaskSnapshot; command: BrainTaskCommand; commandId: string }
/** Files that are absent stay as they are; none at all is an empty list. */
export type TaskFiles = { images?: BrainImage[] | undefined; documents?: BrainDocument[] | undefined }
export type TaskEditor = TaskFiles & {
  kind: 'goal' | 'budget'
  /**
   * The task as it stood when the editor opened; later plans are measured against it.
   */
  snapshot: BrainTaskSnapshot
  /**
   * The goal or the budget as typed, checked when it is saved.
   */
  value: string
  /**
   * While set, neither saving nor another pick begins.
   */
  isPicking?: boolean
  submission?: Submission | undefined
}

export type TaskEditors = ReturnType<typeof createTaskEditors>

/**
 * Holds one editor at a time, and opening another replaces it. Typing and picking fill it, saving
 * turns it into a command, and it closes once that command has gone through.
 */
export function createTaskEditors({
  place,
  board,
  commands,
  messenger,
  showAlert,
  t,
}: {
  place: RoomPlace
  board: TaskBoard
  commands: Pick<TaskCommands, 'once' | 'control' | 'store'>
  messenger: Pick<MountedMessenger, 'restoreConversationImages' | 'restoreConversationDocuments'>
  showAlert: (title: string, message?: string) => void
  t: Translate
}) {
  const store = createStore<{ editor: TaskEditor | null }>(() => ({ editor: null }))
  const editorNow = () => store.getState().editor
  const open = (editor: TaskEditor) => store.setState({ editor })
  const close = () => store.setState({ editor: null })
  const refuse = (text: string) => showAlert(t('common.error'), text)

  // Compares task ids, because the editor object is replaced at each change.
  const isOpenFor = ({ runtime }: BrainTaskSnapshot) =>
    editorNow()?.snapshot.runtime.taskId === runtime.taskId
  const planOf = (taskId: string) => board.latest(taskId)?.runtime.planVersion
  const isBusy = ({ runtime }: BrainTaskSnapshot) => commands.store.getState().busyTasks.has(runtime.taskId)

  // Drops the prepared submission, so that the next save builds a new command under a new number.
  // Does nothing once the editor is closed.
  function change(next: Partial<Pick<TaskEditor, 'value' | 'images' | 'documents'>>) {
    const editor = editorNow()
    if (editor) open({ ...editor, ...next, submission: undefined })
  }

  /** Null, with a word to the person, when it can't be done as it is written. */
  function prepare({ kind, snapshot, value, images, documents }: TaskEditor): Submission | null {
    const { runtime } = snapshot
    const latest = board.latest(runtime.taskId)
    // Made once per submission and kept with it, so a repeated save carries the same number.
    const commandId = crypto.randomUUID()
    if (kind === 'budget') {
      const wish = taskBudgetCommand(value, runtime, latest?.runtime)
      if (wish.ok && latest) {
        const { budgetEur } = wish
        return { snapshot: latest, command: { kind, budgetEur }, commandId }
      }
      // A bad amount has its own words; whatever else stands in the way, a task gone from the
      // board included, is told as a change.
      refuse(t(!wish.ok && wish.reason === 'amount' ? 'brainTask.budgetInvalid' : 'brainTask.budgetChanged'))
      return null
    }
    const wish = taskAmendmentCommand(value, runtime, latest?.runtime, images, documents)
    if (wish.ok && latest) {
      // Takes out the outcome flag, the task id and the expected revision; what remains is the
      // body of the command, and the snapshot travels beside it.
      const { ok: _, taskId: __, expectedRevision: ___, ...amended } = wish
      return { snapshot: latest, command: { kind: 'amend', ...amended }, commandId }
    }
    refuse(t(!wish.ok && wish.reason === 'text' ? 'brainTask.goalInvalid' : 'brainTask.goalChanged'))
    return null
  }

  /** Files are read while the editor stays open for the same plan; what comes later is nobody's. */
  async function pick(
    read: (editor: TaskEditor, goesOn: () => boolean) => Promise<TaskFiles>,
    failed: (error: unknown) => void,
  ) {
    const editor = editorNow()
    if (!editor || editor.isPicking || isBusy(editor.snapshot)) return
    const { taskId, planVersion } = editor.snapshot.runtime
    // A task may reach a new revision under the same plan and the pick goes on. If plan 1 has
    // become plan 2, the files are dropped.
    const goesOn = () => place.current() && isOpenFor(editor.snapshot) && planOf(taskId) === planVersion
    open({ ...editor, isPicking: true })
    try {
      const files = await read(editor, goesOn)
      // Merges into the editor as it is now, so text typed during the pick stays.
      if (goesOn()) change(files)
    } catch (error) {
      if (goesOn()) failed(error)
    } finally {
      // Read anew, because the editor may have been changed, closed or opened for another task
      // meanwhile.
      const now = editorNow()
      if (now && isOpenFor(editor.snapshot)) open({ ...now, isPicking: false })
    }
  }

  return {
    store,
    close,
    change,
    editGoal: (snapshot: BrainTaskSnapshot) => open({ kind: 'goal', snapshot, value: '' }),
    // A budget of zero or none opens as an empty field, one of 2.5 as "2.5".
    editBudget: (snapshot: BrainTaskSnapshot) =>
      open({ kind: 'budget', snapshot, value: String(snapshot.runtime.budgetEur || '') }),

    async save() {
      const editor = editorNow()
      if (!editor || editor.isPicking || !place.current()) return
      // After a failed try the kept submission goes out again unchanged, without another check.
      const submission = editor.submission ?? prepare(editor)
      if (!submission) return
      // Stored before sending, or a failure would lose the number that the next try needs.
      open({ ...editor, submission })
      await commands.once(submission.snapshot.runtime.taskId, async (signal) => {
        await commands.control(submission.snapshot, submission.command, signal, submission.commandId)
        // The person may have opened an editor for another task while this was sent; that one
        // stays open.
        if (!signal.aborted && isOpenFor(editor.snapshot)) close()
      })
    },

    pickImages: () =>
      pick(
        async (_, goesOn) => {
          const files = await chooseFiles({ accept: 'image/png,image/jpeg,image/webp', multiple: true })
          // Choosing nothing changes no files: an empty list here would mean removing them.
          if (!files.length) return {}
          // The reader takes addresses, not files, so each file gets a temporary one.
          const picked = files.map((file) => ({ uri: URL.createObjectURL(file), type: file.type }))
          try {
            const images = await prepareTaskImageChanges(picked, {
              current: goesOn,
              read: (uri) => readAiRoomImageData(uri),
              id: () => crypto.randomUUID(),
              mime: ({ type }) => type,
            })
            return { images }
          } finally {
            // Released whether reading went well or not; otherwise the page would hold on to the
            // files.
            for (const { uri } of picked) URL.revokeObjectURL(uri)
          }
        },
        () => refuse(t('brainTask.invalidImages')),
      ),

    pickDocument: () =>
      pick(
        async ({ documents = [] }) => {
          const [file] = await chooseFiles({ accept: '.txt,.csv,text/plain,text/csv', multiple: false })
          // Checked here too, as the list may be full whatever the button showed.
          if (!file || documents.length >= MOST_DOCUMENTS) return {}
          const mimeType = documentMimeType(file.name)
          const localUri = URL.createObjectURL(file)
          const id = crypto.randomUUID()
          try {
            const attachment = { id, kind: 'document' as const, localUri, fileName: file.name, mimeType }
            // Adds to the documents already chosen, unlike images, which are replaced as a whole.
            return { documents: [...documents, await readDocumentForBrain(attachment, id)] }
          } finally {
            URL.revokeObjectURL(localUri)
          }
        },
        (error) => showAlert(t('documents.title'), t(`documents.${documentRefusal(error) ?? 'unavailable'}`)),
      ),

    /** Gives a paused task the very files that it began with. */
    restoreInputs: (snapshot: BrainTaskSnapshot) =>
      commands.once(snapshot.runtime.taskId, async (signal) => {
        const { taskId, revision } = snapshot.runtime
        // Stricter than for a pick: any new revision ends it, even under the same plan.
        const goesOn = () =>
          !signal.aborted && place.current() && board.latest(taskId)?.runtime.revision === revision
        try {
          const command = await collectTaskOriginals({
            snapshot,
            roomId: place.roomId,
            current: goesOn,
            // Offers no copies from a cache, so the originals have to come from the messenger.
            cached: async () => [],
            restore: (ids) => messenger.restoreConversationImages(place.roomId, ids),
            read: (uri) => readAiRoomImageData(uri),
            restoreDocuments: (ids) => messenger.restoreConversationDocuments(place.roomId, ids),
            readDocument: (attachment, id) => readDocumentForBrain(attachment as never, id),
          })
          // Restoring takes time, so the task is looked at once more before the command goes out.
          if (goesOn()) await commands.control(snapshot, command, signal)
        } catch (error) {
          // Two known codes become words for the person, with the first error kept as the cause;
          // others pass through as they are.
          const { message } = error as Error
          if (message === 'brain_input_original_unavailable')
            throw new Error(t('brainTask.originalUnavailable'), { cause: error })
          if (message === 'brain_input_restore_changed')
            throw new Error(t('brainTask.goalChanged'), { cause: error })
          throw error
        }
      }),
  }
}
