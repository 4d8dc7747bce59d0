// Stands in the built page for ways of signing in that the application doesn't offer: keys of the
// device and wallets.

const notOffered = () => {
  throw new Error('Corvelle has no such way to sign in');
};

export class WebAuthnApi {}
export const webAuthnAbortService = {};
export const browserSupportsWebAuthn = () => false;
export {
  notOffered as createCredential,
  notOffered as createSiweMessage,
  notOffered as deserializeCredentialCreationOptions,
  notOffered as deserializeCredentialRequestOptions,
  notOffered as fromHex,
  notOffered as getAddress,
  notOffered as getCredential,
  notOffered as serializeCredentialCreationResponse,
  notOffered as serializeCredentialRequestResponse,
  notOffered as toHex,
};
