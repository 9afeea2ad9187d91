/*
 * Turns a connection's known values into text, one labelled line each, and into an empty string if
 * none of them may be shown.
 */
import type { Translate } from '../../../i18n/index.ts'

/**
 * Both the choice and the order of the lines: a value whose key isn't here never gets into the
 * text. The label of databaseHost is the one for a host behind SSH, and is swapped when there is
 * no sshHost.
 */
const shown = {
  databaseProvider: 'databaseProviderTitle',
  sshHost: 'fields.sshHost',
  sshPort: 'fields.sshPort',
  sshUsername: 'fields.sshUsername',
  databaseHost: 'fields.databaseHostThroughSsh',
  databasePort: 'fields.databasePort',
  databaseName: 'fields.databaseNameRequired',
  databaseUsername: 'fields.databaseUsername',
  supportEmail: 'fields.mailEmail',
  imapHost: 'fields.imapHost',
  smtpHost: 'fields.smtpHost',
  accountLabel: 'fields.accountLabel',
} as const

/** What people may read of a connection, a line for each. */
export const connectionDetails = (t: Translate, known: Readonly<Record<string, string>>): string =>
  Object.entries(shown)
    .filter(([name]) => known[name])
    .map(
      ([name, label]) =>
        [known[name], name === 'databaseHost' && !known['sshHost'] ? 'fields.databaseHost' : label] as const,
    )
    .map(([value, label]) => `${t(`aiPlatform.connections.${label}`)}: ${value}`)
    .join('\n')
