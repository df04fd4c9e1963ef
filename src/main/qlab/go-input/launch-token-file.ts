import { createHash } from "node:crypto";
import { tmpdir } from "node:os";
import path from "node:path";
import { type FileIdentity, readPrivateFile } from "../private-file";
import { QlabBridgeError } from "./bridge-error";
import { isHexOf32Bytes } from "./bridge-protocol";

const TOKEN_FILE_PREFIX = "lanternquill-qlab-bridge-";
const MAX_TOKEN_BYTES = 128;

export interface TokenFolder {
  /** Where the files lie; the user's temporary folder unless given. */
  readonly tokenDir?: string | undefined;
}

export function qlabBridgeLaunchTokenFilePath({ tokenDir }: TokenFolder = {}): string {
  return path.join(tokenDir ?? (process.env.TMPDIR || tmpdir()), launchTokenFileName());
}

/** One for each user of the computer. */
export function launchTokenFileName(): string {
  return `${TOKEN_FILE_PREFIX}${numericUserId()}.token`;
}

export function numericUserId(): number {
  const userId = process.getuid?.();
  if (userId !== undefined) return userId;
  throw new QlabBridgeError("BRIDGE_UNSUPPORTED", "The local QLab bridge requires a numeric local user ID.");
}

/** Where a Script cue in QLab finds what lets it post to the bridge. */
export type TokenFile = {
  readonly token: string;
  readonly identity: FileIdentity;
  readonly writtenAtMs: number;
};

export function readTokenFile(tokenFilePath: string): TokenFile {
  try {
    const { content, ...file } = readPrivateFile(tokenFilePath, MAX_TOKEN_BYTES);
    const token = content.trim();
    if (isHexOf32Bytes(token)) return { token, ...file };
  } catch {
    // It is as good as missing.
  }
  throw new QlabBridgeError("BRIDGE_UNAUTHORIZED", "The QLab bridge launch token is missing or unsafe.");
}

export function hashOfToken(token: string): string {
  return createHash("sha256").update(token).digest("hex");
}
