const ALPHABET = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ';
export const PIN_LENGTH = 6;

/** Random bytes from this value on are dropped: they would make the first characters likelier. */
const FAIR_BYTES = 256 - (256 % ALPHABET.length);

export function generateGuestPin() {
  let pin = '';
  while (pin.length < PIN_LENGTH) {
    for (const byte of crypto.getRandomValues(new Uint8Array(PIN_LENGTH - pin.length))) {
      if (byte < FAIR_BYTES) pin += ALPHABET[byte % ALPHABET.length];
    }
  }
  return pin;
}
