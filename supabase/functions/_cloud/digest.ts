/**
 * Hashes the text's UTF-8 bytes with SHA-256, giving 64 lowercase hex digits.
 */
export async function digest(text: string) {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text)))
  return Array.from(hash, (byte) => byte.toString(16).padStart(2, '0')).join('')
}
