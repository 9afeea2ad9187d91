/*
 * English words general enough to serve many screens, plus a general error and a disk-write
 * failure.
 */
import type { Texts } from '../measure.ts'

export const common: Texts['common'] = {
  cancel: 'Cancel',
  close: 'Close',
  save: 'Save',
  back: 'Back',
  you: 'You',
  participant: 'Member',
  protected: 'protected',
  error: 'Something went wrong',
  diskFailed: "Couldn't write to the disk. Check whether it has space left.",
}
