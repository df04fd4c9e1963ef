import { randomUUID } from "node:crypto";
import {
  buildQlabDozLocalBridgeEvent,
  parseQlabDozLocalBridgeMessage,
  type QlabDozLocalBridgeEvent,
  type QlabDozLocalBridgeEventV1,
} from "@lanternquill/runtime-client/qlab/bridge-event";

/** What the bridge passes on. */
export type BridgeEvent =
  | QlabDozLocalBridgeEvent
  | (QlabDozLocalBridgeEventV1 & { readonly eventId: string; readonly bridgeReceivedAt?: string });

/** Reads what a Script cue has posted; null when it names no cue of any show. */
export function readPostedCommand(body: string): BridgeEvent | null {
  const text = body.trim();
  const event = text.startsWith("{") ? readJsonCommand(text) : readCommandLine(text);
  const isComplete = event && event.sourceIdentityKey !== null && event.targetIndex !== null;
  return isComplete ? event : null;
}

function readCommandLine(text: string): BridgeEvent | null {
  const event = parseQlabDozLocalBridgeMessage(text);
  return event && { ...event, eventId: randomUUID() };
}

function readJsonCommand(text: string): BridgeEvent | null {
  let posted: Readonly<Record<string, unknown>>;
  try {
    posted = JSON.parse(text);
  } catch {
    return null;
  }
  const event = buildQlabDozLocalBridgeEvent({
    ...posted,
    // Whatever else a cue of another program version may ask for, it stands for a caption.
    action: isText(posted.action, "toggle_blackout") ? "toggle_blackout" : "sync_cue",
    targetIndex: readTargetIndex(posted.targetIndex),
    bridgeReceivedAt: null,
  });
  return event.eventId === null ? { ...event, eventId: randomUUID() } : event;
}

function isText(value: unknown, text: string): boolean {
  return typeof value === "string" && value.trim() === text;
}

/** Has no upper bound: whoever receives the event knows the length of the show. */
function readTargetIndex(value: unknown): number | null {
  const index = typeof value === "string" && value.trim() !== "" ? Number(value) : value;
  return typeof index === "number" && Number.isInteger(index) && index >= 0 ? index : null;
}
