import { i18n, type TextKey } from '../i18n/index.ts'

/** A failure that people read as it stands, in the language of the moment. */
export class AuthFlowError extends Error {
  readonly key: TextKey

  constructor(key: TextKey, values?: Record<string, string>) {
    super(i18n.t(key, values))
    this.name = 'AuthFlowError'
    this.key = key
  }
}

/** The service never answered, so nobody knows whether it did its work. */
export class UnreachableError extends Error {
  constructor(cause: unknown) {
    super('service_unreachable', { cause })
    this.name = 'UnreachableError'
  }
}
