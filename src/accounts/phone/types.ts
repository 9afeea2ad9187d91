import type { DeviceLinkClaim } from '../devices/types.ts'

/** A request to confirm a number: whoever texts `message` to `recipient` from it owns it. */
export type PhoneAuthTicket = {
  id: string
  /** Proves that the request is this computer's. */
  secret: string
  phone: string
  recipient: string
  message: string
  expiresAt: string
  purpose: 'login' | 'link'
  /** Of the pair for which another device may seal the chats' keys, as base64. */
  privateKey?: string | undefined
}

/** "waiting" and whatever else it may be: the text has yet to come in. */
export type PhoneRequestState = 'waiting' | 'verified' | 'completed' | 'expired' | 'cancelled' | 'consumed'

/** What a confirmed number leads to. */
export type PhoneAuthCompletion = {
  userId: string
  /** A new account: the token signs in to it, once. */
  created: boolean
  tokenHash?: string | null
  /** The number belongs to the signed-in profile now. */
  linked: boolean
  /** The profile is there already; its chats open with its password, or from another device. */
  recovery?: 'password' | 'device' | null
  handle?: string | null
  deviceClaim?: DeviceLinkClaim | null
}

export type PhoneContactMatch = { user_id: string; phone: string; display_name: string }
export type PhoneContactsAnswer = { matches: PhoneContactMatch[]; discoverable: boolean }

/** Somebody wants to open this profile on another computer, with its number. */
export type PendingPhoneDeviceLogin = { requestId: string; deviceName: string }
