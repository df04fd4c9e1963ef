import * as z from "zod";

// Every secret contains the name of its build channel, so that no other channel accepts it. The system's encryption
// key may be the same for all.

const EnvelopeSchema = z.object({
  schemaVersion: z.literal(1),
  namespace: z.string(),
  plaintext: z.string(),
});

export function wrapChannelSecret(namespace: string, plaintext: string): string {
  return JSON.stringify({ schemaVersion: 1, namespace, plaintext } satisfies z.infer<typeof EnvelopeSchema>);
}

/** A part of the text that is already escaped for the envelope. Saves time for text that is encrypted repeatedly. */
export class PreparedText {
  constructor(readonly bytes: Uint8Array) {}
}

export type TextPiece = string | PreparedText;

export function prepareText(text: string): Buffer {
  return Buffer.from(JSON.stringify(text).slice(1, -1));
}

/** Like `wrapChannelSecret`, for a text that comes in pieces. */
export function* wrapInPieces(
  namespace: string,
  plaintext: Iterable<TextPiece>,
): Generator<string | Uint8Array> {
  const end = '"}';
  yield wrapChannelSecret(namespace, "").slice(0, -end.length);
  for (const piece of plaintext) yield piece instanceof PreparedText ? piece.bytes : prepareText(piece);
  yield end;
}

export function unwrapChannelSecret(namespace: string, envelope: string): string {
  const { success, data } = EnvelopeSchema.safeParse(parseJson(envelope));
  if (!success || data.namespace !== namespace) {
    throw new Error("Encrypted secret does not belong to this Dodazezev channel.");
  }
  return data.plaintext;
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
