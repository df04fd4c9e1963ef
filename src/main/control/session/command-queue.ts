import type { ControlCommandInput, ControlCommandType } from "../../show/services/control-session";

export interface QueuedCommand {
  readonly type: ControlCommandType;
  readonly input: ControlCommandInput;
}

/**
 * Changes that the phones have not been told yet: the newest of each kind, in the order in which they were made.
 * However fast the operator steps, no more than one move waits.
 */
export class CommandQueue {
  readonly #waiting = new Map<ControlCommandType, ControlCommandInput>();

  get isEmpty(): boolean {
    return this.#waiting.size === 0;
  }

  /** The cue that the phones are about to show. */
  get moveIndex(): number | null {
    return this.#waiting.get("move_to_sequence")?.index ?? null;
  }

  add({ type, input }: QueuedCommand): void {
    // A move that waits before the end of a blackout keeps its place, or the phones would light up at the old cue.
    const endsBlackout = this.#waiting.get("viewer_blackout")?.payload?.active === false;
    if (type !== "move_to_sequence" || !endsBlackout) this.#waiting.delete(type);
    this.#waiting.set(type, input);
  }

  takeOldest(): QueuedCommand | null {
    const [oldest] = this.#waiting;
    if (!oldest) return null;
    const [type, input] = oldest;
    this.#waiting.delete(type);
    return { type, input };
  }

  /** The command was not accepted. It goes first again, unless a newer one of its type waits. */
  putBack({ type, input }: QueuedCommand): void {
    if (this.#waiting.has(type)) return;
    const later = [...this.#waiting];
    this.#waiting.clear();
    for (const [nextType, nextInput] of [[type, input] as const, ...later]) {
      this.#waiting.set(nextType, nextInput);
    }
  }

  /** The operator has changed it again since. */
  drop(type: ControlCommandType): void {
    this.#waiting.delete(type);
  }

  clear(): void {
    this.#waiting.clear();
  }
}

/** Hides the captions on the phones. It may always be sent, whatever they show. */
export function isSafetyStop({ type, input: { payload } }: QueuedCommand): boolean {
  return (
    (type === "viewer_blackout" && payload?.active === true) ||
    (type === "show_live" && payload?.active === false)
  );
}
