/*
 * Holds what a person enters to connect a service, as a plain value that is never changed in
 * place. beginForm makes it from stored text, editField and chooseProvider return altered copies,
 * isComplete tells whether it can be sent, and credentialsIn turns it into what is sent. Which
 * fields and starting values there are comes from fields.ts.
 */
import { fieldsOf, type ProviderId, providersOf } from './fields.ts'

export type ConnectionForm = {
  type: string
  /** Missing where there is but one way. */
  provider: ProviderId | undefined
  name: string
  values: Readonly<Record<string, string>>
}

/** Begins with what is known of a connection that is to be changed: the text of an object. */
export function beginForm(type: string, initialValues = ''): ConnectionForm {
  const { connectionName: name = '', ...known } = textsIn(initialValues)
  const possible = providersOf(type)
  // The cast proves nothing: the text may be missing or name no known way, which is why hasOwn is
  // asked below.
  const stored = known['databaseProvider'] as ProviderId
  const first = Object.keys(possible)[0] as ProviderId | undefined
  // Only subscription-backend takes up a stored way. A mailbox begins with the first, webmail.
  const provider = type === 'subscription-backend' && Object.hasOwn(possible, stored) ? stored : first

  if (type === 'github-repository') {
    const { repositoryOwner, repositoryName } = known
    // Leaves out an empty part, so an owner alone gives 'anna' and not 'anna/'.
    const repository = known['repository'] ?? [repositoryOwner, repositoryName].filter(Boolean).join('/')
    return { type, provider, name, values: { ...known, repository } }
  }
  // One known value is enough to leave out all starting values.
  const values = Object.keys(known).length ? known : ((provider && possible[provider]?.values) ?? {})
  return { type, provider, name, values }
}

export const chooseProvider = (form: ConnectionForm, provider: ProviderId): ConnectionForm => ({
  ...form,
  provider,
  values: providersOf(form.type)[provider]?.values ?? {},
})

/** The hosts of a mailbox follow its address until somebody has written them differently. */
export function editField(form: ConnectionForm, key: string, text: string): ConnectionForm {
  const values = { ...form.values, [key]: text }
  if (form.provider === 'webmail' && key === 'email') {
    const proposed = mailHost(form.values['email'])
    for (const host of ['imapHost', 'smtpHost'])
      if (!values[host] || values[host] === proposed) values[host] = mailHost(text)
  }
  return { ...form, values }
}

const mailHost = (email = '') => {
  // Until something follows the @ there is no domain, and the proposed host is empty.
  const domain = email.trim().split('@')[1]
  return domain ? `mail.${domain.toLowerCase()}` : ''
}

export function isComplete({ type, provider, name, values }: ConnectionForm): boolean {
  // every() is true for an empty list, so the length check keeps a service without fields from
  // passing.
  const fields = fieldsOf(type, provider)
  return (
    !!name.trim() && fields.length > 0 && fields.every(({ key, optional }) => optional || values[key]?.trim())
  )
}

/** What the service gets to try. */
export function credentialsIn({ type, provider, values }: ConnectionForm): Record<string, string> {
  if (type === 'gmail') return { ...values, mailProvider: provider === 'webmail' ? 'imap_smtp' : 'gmail' }
  // The chosen provider is written last, so it wins over a stored one: 'oracle' among the values
  // is sent as 'mysql'.
  return provider ? { ...values, databaseProvider: provider } : { ...values }
}

/**
 * Keeps strings and numbers, the latter as text (5433 becomes '5433'), and drops flags, nulls and
 * nested values. Text that cannot be parsed, the empty default included, gives an empty object.
 */
function textsIn(json: string): Record<string, string> {
  try {
    const known: unknown = JSON.parse(json)
    if (!known || typeof known !== 'object' || Array.isArray(known)) return {}
    return Object.fromEntries(
      Object.entries(known)
        .filter(([, value]) => typeof value === 'string' || typeof value === 'number')
        .map(([key, value]) => [key, String(value)]),
    )
  } catch {
    return {}
  }
}
