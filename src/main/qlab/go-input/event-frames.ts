import { MAX_SSE_FRAME_BYTES } from "./bridge-protocol";

const FRAME_END = "\n\n";

export class FrameTooLongError extends Error {
  override readonly name = "FrameTooLongError";
}

/** Splits the bridge's stream into frames, however the network has divided it. */
export class EventFrames {
  #unfinished = "";

  /** Returns the frames that are complete now. Throws `FrameTooLongError`. */
  *read(text: string): Generator<string> {
    this.#unfinished += text;
    for (;;) {
      const end = this.#unfinished.indexOf(FRAME_END);
      // A line feed at the end may be the first half of the separator.
      const frame = end === -1 ? this.#unfinished.replace(/\n$/, "") : this.#unfinished.slice(0, end);
      if (Buffer.byteLength(frame) > MAX_SSE_FRAME_BYTES) throw new FrameTooLongError();
      if (end === -1) return;
      this.#unfinished = this.#unfinished.slice(end + FRAME_END.length);
      yield frame;
    }
  }
}

/** Returns the event of a frame, or null for a comment. Throws when the data isn't a record. */
export function readEventFrame(frame: string): Readonly<Record<string, unknown>> | null {
  const mark = "data: ";
  const data = frame.split("\n").find((line) => line.startsWith(mark));
  if (data === undefined) return null;
  const event: unknown = JSON.parse(data.slice(mark.length));
  if (typeof event !== "object" || event === null) throw new TypeError("The event is no record.");
  return event as Readonly<Record<string, unknown>>;
}
