import type { PhoneContactsAnswer } from '../../accounts/index.ts'
import { i18n } from '../../i18n/index.ts'

// A computer has no address book that a page may read. What was told from a phone can be seen and managed here.

export const phoneContactsAvailable = () => false

/** Under which names these numbers stand in the address book. */
export const getPhoneContactNames = async (_numbers: string[]): Promise<Map<string, string>> => new Map()

/** Tells the service the numbers of the whole address book. */
export async function syncPhoneContacts(): Promise<PhoneContactsAnswer> {
  throw new Error(i18n.t('phoneAuth.contactsUnavailable'))
}
