/*
 * English wording for password sign-in and for leaving a device. It covers adding or changing a
 * password, signing out, deleting everything, and the prompt a new temporary profile gets. The
 * password runs through all of these, because the texts tie restoring a profile to having one.
 */
import type { Texts } from '../measure.ts'

/**
 * Sign-out and device deletion each have a normal hint and a Temporary one, and the pairs must not
 * be mixed up: signOutHint says the profile stays available for sign-in, while
 * signOutTemporaryHint says it cannot be restored. The deletion hints warn of effects beyond the
 * device, namely the server profile and direct chats for all participants, so keep them in step
 * with what deletion really removes.
 */
export const profileRecovery: Texts['profileRecovery'] = {
  loginTab: 'Sign in',
  loginFailed: 'Could not sign in. Check the login and password.',
  protectTitle: 'Password sign-in',
  protectHint:
    'The password encrypts local keys. After signing out or reinstalling, you can sign in and restore conversations.',
  protectedTitle: 'Password sign-in is enabled',
  protectedHint: 'After signing out on a device, you can restore this profile with login and password.',
  changePasswordAction: 'Change password',
  changePasswordTitle: 'Change password',
  changePasswordHint: 'The new password replaces the old one and saves chat keys again. Chats stay.',
  changePasswordSubmit: 'Save new password',
  changePasswordBusy: 'Changing password and saving chat keys...',
  passwordSavedTitle: 'Password saved',
  protectAction: 'Add password',
  password: 'Password',
  repeatPassword: 'Repeat password',
  passwordMismatch: 'Passwords do not match',
  protectSubmit: 'Save password',
  protectBusy: 'Saving chat keys. This can take a few seconds...',
  protectFailedTitle: 'Could not add password',
  signOutTitle: 'Sign out of Talvek?',
  signOutHint:
    'The profile will remain available for sign-in. Local keys stay on this device for fast restore.',
  signOutTemporaryHint: 'A temporary profile without a password cannot be restored after sign-out.',
  signOutConfirm: 'Sign out',
  signOutFailedTitle: 'Could not sign out',
  deleteDeviceAction: 'Delete everything from device',
  deleteDeviceTitle: 'Delete everything from this device?',
  deleteDeviceHint:
    'Local keys, file cache, the server profile, key backup, and this profile history will be deleted. Direct chats will disappear for all participants. The profile cannot be restored with the password.',
  deleteDeviceTemporaryHint:
    'The temporary server profile, messages, local keys, and file cache will be deleted. Direct chats will disappear for all participants. The profile cannot be restored.',
  deleteDeviceConfirm: 'Delete everything',
  deleteDeviceFailedTitle: 'Could not delete device data',
  newProfileTitle: 'Add a password?',
  newProfileHint:
    'This new profile is temporary. Add a password so you can sign out and restore conversations by login.',
  newProfileAction: 'Add password',
  newProfileLater: 'Later',
}
