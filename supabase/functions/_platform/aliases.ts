import type { Platform } from './platform.ts'

// Accounts need an e-mail address to sign in with; nothing is ever sent to these. The domain tells the page whether
// the account has a password.

const alias = (id: string, domain: string) => `${id.replaceAll('-', '')}@${domain}`

export const loginAlias = ({ setting }: Platform, id: string) =>
  alias(id, setting('TALVEK_LOGIN_DOMAIN') ?? 'login.talvek.invalid')

/** For accounts without a password that are opened on a second computer by a one-time token. */
export const tokenAlias = ({ setting }: Platform, id: string) =>
  alias(id, setting('TALVEK_TOKEN_DOMAIN') ?? 'token.talvek.invalid')
