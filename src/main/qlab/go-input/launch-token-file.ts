import { createHash } from "node:crypto";
import { tmpdir } from "node:os";
import path from "node:path";
import { type FileIdentity, readPrivateFile } from "../private-file";
import { QlabBridgeError } from "./bridge-error";
import { isHexOf32Bytes } from "./bridge-protocol";

const TOKEN_FILE_PREFIX = "lanternquill-qlab-bridge-";
const MAX_TOKEN_BYTES = 128;

export interface TokenFolder {
  /** Folder of the token file. The default is the user's temporary folder. */
  readonly tokenDir?: string | undefined;
}

export function qlabBridgeLaunchTokenFilePath({ tokenDir }: TokenFolder = {}): string {
  return path.join(tokenDir ?? (process.env.TMPDIR || tmpdir()), launchTokenFileName());
}

/** Each user of the computer has a separate file. */
export function launchTokenFileName(): string {
  return `${TOKEN_FILE_PREFIX}${numericUserId()}.token`;
}

export function numericUserId(): number {
  const userId = process.getuid?.();
  if (userId !== undefined) return userId;
  throw new QlabBridgeError("BRIDGE_UNSUPPORTED", "The local QLab bridge requires a numeric local user ID.");
}

/** The file from which Script cues read the token that they need to post to the bridge. */
export type TokenFile = {
  readonly token: string;
  readonly identity: FileIdentity;
  readonly writtenAtMs: number;
};

export function readTokenFile(tokenFilePath: string): TokenFile {
  let cause: unknown;
  try {
    const { content, ...file } = readPrivateFile(tokenFilePath, MAX_TOKEN_BYTES);
    const token = content.trim();
    if (isHexOf32Bytes(token)) return { token, ...file };
  } catch (error) {
    cause = error;
  }
  throw new QlabBridgeError("BRIDGE_UNAUTHORIZED", "The QLab bridge launch token is missing or unsafe.", {
    cause,
  });
}

export function hashOfToken(token: string): string {
  return createHash("sha256").update(token).digest("hex");
}
