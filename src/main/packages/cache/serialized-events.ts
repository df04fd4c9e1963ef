import { PreparedText, prepareText, type TextPiece } from "../../secrets/secret-namespace";
import type { ActivePackageMetadata } from "./cached-package-record";

type Events = ActivePackageMetadata["offlineLedgerEvents"];

/** Events as JSON text, separated by commas. */
interface SerializedEvents {
  readonly events: Events;
  readonly bytes: Buffer;
  /** End offset of each event in `bytes`. */
  readonly ends: readonly number[];
}

/** Encryption is fastest with this size. */
const STEP_BYTES = 256 * 1024;

/** About 50 KB. Larger pieces would delay the operator's next cue. */
const EVENTS_IN_A_PIECE = 100;

/**
 * Cached JSON of the last written lists, by their last event. The library is written many times during a show and may
 * contain tens of thousands of events, of which only the latest are new.
 */
const written = new WeakMap<Events[number], SerializedEvents>();

const NOTHING: SerializedEvents = { events: [], bytes: Buffer.alloc(0), ends: [] };

/** JSON of the packed events, by their entry. */
const packed = new WeakMap<ActivePackageMetadata, Buffer>();

/**
 * Returns the entry with its events stored as text, which is only parsed when needed. As objects, the events of many
 * shows would make the garbage collector slower than the write itself.
 */
export function withPackedEvents(entry: ActivePackageMetadata): ActivePackageMetadata {
  if (entry.offlineLedgerEvents.length === 0) return entry;
  const text = prepareText(JSON.stringify(entry.offlineLedgerEvents).slice(1, -1));
  const packedEntry = Object.defineProperty({ ...entry }, "offlineLedgerEvents", {
    enumerable: true,
    get: (): Events => JSON.parse(JSON.parse(`"[${text}]"`)),
  });
  packed.set(packedEntry, text);
  return packedEntry;
}

/** The JSON of an entry's events, without the brackets of the list. */
export function* serializeEvents(entry: ActivePackageMetadata): Generator<TextPiece> {
  const text = packed.get(entry);
  if (text) yield* inSteps(text);
  else yield* serializeNewEvents(entry.offlineLedgerEvents);
}

function* inSteps(text: Buffer): Generator<TextPiece> {
  for (let start = 0; start < text.length; start += STEP_BYTES) {
    yield new PreparedText(text.subarray(start, start + STEP_BYTES));
  }
}

function* serializeNewEvents(events: Events): Generator<TextPiece> {
  const earlier = findWritten(events) ?? NOTHING;
  yield* inSteps(earlier.bytes);
  if (earlier.events.length === events.length) return;

  const pieces = [earlier.bytes];
  const ends = [...earlier.ends];
  let length = earlier.bytes.length;
  for (let start = earlier.events.length; start < events.length; start += EVENTS_IN_A_PIECE) {
    const texts: Buffer[] = [];
    for (const event of events.slice(start, start + EVENTS_IN_A_PIECE)) {
      const text = prepareText(`${length > 0 ? "," : ""}${JSON.stringify(event)}`);
      length += text.length;
      ends.push(length);
      texts.push(text);
    }
    const piece = Buffer.concat(texts);
    pieces.push(piece);
    yield new PreparedText(piece);
  }
  const replaced = earlier.events.at(-1);
  if (replaced) written.delete(replaced);
  const last = events.at(-1);
  if (last) written.set(last, { events, bytes: Buffer.concat(pieces), ends });
}

/**
 * Finds cached JSON for the beginning of this list. The oldest events may have been deleted since, and new ones
 * added.
 */
function findWritten(events: Events): SerializedEvents | null {
  for (let count = events.length; count > 0; count -= 1) {
    const last = events[count - 1];
    const found = last && written.get(last);
    if (!found) continue;
    const dropped = found.events.length - count;
    if (dropped < 0 || found.events[dropped] !== events[0]) return null;
    if (dropped === 0) return found;
    // Skips the comma.
    const start = (found.ends[dropped - 1] ?? 0) + 1;
    return {
      events: found.events.slice(dropped),
      bytes: found.bytes.subarray(start),
      ends: found.ends.slice(dropped).map((end) => end - start),
    };
  }
  return null;
}
