/*
 * Asks a local bridge for its status and judges whether this program can work with it. The probe
 * treats every failure as no bridge, and the compatibility check accepts any value, so a probe's
 * null can be passed straight on.
 */
import type { IncomingMessage } from "node:http";
import { QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION } from "@lanternquill/runtime-client/qlab/bridge-event";
import { get } from "../../program/http";
import {
  type BridgeAddress,
  QLAB_LOCAL_BRIDGE_CAPABILITIES,
  QLAB_LOCAL_BRIDGE_HOST,
  QLAB_LOCAL_BRIDGE_PORT,
  QLAB_LOCAL_BRIDGE_VERSION,
} from "./bridge-protocol";

/** Status of a bridge, which may belong to another version of this program. */
export type QlabBridgeStatus = { readonly ok: true; readonly [member: string]: unknown };

const MAX_STATUS_BYTES = 4096;

/** Resolves to null when no bridge answers in time. */
export async function probeQlabLocalBridge({
  host = QLAB_LOCAL_BRIDGE_HOST,
  port = QLAB_LOCAL_BRIDGE_PORT,
  timeoutMs = 500,
}: Partial<BridgeAddress> & { readonly timeoutMs?: number } = {}): Promise<QlabBridgeStatus | null> {
  try {
    const answer = await new Promise<IncomingMessage>((resolve, reject) => {
      const request = get({ host, port, path: "/status", timeout: timeoutMs, agent: false }, resolve);
      // A timeout only raises an event. Destroying the request causes the error that rejects the
      // promise.
      request.on("timeout", () => request.destroy());
      request.on("error", reject);
    });
    let text = "";
    for await (const chunk of answer.setEncoding("utf8")) {
      text += chunk;
      // Measured in bytes after each chunk, so an endless answer can't fill the memory. Leaving
      // the loop also closes the stream.
      if (Buffer.byteLength(text) > MAX_STATUS_BYTES) return null;
    }
    const status: unknown = JSON.parse(text);
    return answer.statusCode === 200 && isStatus(status) ? status : null;
  } catch {
    // A refused connection, a timeout and broken JSON all end here.
    return null;
  }
}

/** Whether this program can receive GOs from the bridge. That requires a launch token. */
export function isCompatibleQlabLocalBridge(status: unknown): boolean {
  // Newer bridge versions are accepted if they still know this event schema and have all the
  // capabilities.
  if (!isStatus(status)) return false;
  const { bridgeVersion, schemaVersions, capabilities } = status;
  return (
    typeof bridgeVersion === "number" &&
    bridgeVersion >= QLAB_LOCAL_BRIDGE_VERSION &&
    Array.isArray(schemaVersions) &&
    schemaVersions.includes(QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION) &&
    Array.isArray(capabilities) &&
    QLAB_LOCAL_BRIDGE_CAPABILITIES.every((capability) => capabilities.includes(capability))
  );
}

/**
 * Only `ok` is checked, so the other members stay unknown until someone tests their types.
 */
function isStatus(value: unknown): value is QlabBridgeStatus {
  return typeof value === "object" && value !== null && "ok" in value && value.ok === true;
}
