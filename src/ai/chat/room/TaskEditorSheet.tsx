/*
 * Edits a task's goal or budget in one shared sheet. The editors store holds the open editor, and
 * its kind picks texts, length limit and layout; typing, picked files and saving go back through
 * the editors. The commands store adds whether the task is busy.
 */
import { useStore } from 'zustand'
import { useTranslation } from '../../../i18n/index.ts'
import { TextEditorSheet } from '../../../ui/sheets/index.ts'
import type { TaskCommands } from '../tasks/commands.ts'
import type { TaskEditors } from './editors.ts'
import { TaskDocumentChanges, TaskImageChanges } from './TaskFileChanges.tsx'

/**
 * The length counts characters, not euros: a budget may be 20 characters long.
 */
const wishes = {
  goal: { title: 'brainTask.editGoal', hint: 'brainTask.goalHint', length: 32_000 },
  budget: { title: 'brainTask.editBudget', hint: 'brainTask.budgetHint', length: 20 },
} as const

/** Where a task gets another goal or another budget. */
export function TaskEditorSheet({ editors, commands }: { editors: TaskEditors; commands: TaskCommands }) {
  const { t, language } = useTranslation()
  const { editor } = useStore(editors.store)
  const { busyTasks } = useStore(commands.store)
  // A closed sheet has no editor but is still rendered, so it borrows the goal's texts.
  const { title, hint, length } = wishes[editor?.kind ?? 'goal']
  // False without an editor, which is what lets the file lists below read editor.documents and
  // editor.images.
  const isGoal = editor?.kind === 'goal'
  // A missing amount counts as 0. Six decimals keep small costs visible: 0.0042 would be rounded
  // to 0.004 by the default of three.
  const euros = (amount = 0) => amount.toLocaleString(language, { maximumFractionDigits: 6 })
  const { budgetEur, usage } = editor?.snapshot.runtime ?? {}
  const cost = t('brainTask.cost', { spent: euros(usage?.estimatedCostEur), budget: euros(budgetEur) })
  // Busy while files are being picked or while a command runs for this very task; other tasks
  // don't block the sheet.
  const isBusy = !!editor && (!!editor.isPicking || busyTasks.has(editor.snapshot.runtime.taskId))

  return (
    <TextEditorSheet
      visible={!!editor}
      title={t(title)}
      description={isGoal ? t(hint) : `${t(hint)} ${cost}`}
      value={editor?.value ?? ''}
      placeholder={isGoal ? t('brainTask.goalPlaceholder') : '0.00'}
      submitLabel={t('common.save')}
      maxLength={length}
      oneLine={!isGoal}
      busy={isBusy}
      onChangeText={(value) => editors.change({ value })}
      onClose={editors.close}
      onSubmit={() => void editors.save()}
    >
      {isGoal && (
        <>
          <TaskDocumentChanges
            documents={editor.documents}
            busy={isBusy}
            onPick={() => void editors.pickDocument()}
            onChange={(documents) => editors.change({ documents })}
          />
          <TaskImageChanges
            images={editor.images}
            busy={isBusy}
            onPick={() => void editors.pickImages()}
            onChange={(images) => editors.change({ images })}
          />
        </>
      )}
    </TextEditorSheet>
  )
}
