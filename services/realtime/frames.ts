/**
 * Translates between the text of a socket message and a frame, written either as an array in the
 * order joinRef, ref, topic, event, payload or as an object with join_ref. Encoding follows the
 * version string, while decoding goes by the shape of the text alone.
 */
export interface Frame {
  joinRef: string | null;
  ref: string | null;
  topic: string;
  event: string;
  payload: Record<string, unknown>;
}

type Encoder = (frame: Frame) => string;

/** The client library says in the address which of the two forms it speaks. */
export const encoderOf = (version: string | null): Encoder =>
  version === '1.0.0'
    ? ({ joinRef, ...frame }) => JSON.stringify({ ...frame, join_ref: joinRef })
    : ({ joinRef, ref, topic, event, payload }) =>
        JSON.stringify([joinRef, ref, topic, event, payload]);

const refOf = (value: unknown) => (typeof value === 'string' ? value : null);

/**
 * Gives undefined for broken JSON or a topic or event that isn't a string. A ref of another type
 * only becomes null.
 */
export function decodeFrame(text: string): Frame | undefined {
  let message: unknown;
  try {
    message = JSON.parse(text);
  } catch {
    return undefined;
  }
  if (typeof message !== 'object' || message === null) return undefined;
  const fields = message as Record<string, unknown>;
  const [joinRef, ref, topic, event, payload] = Array.isArray(message)
    ? message
    : [fields.join_ref, fields.ref, fields.topic, fields.event, fields.payload];
  if (typeof topic !== 'string' || typeof event !== 'string') return undefined;
  return {
    joinRef: refOf(joinRef),
    ref: refOf(ref),
    topic,
    event,
    payload: typeof payload === 'object' && payload !== null ? payload : {},
  };
}
