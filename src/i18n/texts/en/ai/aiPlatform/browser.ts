/*
 * Gives the English wording for browser sessions: adding, opening, restarting and closing them,
 * and the state each one is in.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * closeHint needs {{name}}, the session to be closed. The status keys are state codes, so
 * takeover_required keeps its underscore while the person reads "Ready to open". help quotes a
 * button label, which has to match that button.
 */
export const browser: AiTexts['aiPlatform']['browser'] = {
  title: 'Browser sessions',
  subtitle: 'Protected shared web work',
  active: 'Sessions',
  empty: 'No browser sessions yet.',
  add: 'Add session',
  create: 'Create protected session',
  name: 'Session name',
  namePlaceholder: 'For example, Google Play Console',
  address: 'HTTPS address',
  open: 'Open',
  close: 'Close',
  closeTitle: 'Close browser session?',
  closeHint: '{{name}} will be closed and removed from this project.',
  protectedTitle: 'Protected browser is ready',
  protectedHint:
    'Enter an HTTPS address. Talvek starts an isolated remote browser; login, CAPTCHA and 2FA stay in the protected live view.',
  errorTitle: 'Browser session unavailable',
  errorHint: 'Check the address and protected browser configuration.',
  restart: 'Restart',
  help: 'AI needs your help. Complete CAPTCHA or 2FA, then select “Done, continue”.',
  status: {
    active: 'Active',
    paused: 'Paused',
    takeover_required: 'Ready to open',
    expired: 'Expired',
  },
}
