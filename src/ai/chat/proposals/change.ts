/*
 * Fits repository changes into the shared flow of `createReviewed`. It hands over the two service
 * calls and the words for the outcome; the order of the steps is left to that flow.
 */
import type { PreparedChange } from '../../data/projects/proposed.ts'
import { createReviewed, type Reviewed } from './reviewed.ts'
import type { ProposalRoom } from './room.ts'

/** As much of a commit's number as people compare. */
export const SHA_SHOWN = 12

export type RepositoryChange = Reviewed<'developerAction', PreparedChange>

/** A change of a connected repository. */
export const createRepositoryChange = (room: ProposalRoom): RepositoryChange => {
  const { data, t } = room
  return createReviewed('developerAction', room, {
    isKnownThere: true,
    prepare: data.prepareDeveloperAction,
    execute: data.executeDeveloperAction,
    // The message names the first 12 characters of the commit and its branch, as in `0123456789ab
    // (main)`.
    tell({ commitSha, branch }) {
      const name = t('aiPlatform.developer.title')
      return {
        agent: {
          id: 'full-stack-developer',
          name,
          role: name,
          emoji: '🛠️',
          model: { kind: 'tool', provider: 'ruvo', id: 'developer' },
        },
        text: `${t('aiPlatform.developer.success')}: ${commitSha.slice(0, SHA_SHOWN)} (${branch})`,
      }
    },
    // `execute` repeats the title, while `untold` is the one entry that speaks of success.
    failed() {
      const title = t('aiPlatform.developer.failed')
      return {
        title,
        prepare: t('aiRoom.errorHint'),
        execute: title,
        untold: t('aiPlatform.developer.success'),
      }
    },
  })
}
