// What each service asks for. Only the service that carries Talvek ever gets to see the secrets among it.
import type { TextKey } from '../../../../i18n/index.ts'

/**
 * Cuts the common start off a text key: 'aiPlatform.connections.fields.apiKey' gives 'apiKey', and
 * keys from elsewhere drop out. A field whose label has no text therefore does not compile.
 */
type Label<Key> = Key extends `aiPlatform.connections.fields.${infer Name}` ? Name : never

/**
 * One input of a form. The key is the name its value is stored and sent under, while the label
 * only picks the text shown, so the two may differ: secretKey is labelled stripeSecretKey.
 */
export type ConnectionField = {
  key: string
  label: Label<TextKey>
  /**
   * These marks are either true or absent; false is not allowed by the type.
   */
  secret?: true
  multiline?: true
  optional?: true
  /** The kind of file that can be read into it. */
  file?: string
}

/**
 * Without as const the mark would widen to boolean, and spreading it into a ConnectionField would
 * no longer compile.
 */
const secret = { secret: true } as const
const long = { secret: true, multiline: true } as const
const optional = { optional: true } as const

/**
 * The same object stands in the lists of many services, so a change here reaches all of them.
 */
const token: ConnectionField = { key: 'accessToken', label: 'accessToken', ...secret }

/**
 * Services with a single way in. fieldsOf looks here when a form has no provider. A type missing
 * from both this table and providers gets no fields, and isComplete then never lets its form
 * through.
 */
const fields: Readonly<Record<string, readonly ConnectionField[]>> = {
  'meta-ads': [token],
  revenuecat: [{ key: 'apiKey', label: 'apiKey', ...secret }],
  'app-store-connect': [
    { key: 'appId', label: 'appId' },
    { key: 'issuerId', label: 'issuerId' },
    { key: 'keyId', label: 'keyId' },
    { key: 'privateKey', label: 'privateKey', ...long, file: '*/*' },
  ],
  'google-play-console': [
    { key: 'packageName', label: 'packageName' },
    { key: 'serviceAccountJson', label: 'serviceAccountJson', ...long, file: 'application/json' },
  ],
  'google-ads': [token, { key: 'developerToken', label: 'developerToken', ...secret }],
  'google-analytics': [token],
  instagram: [token],
  tiktok: [token],
  threads: [token],
  pinterest: [token],
  twitter: [token],
  reddit: [token],
  'google-drive': [token],
  stripe: [
    { key: 'accountLabel', label: 'accountLabel' },
    { key: 'secretKey', label: 'stripeSecretKey', ...secret },
  ],
  'github-repository': [{ key: 'repository', label: 'githubRepository' }],
  'supabase-project': [{ key: 'projectRef', label: 'supabaseProjectRef' }],
}

/**
 * The fields mysql and postgres have in common. They differ in the database name: mysql passes it
 * as optional, postgres passes another label and leaves it required. The port can be left empty
 * for both.
 */
const database = (name: Pick<ConnectionField, 'label' | 'optional'>): ConnectionField[] => [
  { key: 'databaseLabel', label: 'databaseLabel', ...optional },
  { key: 'databaseHost', label: 'databaseHost' },
  { key: 'databasePort', label: 'databasePort', ...optional },
  { key: 'databaseUsername', label: 'databaseUsername' },
  { key: 'databasePassword', label: 'databasePassword', ...secret },
  { key: 'databaseName', ...name },
]

/** These are connected by signing in there. */
export const isSignIn = (type: string) => type === 'github-repository' || type === 'supabase-project'

/**
 * One way to reach a service.
 */
type Provider = {
  /**
   * The keys in values have to match keys in this list, because isComplete looks up each field's
   * value by its key. Thus sshPort begins as '22' and counts as filled in.
   */
  fields: readonly ConnectionField[]
  /** What it begins with. */
  values: Readonly<Record<string, string>>
}

/** Services that are reached in one of several ways. The first is proposed. */
export const providers = {
  gmail: {
    webmail: {
      fields: [
        { key: 'email', label: 'mailEmail' },
        { key: 'password', label: 'mailPassword', ...secret },
        { key: 'imapHost', label: 'imapHost' },
        { key: 'imapPort', label: 'imapPort' },
        { key: 'smtpHost', label: 'smtpHost' },
        { key: 'smtpPort', label: 'smtpPort' },
      ],
      values: { imapPort: '993', smtpPort: '465' },
    },
    gmail: {
      fields: [
        { key: 'clientId', label: 'clientId' },
        { key: 'clientSecret', label: 'clientSecret', ...secret },
        { key: 'refreshToken', label: 'refreshToken', ...long },
      ],
      values: {},
    },
  },
  'subscription-backend': {
    mysql: {
      fields: database({ label: 'databaseName', ...optional }),
      values: { databasePort: '3306' },
    },
    mysql_ssh: {
      fields: [
        { key: 'sshHost', label: 'sshHost' },
        { key: 'sshPort', label: 'sshPort' },
        { key: 'sshUsername', label: 'sshUsername' },
        { key: 'sshPassword', label: 'sshPassword', ...secret },
      ],
      values: { sshPort: '22' },
    },
    postgres: {
      fields: database({ label: 'databaseNameRequired' }),
      values: { databasePort: '5432' },
    },
    https: {
      fields: [
        { key: 'endpointUrl', label: 'endpointUrl' },
        { key: 'bearerToken', label: 'bearerToken', ...long },
      ],
      values: {},
    },
  },
} as const satisfies Record<string, Record<string, Provider>>

type Providers = typeof providers
/**
 * Gathers the names from each service in turn; keyof on the union of services would leave only
 * names they share. The result does not tie a name to its service: 'postgres' also compiles next
 * to 'gmail', so a lookup can come back undefined.
 */
export type ProviderId = { [Type in keyof Providers]: keyof Providers[Type] }[keyof Providers]

/**
 * A service with one way gives an empty object, which beginForm turns into an undefined provider.
 * hasOwn keeps names that every object inherits, such as 'toString', from passing as services.
 */
export function providersOf(type: string): Readonly<Partial<Record<ProviderId, Provider>>> {
  return Object.hasOwn(providers, type) ? providers[type as keyof Providers] : {}
}

/**
 * A provider decides alone where to look. If the service does not have that way, the list is
 * empty; the table of single-way services is not tried instead.
 */
export function fieldsOf(type: string, provider: ProviderId | undefined): readonly ConnectionField[] {
  if (provider) return providersOf(type)[provider]?.fields ?? []
  return Object.hasOwn(fields, type) ? fields[type] : []
}
