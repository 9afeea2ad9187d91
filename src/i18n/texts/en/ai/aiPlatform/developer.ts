/*
 * Gives the English wording for preparing a patch, showing its diff and committing it.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * The branch name is written into branch, confirm, success and failed, so another target means
 * changing all four.
 */
export const developer: AiTexts['aiPlatform']['developer'] = {
  title: 'Full-stack Developer',
  prepared: 'Patch ready for one confirmation',
  hint: 'Talvek reads the connected repository and staging metadata. Production changes and secrets are blocked.',
  branch: 'Current branch: master',
  base: 'Base SHA',
  files: 'Changed files',
  prepare: 'Prepare fix',
  confirm: 'Commit and push to master',
  success: 'Committed to master',
  failed: 'Could not update master',
  checks: 'CI checks',
  diff: 'Review diff',
  cancel: 'Cancel fix',
  preparing: 'Preparing patch…',
  executing: 'Committing…',
}
