/*
 * Turns an operator's input into a complete, uniform command: the scope is checked first, then an
 * id and a time are added and omitted fields get explicit defaults. Nothing is sent or applied
 * here. Callers can pass their own clock and id source. Without an id source, ids come from the
 * platform's `crypto` or, failing that, from a counter shared by the whole module.
 */
import { firstBlankShowId, isProjectionOutputId, type ProjectionScope } from "./scope";

export const PROJECTION_COMMAND_TYPES = [
  "show_live",
  "move_to_sequence",
  "blackout",
  "standby",
  "test_card",
  "preset_update",
  "language_update",
  "hide_character_names",
  "show_previous_line",
] as const;

export type ProjectionCommandType = (typeof PROJECTION_COMMAND_TYPES)[number];

/** An operator command for the projection window and the cloud. */
export type ProjectionCommand = {
  readonly id: string;
  readonly type: ProjectionCommandType;
  /**
   * UTC time in ISO 8601 form with milliseconds, such as 2025-01-31T19:30:00.000Z.
   */
  readonly issuedAt: string;
  readonly source: "doz";
  readonly scope: ProjectionScope;
  /** Cue index for a move. Null for other commands. */
  readonly sequence: number | null;
  readonly lineId: string | null;
  readonly payload: Readonly<Record<string, unknown>>;
};

export type ProjectionCommandInput = {
  readonly type: ProjectionCommandType;
  readonly scope: ProjectionScope;
  readonly sequence?: number | null | undefined;
  readonly lineId?: string | null | undefined;
  readonly payload?: Readonly<Record<string, unknown>> | null | undefined;
};

export type ProjectionCommandOptions = {
  /** ms since 1970. */
  readonly now?: (() => number) | undefined;
  readonly createId?: (() => string) | undefined;
};

export function createProjectionCommand(
  input: ProjectionCommandInput,
  { now = Date.now, createId = () => createCommandId(now) }: ProjectionCommandOptions = {},
): ProjectionCommand {
  // Must run before `createId`, so that a refused input doesn't advance the id counter. An id made
  // only of spaces counts as blank.
  const blankField = firstBlankShowId(input.scope);
  if (blankField) throw new Error(`Projection command requires ${blankField}.`);
  // The type already limits the output, but a cast or parsed JSON can still bring in another
  // string at run time.
  if (!isProjectionOutputId(input.scope.outputId)) {
    throw new Error('Projection V1 only supports outputId "main", "screen-b", or "screen-c".');
  }
  return {
    id: createId(),
    type: input.type,
    issuedAt: new Date(now()).toISOString(),
    source: "doz",
    scope: input.scope,
    sequence: input.sequence ?? null,
    lineId: input.lineId ?? null,
    payload: input.payload ?? {},
  };
}

export function commandAffectsCuePosition(command: ProjectionCommand): boolean {
  // The type check lets cue 0 count as a move, while a move with a null sequence doesn't.
  return command.type === "move_to_sequence" && typeof command.sequence === "number";
}

/**
 * Starts again at 0 whenever the module is loaded anew, so the time in the id has to separate ids
 * of different sessions.
 */
let fallbackIdCount = 0;

// `randomUUID` is missing in pages without a secure context. The counter distinguishes ids of the same millisecond.
function createCommandId(now: () => number): string {
  const uuid = globalThis.crypto?.randomUUID?.();
  if (uuid) return uuid;
  fallbackIdCount += 1;
  return `projection-command-${now()}-${fallbackIdCount}`;
}
