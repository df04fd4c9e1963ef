import { lstatSync, type Stats } from "node:fs";
import {
  createPrivateFile,
  type FileIdentity,
  readPrivateFile,
  removeExactFile,
  rewritePrivateFile,
} from "../private-file";
import { QlabBridgeError } from "./bridge-error";
import type { BridgeAddress } from "./bridge-protocol";
import { hashOfToken, numericUserId, readTokenFile } from "./launch-token-file";
import {
  isOwnerAlive,
  isReceiptOf,
  type OwnerReceipt,
  ownerReceiptPath,
  readOwnerReceipt,
} from "./owner-receipt";

/** The token file and the receipt of a bridge of this process. */
export interface OwnedBridgeFiles {
  readonly tokenFilePath: string;
  readonly token: string;
  readonly tokenFile: FileIdentity;
  readonly receipt: FileIdentity;
}

/** Takes away what a dead owner has left. Throws where anything might still belong to somebody. */
export function removeStaleFiles(tokenFilePath: string): void {
  const receiptPath = ownerReceiptPath(tokenFilePath);
  const hasToken = findFile(tokenFilePath) !== null;
  const foundReceipt = findFile(receiptPath);
  if (!foundReceipt) {
    if (!hasToken) return;
    throw busy(
      "A legacy QLab bridge token has no owner receipt; preserve it and resolve the receiver conflict explicitly.",
    );
  }
  // Its owner was killed in the moment of making it. He has never had a token.
  if (!hasToken && foundReceipt.size === 0 && removeEmptyFile(receiptPath)) return;

  const owner = readOwnerReceipt(receiptPath);
  if (isOwnerAlive(owner)) {
    throw busy("The QLab bridge owner process is still active; refusing to replace its receiver.");
  }
  if (hasToken) {
    const file = readTokenFile(tokenFilePath);
    if (!isReceiptOf(owner.receipt, file)) {
      throw busy("The QLab bridge token no longer matches its owner receipt; refusing to remove it.");
    }
    if (!removeExactFile(tokenFilePath, file.identity)) {
      throw busy("The stale QLab token changed during recovery; retry after checking the receiver.");
    }
  }
  if (!removeExactFile(receiptPath, owner.identity)) {
    throw busy("The stale QLab owner receipt changed during recovery; retry after checking the receiver.");
  }
}

/** The receipt comes first and goes last, so that no token is ever without an owner. */
export function createOwnedBridgeFiles(
  tokenFilePath: string,
  token: string,
  { host, port }: BridgeAddress,
): OwnedBridgeFiles {
  const receiptPath = ownerReceiptPath(tokenFilePath);
  const describe = (tokenFile: FileIdentity | null) =>
    JSON.stringify({
      schemaVersion: 1,
      pid: process.pid,
      uid: numericUserId(),
      tokenHash: hashOfToken(token),
      tokenFileDev: tokenFile?.dev ?? null,
      tokenFileIno: tokenFile?.ino ?? null,
      host,
      port,
    } satisfies OwnerReceipt);

  const receipt = createPrivateFile(
    receiptPath,
    describe(null),
    busy("The new QLab bridge owner receipt is not private; refusing to continue."),
  );
  let tokenFile: FileIdentity | null = null;
  try {
    tokenFile = createPrivateFile(
      tokenFilePath,
      token,
      busy("The new QLab bridge token file is not private; refusing to continue."),
    );
    if (!rewritePrivateFile(receiptPath, receipt, describe(tokenFile))) {
      throw busy("The QLab bridge owner receipt changed during launch; refusing to continue.");
    }
    return { tokenFilePath, token, tokenFile, receipt };
  } catch (error) {
    if (tokenFile) removeExactFile(tokenFilePath, tokenFile);
    removeExactFile(receiptPath, receipt);
    throw error;
  }
}

/** Throws when another's receipt lies in the place of ours. */
export function retireOwnedBridgeFiles({ tokenFilePath, token, tokenFile, receipt }: OwnedBridgeFiles): void {
  if (holdsToken(tokenFilePath, token)) removeExactFile(tokenFilePath, tokenFile);
  const receiptPath = ownerReceiptPath(tokenFilePath);
  if (!removeExactFile(receiptPath, receipt) && findFile(receiptPath)) {
    throw busy("The QLab receiver owner could not be retired safely.");
  }
}

function holdsToken(tokenFilePath: string, token: string): boolean {
  try {
    return readTokenFile(tokenFilePath).token === token;
  } catch {
    return false;
  }
}

function removeEmptyFile(path: string): boolean {
  try {
    const { content, identity } = readPrivateFile(path, 0);
    return content === "" && removeExactFile(path, identity);
  } catch {
    return false;
  }
}

function findFile(path: string): Stats | null {
  try {
    return lstatSync(path, { throwIfNoEntry: false }) ?? null;
  } catch {
    throw busy("A QLab bridge file could not be inspected safely; refusing to replace it.");
  }
}

function busy(message: string): QlabBridgeError {
  return new QlabBridgeError("BRIDGE_BUSY", message);
}
