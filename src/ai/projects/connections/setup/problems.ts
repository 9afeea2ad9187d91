/** Parts of what the service answers, and what they mean. The first that fits counts. */
const rules = [
  ['connectionNameExists', 'CONNECTION_NAME_EXISTS'],
  [
    'githubOauthNotConfigured',
    'GITHUB_APP_NOT_CONFIGURED',
    'GITHUB_OAUTH_NOT_CONFIGURED',
    'GITHUB_USER_AUTH_REQUIRED',
  ],
  [
    'oauthNotConfigured',
    'OAUTH_NOT_CONFIGURED',
    'SUPABASE_OAUTH_NOT_CONFIGURED',
    'SUPABASE_STAGING_PROJECT_NOT_CONFIGURED',
  ],
  ['oauthCancelled', 'OAUTH_CANCELLED'],
  ['oauthResourceRequired', 'GITHUB_REPOSITORY_SELECTION_REQUIRED', 'SUPABASE_PROJECT_SELECTION_REQUIRED'],
  ['oauthResourceUnavailable', 'GITHUB_REPOSITORY_NOT_AVAILABLE', 'SUPABASE_PROJECT_NOT_AVAILABLE'],
  ['oauthFailed', 'OAUTH_', 'GITHUB_', 'SUPABASE_'],
  ['databaseEnvRejected', 'SSH_ENV_'],
  ['databaseSshRejected', 'SSH_'],
  ['databaseNameRequired', 'DATABASE_NAME_REQUIRED'],
  ['databaseSchema', 'DATABASE_SCHEMA_INVALID'],
  ['databaseHost', 'DATABASE_HOST_INVALID'],
  ['databaseRejected', 'DATABASE_', 'PROVIDER_REJECTED_DATABASE'],
  ['providerRejected', 'PROVIDER_REJECTED_'],
  ['serverNotReady', 'SERVER_SECRET_NOT_CONFIGURED'],
  ['forbidden', 'Forbidden'],
] as const

/**
 * Derived from the first entry of each rule, so a new rule adds its problem here by itself.
 * useConnecting builds a text key from it, which means each problem also needs its text under
 * errors.
 */
export type ConnectionProblem = (typeof rules)[number][0] | 'generic'

/**
 * Searches by part and by case, from the top, so a narrow rule has to stand above a wider one:
 * 'OAUTH_CANCELLED' also contains 'OAUTH_' and would otherwise end as oauthFailed. An empty
 * message contains none of the parts and is 'generic'.
 */
export const problemIn = (message: string): ConnectionProblem =>
  rules.find(([, ...parts]) => parts.some((part) => message.includes(part)))?.[0] ?? 'generic'
