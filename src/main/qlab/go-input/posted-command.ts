import { randomUUID } from "node:crypto";
import {
  buildQlabDozLocalBridgeEvent,
  parseQlabDozLocalBridgeMessage,
  type QlabDozLocalBridgeEvent,
  type QlabDozLocalBridgeEventV1,
} from "@lanternquill/runtime-client/qlab/bridge-event";

/** An event that the bridge forwards to its subscriber. */
export type BridgeEvent =
  | QlabDozLocalBridgeEvent
  | (QlabDozLocalBridgeEventV1 & { readonly eventId: string; readonly bridgeReceivedAt?: string });

/** Parses the body that a Script cue has posted. Returns null when it doesn't identify a cue. */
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
    // Other versions of the program may use other actions. All of them mean a caption.
    action: isText(posted.action, "toggle_blackout") ? "toggle_blackout" : "sync_cue",
    targetIndex: readTargetIndex(posted.targetIndex),
    bridgeReceivedAt: null,
  });
  return event.eventId === null ? { ...event, eventId: randomUUID() } : event;
}

function isText(value: unknown, text: string): boolean {
  return typeof value === "string" && value.trim() === text;
}

/** Reads the index of a cue. Only the subscriber knows how many cues the show has, so there is no upper limit here. */
function readTargetIndex(value: unknown): number | null {
  const index = typeof value === "string" && value.trim() !== "" ? Number(value) : value;
  return typeof index === "number" && Number.isInteger(index) && index >= 0 ? index : null;
}
