// Stands in for ways to sign in that Talvek doesn't offer, passkeys and wallets, so that no start loads them.

function missing(): never {
  throw new Error('Nobody signs in this way')
}

export function WebAuthnApi() {} // made with each client, and never asked
export const browserSupportsWebAuthn = () => false
export {
  missing as createCredential,
  missing as createSiweMessage,
  missing as deserializeCredentialCreationOptions,
  missing as deserializeCredentialRequestOptions,
  missing as fromHex,
  missing as getAddress,
  missing as getCredential,
  missing as serializeCredentialCreationResponse,
  missing as serializeCredentialRequestResponse,
  missing as toHex,
  missing as webAuthnAbortService,
}
