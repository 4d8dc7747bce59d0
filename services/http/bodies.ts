import type { IncomingMessage } from 'node:http';
import { Refusal } from './refusal.ts';

export const megabyte = 1024 * 1024;

/** The first bytes of a body don't count, so small requests pass while large ones fill the memory. */
const uncounted = 64 * 1024;
/** With all accounts behind it, of which one person can make many. Two of the largest files fit. */
const mostOfOneNetwork = 48 * megabyte;
const mostOfAll = 96 * megabyte;

/** One request's share of the memory for bodies. */
export interface BodyShare {
  /** False when a body of this many bytes finds no room. */
  growTo(size: number): boolean;
  release(): void;
}

/** Counts bytes that have arrived, not those announced: nobody reserves room by sending slowly. */
export function createBodyBudget(): (network: string) => BodyShare {
  const byNetwork = new Map<string, number>();
  let all = 0;

  return (network) => {
    let held = 0;
    function hold(bytes: number): boolean {
      const more = bytes - held;
      const ofNetwork = (byNetwork.get(network) ?? 0) + more;
      if (ofNetwork > mostOfOneNetwork || all + more > mostOfAll) return false;
      if (ofNetwork) byNetwork.set(network, ofNetwork);
      else byNetwork.delete(network);
      all += more;
      held = bytes;
      return true;
    }
    return {
      growTo: (size) => hold(Math.max(0, size - uncounted)),
      release: () => void hold(0),
    };
  };
}

const tooLarge = () =>
  new Refusal(413, 'Payload too large', 'The object exceeded the maximum allowed size');
const noRoom = () => new Refusal(429, 'too_busy', 'Too many large requests at once');

/** Reads on after a refusal without keeping anything, so that the sender gets to see the answer. */
export async function readBody(
  incoming: IncomingMessage,
  limit: number,
  share?: BodyShare,
): Promise<Buffer<ArrayBuffer>> {
  const announced = Number(incoming.headers['content-length'] ?? 0);
  let pieces: Buffer[] | undefined = announced > limit ? undefined : [];
  let size = 0;
  try {
    for await (const piece of incoming as AsyncIterable<Buffer>) {
      size += piece.length;
      if (pieces && (size > limit || share?.growTo(size) === false)) {
        pieces = undefined;
        share?.release();
      }
      pieces?.push(piece);
    }
  } catch {
    throw new Refusal(400, 'invalid_request', 'The request broke off');
  }
  if (!pieces) throw size > limit ? tooLarge() : noRoom();
  return Buffer.concat(pieces);
}
