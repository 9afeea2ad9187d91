// What accounts keep on this computer. The secrets among it lie in secure storage.

export const items = {
  /** Who was signed in last, as the service described them. */
  lastProfile: 'ruvo.profile.last.v1',
  isProtected: (userId: string) => `ruvo.profile.protected.v1.${userId}`,
  isLinked: (userId: string) => `ruvo.profile.linked.v1.${userId}`,
  /** Opens the key backup without the password. */
  backupKey: (userId: string) => `ruvo.profile.backup-key.v1.${userId}`,
  /** The key under which the backup is yet to be written. */
  nextBackupKey: (userId: string) => `ruvo.profile.next-backup-key.v1.${userId}`,
  /** A new password, until it is known whether the service took it. */
  triedPassword: (userId: string) => `ruvo.profile.tried-password.v1.${userId}`,

  /** Confirming a number: for a profile that shall have it, or "login" for somebody who signs in. */
  phoneRequest: (owner: string) => `ruvo.phone.request.v1.${owner}`,

  /** By which the service knows the computer that began a registration. */
  registration: 'ruvo.profile.registration.v1',

  /** In the open: */
  guest: 'ruvo.local.guest.v1',
  /** Whose conversation keys lie on this computer. */
  keyOwners: 'ruvo.profile.key-owners.v1',
  /** A login whose registration has yet to be finished. */
  unfinishedLogin: 'ruvo.profile.unfinished-login.v1',
} as const
