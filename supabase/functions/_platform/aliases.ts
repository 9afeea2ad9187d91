import type { Platform } from './platform.ts'

// Accounts need an e-mail address to sign in with; nothing is ever sent to these. The domain tells the page whether
// the account has a password. What stands before it is drawn at random: whoever could tell it from the person's id
// would try passwords at the account service itself, where nobody counts them for each login.

const alias = (domain: string) => `${crypto.randomUUID().replaceAll('-', '')}@${domain}`

const loginDomain = ({ setting }: Platform) => setting('TALVEK_LOGIN_DOMAIN') ?? 'login.talvek.invalid'

export const loginAlias = (platform: Platform) => alias(loginDomain(platform))

/** For accounts without a password that are opened on a second computer by a one-time token. */
export const tokenAlias = ({ setting }: Platform) =>
  alias(setting('TALVEK_TOKEN_DOMAIN') ?? 'token.talvek.invalid')

/** Whether the account has an address to sign in with that nobody can guess; older ones were made from the id. */
export const hasLoginAlias = (platform: Platform, { id, email }: { id: string; email: string }) =>
  email.endsWith(`@${loginDomain(platform)}`) && !email.startsWith(id.replaceAll('-', ''))
