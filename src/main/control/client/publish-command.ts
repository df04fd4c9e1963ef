/*
 * Posts one operator command under the lease credential and resolves only if the reply
 * acknowledges it. A refusal goes through explainConflict, which recognises a 409 about this
 * command alone, so that the caller can tell it from the loss of the lease. A reply that parses
 * but names another command counts as a transient failure.
 */
import { positiveCounter } from "@lanternquill/runtime-client/control/operator-lease";
import * as z from "zod";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ControlCommand } from "../protocol/control-command";
import {
  type ControlConnection,
  parseReply,
  postJson,
  type RefusalExplainer,
} from "../protocol/control-request";
import { PublishAcknowledgementSchema } from "../protocol/lease-records";

/** Reasons for refusing a single command. The lease is still valid. */
const COMMAND_CONFLICT_CODES = [
  "content_revision_conflict",
  "operator_command_pending",
  "operator_command_superseded",
  "live_update_requires_end",
  "show_not_live",
  "operator_state_changed",
] as const;

/**
 * The revision is left unknown here, so that a malformed one does not hide a valid conflict code.
 */
const ConflictSchema = z.object({
  code: z.enum(COMMAND_CONFLICT_CODES),
  contentRevision: z.unknown().optional(),
});

const stage = "publish";

interface CommandToSend {
  readonly credential: string;
  readonly command: ControlCommand;
  readonly signal?: AbortSignal | undefined;
}

/** Sends a command and checks that the reply acknowledges this very one. */
export async function publishCommand(
  connection: ControlConnection,
  url: URL,
  { credential, command, signal }: CommandToSend,
): Promise<void> {
  const { body } = await postJson(connection, url, {
    stage,
    headers: { "X-Control-Channel-Operator-Lease": credential },
    body: command,
    signal,
    explainRefusal: explainConflict,
  });
  const { acknowledged } = parseReply(PublishAcknowledgementSchema, body, stage);
  // Both must match: the same id with sequence 8 instead of 9 is no acknowledgement.
  const isThisCommand =
    acknowledged.commandId === command.commandId && acknowledged.publishSequence === command.publishSequence;
  if (!isThisCommand) throw new ConnectedControlClientError("transient", { stage });
}

const explainConflict: RefusalExplainer = (status, body) => {
  const { data } = ConflictSchema.safeParse(body);
  if (status !== 409 || !data) return null;
  const { code: commandCode, contentRevision } = data;
  // A revision that is no positive counter becomes null, and the conflict is still reported.
  const currentContentRevision = positiveCounter(contentRevision) ? contentRevision : null;
  return { kind: "command_conflict", commandCode, currentContentRevision };
};
