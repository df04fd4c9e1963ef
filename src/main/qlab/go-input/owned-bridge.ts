/*
 * Runs a bridge server together with the token and receipt files by which others find it. Starting
 * probes the port, listens, removes the files of an ended bridge and then writes its own;
 * listening must come first, because holding the port is what permits touching the files. The
 * timer and the returned methods share the same file identities. Stopping deletes the files before
 * it closes the server, so a refused deletion leaves a working bridge.
 */
import { randomUUID } from "node:crypto";
import { QlabBridgeError } from "./bridge-error";
import { probeQlabLocalBridge } from "./bridge-probe";
import { type BridgeAddress, QLAB_LOCAL_BRIDGE_HOST, QLAB_LOCAL_BRIDGE_PORT } from "./bridge-protocol";
import { createQlabLocalBridgeServer, type QlabLocalBridgeServerOptions } from "./bridge-server";
import { qlabBridgeLaunchTokenFilePath, type TokenFolder } from "./launch-token-file";
import {
  createOwnedBridgeFiles,
  type OwnedBridgeFiles,
  RENEWAL_INTERVAL_MS,
  removeStaleFiles,
  renewOwnedBridgeFiles,
  retireOwnedBridgeFiles,
} from "./owned-bridge-files";

/** A bridge that this process runs while it follows QLab. */
export interface OwnedQlabBridge {
  readonly address: BridgeAddress;
  readonly token: string;
  /** Prevents macOS from deleting the files by which Script cues find the bridge. Returns false when one is gone. */
  renewFiles(): boolean;
  /** Rejects and keeps the bridge running when its files can't be deleted safely. */
  stop(): Promise<void>;
}

export async function startEphemeralQlabLocalBridge({
  tokenDir,
  ...options
}: TokenFolder & Omit<QlabLocalBridgeServerOptions, "launchToken"> = {}): Promise<OwnedQlabBridge> {
  const { host = QLAB_LOCAL_BRIDGE_HOST, port = QLAB_LOCAL_BRIDGE_PORT } = options;
  const tokenFilePath = qlabBridgeLaunchTokenFilePath({ tokenDir });
  const token = makeLaunchToken();
  // Port 0 names no existing receiver, so there is nothing to probe.
  if (port !== 0 && (await probeQlabLocalBridge({ host, port }))) {
    throw new QlabBridgeError(
      "BRIDGE_BUSY",
      "A QLab bridge already owns this receiver; connect to it instead of starting another.",
    );
  }

  const server = createQlabLocalBridgeServer({ ...options, launchToken: token });
  // The port can be taken even if the probe found no bridge, for example by another app.
  const address = await server.start().catch((error: NodeJS.ErrnoException) => {
    if (error.code !== "EADDRINUSE") throw error;
    throw new QlabBridgeError("BRIDGE_BUSY", formatQlabBridgePortInUseMessage({ host, port }), {
      cause: error,
    });
  });
  let files: OwnedBridgeFiles;
  try {
    // We own the port, so no other bridge can still be using these files.
    removeStaleFiles(tokenFilePath);
    files = createOwnedBridgeFiles(tokenFilePath, token, address);
  } catch (error) {
    // Frees the port before the error is passed on, so that a later start can use it.
    await server.stop();
    throw error;
  }

  // `unref` lets the process exit while the timer is pending. The timer ignores a missing file;
  // callers learn of it from `renewFiles`.
  const renewal = setInterval(() => renewOwnedBridgeFiles(files), RENEWAL_INTERVAL_MS).unref();
  let stopped: Promise<void> | null = null;
  return {
    address,
    token,
    renewFiles: () => renewOwnedBridgeFiles(files),
    stop: async () => {
      if (!stopped) {
        // If this throws, `stopped` stays null and the timer keeps running, so the next call tries
        // again. After a success, further calls wait for the same promise.
        retireOwnedBridgeFiles(files);
        clearInterval(renewal);
        stopped = server.stop();
      }
      await stopped;
    },
  };
}

function makeLaunchToken(): string {
  // Two UUIDs without hyphens give 2 × 32 = 64 hex digits.
  return `${randomUUID()}${randomUUID()}`.replaceAll("-", "");
}

export function formatQlabBridgePortInUseMessage({
  host = QLAB_LOCAL_BRIDGE_HOST,
  port = QLAB_LOCAL_BRIDGE_PORT,
}: Partial<BridgeAddress> = {}): string {
  return [
    `Port ${port} is already in use on ${host}.`,
    `QLab Projection Pack cues use http://${host}:${port}/commands, so the bridge must listen on this exact port.`,
    "If another Lanternquill bridge is already running, keep it open and connect DOZ to it.",
    `If another app owns the port, close that app or inspect it with: lsof -nP -iTCP:${port} -sTCP:LISTEN`,
  ].join("\n");
}
