/** A request to let a further computer in, as the service tells of it. */
export type DeviceLinkOffer = {
  requestId: string
  /** Unknown to the new computer. */
  code?: string
  /** Any other state than the last four: nobody has typed the code yet. */
  state: 'waiting' | 'claimed' | 'approved' | 'cancelled' | 'consumed'
  expiresAt: string
  deviceId: string | null
  deviceName: string | null
  devicePublicKey: string | null
  payloadEphemeralPublicKey: string | null
  payloadCiphertext: string | null
  payloadNonce: string | null
  payloadAad: string | null
  payloadVersion: number | null
  transferredKeyCount: number
  totalKeyCount: number
}

/** What the new computer knows while it waits to be let in. */
export type DeviceLinkClaim = {
  requestId: string
  /** Proves that the request is this computer's. */
  claimSecret: string
  deviceId: string
  ownerHandle: string
  expiresAt: string
}

/** How many chats can be read on the new computer, and how many there are. */
export type KeyTransfer = { transferred: number; total: number }

export type LinkedDevice = {
  id: string
  name: string
  lastSeenAt: string
  isCurrent: boolean
  isDesktop: boolean
}
