/*
 * Gives the English wording for filling in and submitting a meter reading. The texts follow one
 * path: check the site, fill the form, confirm, then report success, doubt or failure. Human help
 * and finishing by hand branch off from it.
 */
import type { AiTexts } from '../../measure.ts'
import { browserRuntime } from './browserRuntime.ts'

/**
 * uncertain is neither success nor error: the button was pressed, so the reading may have arrived.
 * humanHint and the runtime messages both name the Done button and must keep naming it alike.
 * browserRuntime is spread so that German can borrow the same messages.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Submit meter reading',
  siteCheck: 'Verify the official site',
  siteWarning: 'Data will be entered on this site, but nothing is submitted without a second confirmation.',
  prepare: 'Check and fill',
  preparing: 'Opening and checking the form…',
  ready: 'Form is filled',
  readyHint: 'Review the site and data. Nothing has been submitted yet.',
  submit: 'Submit reading',
  confirmTitle: 'Submit the reading?',
  confirmMessage: 'After confirmation, the agent will press the final button on the provider site.',
  humanRequired: 'Help the agent pass verification',
  humanHint:
    'Open the shared session, complete the CAPTCHA, select Done, and return to Talvek. Do not submit the reading—the agent will continue automatically.',
  openSite: 'Open site',
  submitted: 'The reading was submitted and the site confirmed it.',
  uncertain: 'The button was pressed, but the site did not show a clear confirmation. Check the result.',
  error: 'The browser action could not be completed',
  help: 'Help — complete CAPTCHA',
  continueAfterHuman: 'Check and continue',
  manualReview: 'Finish on the official site',
  manualReviewHint:
    'The check is open in your phone browser. Finish entering and submitting there, then return to Talvek.',
  openAgain: 'Open shared session again',
  manualDone: 'I submitted the reading',
  manualCompleted: 'Completed manually',
  manualCompletedMessage:
    'The user confirmed that the meter reading was submitted manually on the official site.',
  ...browserRuntime,
}
