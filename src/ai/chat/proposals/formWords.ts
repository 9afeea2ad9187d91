/*
 * Chooses the words and values that put a browser form action before a person: a title key, a hint
 * key, the fields to list and a short site name. The title, hint and fields depend on the action's
 * stage, and the words are returned as translation keys, so translating is left to the caller.
 * Nothing here keeps state or changes the action it is given.
 */
import type { BrowserAction } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { TextKey } from '../../../i18n/index.ts'
import type { FormAction } from './form.ts'

const CHALLENGE = 'cloudflare_challenge_not_completed'

const browserTitles: Partial<Record<string, TextKey>> = {
  detaching_for_human: 'browserAction.runtimeDetaching',
  awaiting_human: 'browserAction.runtimeAwaiting',
  awaiting_takeover: 'browserAction.runtimeAwaiting',
  manual_validation_pending: 'browserAction.runtimeValidating',
  manual_disconnected: 'browserAction.runtimeDisconnected',
  manual_control: 'browserAction.runtimeManual',
}

/** How it stands, in a line. */
export function titleOf(action: FormAction): TextKey {
  switch (action.stage) {
    case 'proposal':
      return 'browserAction.siteCheck'
    case 'ready':
      return 'browserAction.ready'
    case 'submitted':
      return 'browserAction.submitted'
    case 'human_required': {
      // The browser status decides before the mode does: 'manual_control' gives runtimeTryAgain if
      // resuming failed on the challenge, else runtimeManual. A status that isn't in the table
      // falls back to the words for the mode.
      const { browserStatus = '', resumeError, humanMode } = action
      if (browserStatus === 'manual_control' && resumeError === CHALLENGE)
        return 'browserAction.runtimeTryAgain'
      const usual = humanMode === 'submission' ? 'browserAction.manualReview' : 'browserAction.humanRequired'
      return browserTitles[browserStatus] ?? usual
    }
    default:
      return 'browserAction.uncertain'
  }
}

export function hintOf(action: FormAction): TextKey | undefined {
  if (action.stage === 'proposal') return 'browserAction.siteWarning'
  if (action.stage === 'ready') return 'browserAction.readyHint'
  if (action.stage !== 'human_required') return undefined
  return action.humanMode === 'submission' ? 'browserAction.manualReviewHint' : 'browserAction.humanHint'
}

/** The service hides what is sensitive; before it has seen the form, this does. */
export function shownFields(action: FormAction): BrowserAction['fields'] {
  if (action.stage === 'ready' || action.stage === 'human_required') return action.fields
  if (action.stage !== 'proposal') return []
  // Sensitive fields are copied with a masked value, so the draft keeps the full one: '12345678'
  // is shown as '••••5678'.
  return action.draft.fields.map((field) =>
    field.sensitive ? { ...field, value: `••••${field.value.slice(-4)}` } : field,
  )
}

/**
 * Text that doesn't parse as a URL is returned as it came.
 */
export const siteHost = (url: string) => URL.parse(url)?.hostname.replace(/^www\./, '') ?? url
