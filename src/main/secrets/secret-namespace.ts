import * as z from "zod";

// A value sealed by one build channel never opens in another, although the system's key may be the same.

const EnvelopeSchema = z.object({
  schemaVersion: z.literal(1),
  namespace: z.string(),
  plaintext: z.string(),
});

export function wrapChannelSecret(namespace: string, plaintext: string): string {
  return JSON.stringify({ schemaVersion: 1, namespace, plaintext } satisfies z.infer<typeof EnvelopeSchema>);
}

/** A piece of text as it stands in the envelope, for what is sealed again and again. */
export class PreparedText {
  constructor(readonly bytes: Uint8Array) {}
}

export type TextPiece = string | PreparedText;

export function prepareText(text: string): Buffer {
  return Buffer.from(JSON.stringify(text).slice(1, -1));
}

/** The same envelope in pieces, for a text in pieces. */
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
