import type { ControlCommandInput, ControlCommandType } from "../../show/services/control-session";

export interface QueuedCommand {
  readonly type: ControlCommandType;
  readonly input: ControlCommandInput;
}

/**
 * Commands that wait to be sent: the newest of each type, in the order in which they were made. So a single move waits,
 * however fast the operator steps.
 */
export class CommandQueue {
  readonly #waiting = new Map<ControlCommandType, ControlCommandInput>();

  get isEmpty(): boolean {
    return this.#waiting.size === 0;
  }

  /** Cue of the queued move. */
  get moveIndex(): number | null {
    return this.#waiting.get("move_to_sequence")?.index ?? null;
  }

  add({ type, input }: QueuedCommand): void {
    this.#waiting.delete(type);
    this.#waiting.set(type, input);
  }

  /** Returns the oldest command. A move comes before the end of a blackout, so that no phone lights up at the old cue. */
  takeNext(): QueuedCommand | null {
    const commands = [...this.#waiting].map(([type, input]) => ({ type, input }));
    const [oldest = null] = commands;
    const endsBlackout = oldest?.type === "viewer_blackout" && !isSafetyStop(oldest);
    const move = commands.find(({ type }) => type === "move_to_sequence");
    const next = endsBlackout && move ? move : oldest;
    if (next) this.#waiting.delete(next.type);
    return next;
  }

  /** Queues a command again that was not accepted. It becomes the first, unless a newer one of its type is queued. */
  putBack({ type, input }: QueuedCommand): void {
    if (this.#waiting.has(type)) return;
    const later = [...this.#waiting];
    this.#waiting.clear();
    for (const [nextType, nextInput] of [[type, input] as const, ...later]) {
      this.#waiting.set(nextType, nextInput);
    }
  }

  /** Removes the queued command of this type, if there is one. */
  drop(type: ControlCommandType): void {
    this.#waiting.delete(type);
  }

  clear(): void {
    this.#waiting.clear();
  }
}

/** Whether the command hides the captions. Such a command may be sent whatever the phones show. */
export function isSafetyStop({ type, input: { payload } }: QueuedCommand): boolean {
  return (
    (type === "viewer_blackout" && payload?.active === true) ||
    (type === "show_live" && payload?.active === false)
  );
}
