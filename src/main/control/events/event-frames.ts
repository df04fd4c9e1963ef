import { ConnectedControlClientError } from "../protocol/connected-control-client-error";

/** In bytes. */
const MAX_SSE_EVENT_BYTES = 32_768;

/** Splits an event stream into frames and returns the data of each. A frame may arrive in several pieces. */
export class EventFrames {
  // This class removes the byte-order mark itself, because Node.js versions treat a second mark differently.
  readonly #decoder = new TextDecoder("utf-8", { ignoreBOM: true });
  #hasBegun = false;
  #held = "";
  #endedWithReturn = false;

  /** Throws if a frame is too long. */
  *push(bytes: Uint8Array): Generator<string> {
    const text = this.#decode(bytes);
    if (!text) return;
    // A line ends with CR, LF or both. If both, they may arrive in different pieces.
    const isSecondHalf = this.#endedWithReturn && text.startsWith("\n");
    this.#endedWithReturn = text.endsWith("\r");
    this.#held += (isSecondHalf ? text.slice(1) : text).replace(/\r\n?/g, "\n");
    assertLength(this.#held, 2 * MAX_SSE_EVENT_BYTES);
    const frames = this.#held.split("\n\n");
    this.#held = frames.pop() ?? "";
    for (const frame of frames) {
      assertLength(frame, MAX_SSE_EVENT_BYTES);
      const dataLines = frame.split("\n").filter((line) => /^data(?::|$)/.test(line));
      if (dataLines.length > 0) yield dataLines.map((line) => line.replace(/^data:? ?/, "")).join("\n");
    }
  }

  #decode(bytes: Uint8Array): string {
    const text = this.#decoder.decode(bytes, { stream: true });
    if (this.#hasBegun || !text) return text;
    this.#hasBegun = true;
    return text.replace(/^\uFEFF/, "");
  }
}

function assertLength(text: string, limit: number): void {
  if (Buffer.byteLength(text) > limit) {
    throw new ConnectedControlClientError("transient", { stage: "subscribe" });
  }
}
