/*
 * English wording for choosing, changing and removing a profile or group photo, with a separate
 * text for each way it can fail.
 */
import type { Texts } from '../measure.ts'

/**
 * The 6 MB in tooLarge is plain text, so it must be edited whenever the limit changes.
 */
export const photos: Texts['photos'] = {
  profileTitle: 'Profile photo',
  groupTitle: 'Group photo',
  choose: 'Choose photo',
  change: 'Change photo',
  remove: 'Remove photo',
  tooLarge: 'The photo is too large. Choose a file up to 6 MB',
  readFailed: 'Could not read the photo',
  saveFailed: 'Could not save the photo',
  removeFailed: 'Could not remove the photo',
  noGroupPermission: 'Only the owner or an admin can change the group photo',
  uploadFailedTitle: 'Photo not saved',
  groupCreatedWithoutPhoto:
    'The group was created, but its photo could not be uploaded. You can add it later in group info.',
}
