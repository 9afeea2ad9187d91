/** Another device of the same person has signed this one out: the session must be given up. */
export class RemoteDeviceSignedOutError extends Error {
  constructor() {
    super('Это устройство отключено из профиля. Войдите заново.')
    this.name = 'RemoteDeviceSignedOutError'
  }
}

export const isRemoteDeviceSignedOutError = (error: unknown): boolean =>
  error instanceof Error && error.name === 'RemoteDeviceSignedOutError'
