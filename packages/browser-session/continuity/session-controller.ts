/*
 * Turns one operator action into a new state and descriptions of what the host should do: a
 * message for the projection, plus either a cloud publish or an entry in the offline ledger. The
 * scope is checked first, then readiness; only after that is the action applied to the state and
 * wrapped in a command. Both receivers get the same command object, so its id ties them together.
 * Apart from clocks, ids and the message counter, the result depends only on the input.
 */
import {
  createProjectionCommand,
  type ProjectionCommand,
} from "@lanternquill/projection-core/session/command";
import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import type { ProjectionScope } from "@lanternquill/projection-core/session/scope";
import {
  applyProjectionV1Command,
  type ProjectionCloudStatus,
  type ProjectionV1Command,
  type ProjectionV1State,
} from "@lanternquill/projection-core/session/state";
import { isFilledText } from "@lanternquill/projection-core/validation/json-values";
import { LOCAL_PROJECTION_CHANNEL_VERSION, type LocalProjectionTransportMessage } from "./transport";

/**
 * Each name is also the end of a reducer command type, such as "operator/blackout", so a name
 * added here needs a matching command in the state module.
 */
type SwitchType =
  "show_live" | "blackout" | "standby" | "test_card" | "hide_character_names" | "show_previous_line";

export type ProjectionOperatorAction =
  | { readonly type: SwitchType; readonly active: boolean }
  | {
      readonly type: "move_to_sequence";
      readonly sequence: number;
      /**
       * Travels in the command only; the local change of state uses just the sequence.
       */
      readonly lineId?: string | undefined;
    }
  | { readonly type: "language_update"; readonly language: string }
  | { readonly type: "preset_update"; readonly presetId: string };

export type ProjectionSessionControllerInput = {
  readonly state: ProjectionV1State;
  readonly scope: ProjectionScope;
  readonly action: ProjectionOperatorAction;
  /** Whether the caller has checked that the projection is ready to show cues. */
  readonly readinessReady: boolean;
  /**
   * Takes precedence over the cloud status stored in the state, which is overwritten with it.
   */
  readonly cloudStatus: ProjectionCloudStatus;
};

export type ProjectionSessionControllerOptions = {
  /** ms since 1970 */
  readonly now?: (() => number) | undefined;
  readonly createCommandId?: (() => string) | undefined;
  readonly createMessageId?: (() => string) | undefined;
};

export type ProjectionCloudPublishIntent = {
  readonly kind: "cloud/publish_projection_command";
  readonly command: ProjectionCommand;
};

/**
 * Holds what is known when the command is issued. The event's own id and the time of local
 * application are added by whoever appends it.
 */
export type ProjectionOfflineLedgerIntent = {
  readonly kind: "offline-ledger/append_intent";
  readonly scope: ProjectionScope;
  readonly commandId: string;
} & Pick<
  LocalProjectionOfflineEvent,
  "commandType" | "sequence" | "lineId" | "issuedAt" | "cloudPublishStatus"
>;

/** Result of an operator action. The host has to send the messages and store the events. */
export type ProjectionSessionControllerResult = {
  /**
   * Can differ from the input even when there is no command, so it has to be kept in every case.
   */
  readonly nextState: ProjectionV1State;
  readonly projectionCommand: ProjectionCommand | null;
  readonly transportMessage: LocalProjectionTransportMessage | null;
  readonly cloudPublishIntent: ProjectionCloudPublishIntent | null;
  readonly offlineLedgerEventIntent: ProjectionOfflineLedgerIntent | null;
  readonly warnings: readonly string[];
  readonly errors: readonly string[];
};

/**
 * Used only if the state doesn't already give a more specific reason.
 */
const NOT_READY = "Projection readiness has not passed.";

