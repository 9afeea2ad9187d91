import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'

const encoder = new TextEncoder()
const decoder = new TextDecoder('utf-8', { ignoreBOM: true })

export const toUtf8 = (text: string): Uint8Array<ArrayBuffer> => encoder.encode(text)
/** Malformed sequences become U+FFFD. */
export const fromUtf8 = (bytes: Uint8Array): string => decoder.decode(bytes)

const TEXT_STEP = 0x8000 // as many arguments as a call takes everywhere

export function toBase64(bytes: Uint8Array): string {
  let text = ''
  for (let at = 0; at < bytes.length; at += TEXT_STEP)
    text += String.fromCharCode(...bytes.subarray(at, at + TEXT_STEP))
  return btoa(text)
}

export function fromBase64(base64: string): Uint8Array<ArrayBuffer> {
  const text = atob(base64)
  const bytes = new Uint8Array(text.length)
  for (let at = 0; at < text.length; at += 1) bytes[at] = text.charCodeAt(at)
  return bytes
}

/** SHA-256 of the text, in lower-case hexadecimal. At once, and before the cipher library is there. */
export const hashText = (text: string): string => bytesToHex(sha256(toUtf8(text)))

/** SHA-256, beside the page. */
export const digestOf = async (bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> =>
  new Uint8Array(await crypto.subtle.digest('SHA-256', bytes))