export function applyProjectionOperatorAction(
  input: ProjectionSessionControllerInput,
  {
    now = Date.now,
    createCommandId,
    createMessageId = nextMessageId,
  }: ProjectionSessionControllerOptions = {},
): ProjectionSessionControllerResult {
  const { scope, action, readinessReady, cloudStatus } = input;
  const scopeErrors = errorsOfScope(scope);
  // Returns the input state itself, before readiness or cloud status are merged into it.
  if (scopeErrors.length > 0) return withoutCommand(input.state, { errors: scopeErrors });

  const state = preparedState(input);
  // Has to come before the action is applied, or the operator's position would move on although
  // the projection can't follow.
  if (!readinessReady && action.type === "move_to_sequence") {
    return withoutCommand(state, {
      errors: ["Projection readiness has not passed; move_to_sequence is blocked."],
    });
  }
  const { change, payload } = translateAction(action);
  const nextState = applyProjectionV1Command(state, change);
  // Other actions do change the state before the projection is ready, but no command is sent and
  // nothing reaches the cloud or the ledger. A blackout switched on early is therefore visible in
  // the state alone.
  if (!readinessReady) {
    return withoutCommand(nextState, {
      warnings: ["Projection readiness has not passed; no local projection command emitted."],
    });
  }

  const { tenantId, showId, jobId, broadcastId, outputId } = scope;
  // Copies just the five scope fields, so extra properties on the caller's object don't travel
  // with the command or the message.
  const ownScope: ProjectionScope = { tenantId, showId, jobId, broadcastId, outputId };
  const isMove = action.type === "move_to_sequence";
  // Only a move carries a sequence. Other commands get null, so their later failures have to be
  // traced by command id.
  const command = createProjectionCommand(
    {
      type: action.type,
      scope: ownScope,
      sequence: isMove ? action.sequence : null,
      lineId: isMove ? action.lineId : null,
      payload,
    },
    { now, createId: createCommandId },
  );
  // Only "connected" counts. While "recovering", a command goes to the ledger as "not_attempted";
  // while "offline", as "failed".
  const isPublished = cloudStatus === "connected";
  // The transport message is built whatever the cloud status is, which keeps the projection
  // running through an outage.
  return {
    nextState,
    projectionCommand: command,
    transportMessage: {
      type: "doz/command",
      messageId: createMessageId(),
      sentAt: new Date(now()).toISOString(),
      channelVersion: LOCAL_PROJECTION_CHANNEL_VERSION,
      scope: ownScope,
      command,
    },
    cloudPublishIntent: isPublished ? { kind: "cloud/publish_projection_command", command } : null,
    offlineLedgerEventIntent: isPublished
      ? null
      : {
          kind: "offline-ledger/append_intent",
          scope,
          commandId: command.id,
          commandType: command.type,
          sequence: command.sequence,
          lineId: command.lineId,
          issuedAt: command.issuedAt,
          cloudPublishStatus: cloudStatus === "offline" ? "failed" : "not_attempted",
        },
    warnings: isPublished
      ? []
      : ["Cloud transport is not connected; recording local projection offline ledger intent."],
    errors: [],
  };
}

/**
 * Collects all faults instead of stopping at the first: a blank showId together with output
 * "screen-b" gives two errors.
 */
function errorsOfScope(scope: ProjectionScope): readonly string[] {
  const errors = (["tenantId", "showId", "jobId"] as const)
    .filter((field) => !isFilledText(scope[field]))
    .map((field) => `Projection session controller requires ${field}.`);
  return scope.outputId === "main" ? errors : [...errors, 'Projection V1 only supports outputId "main".'];
}

function withoutCommand(
  nextState: ProjectionV1State,
  messages: Partial<Pick<ProjectionSessionControllerResult, "warnings" | "errors">>,
): ProjectionSessionControllerResult {
  // The messages are spread last so that they replace the empty lists; whichever kind is left out
  // stays empty.
  return {
    nextState,
    projectionCommand: null,
    transportMessage: null,
    cloudPublishIntent: null,
    offlineLedgerEventIntent: null,
    warnings: [],
    errors: [],
    ...messages,
  };
}

/** Returns the state updated with the caller's readiness and cloud status. */
function preparedState({
  state,
  readinessReady,
  cloudStatus,
}: ProjectionSessionControllerInput): ProjectionV1State {
  // The window status is left alone here, so a closed window isn't reported as anything else.
  if (!readinessReady) {
    return {
      ...state,
      cloudStatus,
      readiness: { ready: false, reason: state.readiness.reason ?? NOT_READY },
    };
  }
  // Sets the window status to "ready" whatever it was, so a caller must pass readinessReady only
  // after checking the window too.
  return {
    ...state,
    cloudStatus,
    readiness: { ready: true, reason: null },
    localProjectionStatus: "ready",
  };
}

/** Translates an action into the local change of state and the payload of its command. */
function translateAction(action: ProjectionOperatorAction): {
  readonly change: ProjectionV1Command;
  readonly payload: ProjectionCommand["payload"];
} {
  // Change and payload carry the same value, which keeps the operator's state and the projection
  // in step. A move has an empty payload because its target goes into the command's sequence.
  switch (action.type) {
    case "move_to_sequence":
      return {
        change: { type: "operator/move_to_sequence", sequence: action.sequence },
        payload: {},
      };
    case "language_update": {
      const { language } = action;
      return { change: { type: "operator/language_update", language }, payload: { language } };
    }
    case "preset_update": {
      const { presetId } = action;
      return { change: { type: "operator/preset_update", presetId }, payload: { presetId } };
    }
    // Relies on narrowing: only actions with an active flag are left. A new action without one
    // needs its own case, or this won't compile.
    default: {
      const { active } = action;
      return { change: { type: `operator/${action.type}`, active }, payload: { active } };
    }
  }
}

/**
 * Shared by all sessions that use this module instance, and starts again when the module is loaded
 * anew. Pass createMessageId if ids must differ beyond that.
 */
let messageCount = 0;

function nextMessageId(): string {
  messageCount += 1;
  return `projection-transport-message-${messageCount}`;
}
