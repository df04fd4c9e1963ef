import { lstatSync, type Stats } from "node:fs";
import {
  createPrivateFile,
  type FileIdentity,
  readPrivateFile,
  removeExactFile,
  renewExactFile,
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

/** The token file of this process's own bridge, and the receipt that names this process as its owner. */
export interface OwnedBridgeFiles {
  readonly tokenFilePath: string;
  readonly token: string;
  readonly tokenFile: FileIdentity;
  readonly receipt: FileIdentity;
}

/** Files are renewed regularly, because macOS deletes temporary files after three days. */
export const RENEWAL_INTERVAL_MS = 2 * 60 * 60_000;
/** A token file this old has no running owner, which would have renewed it. */
const ABANDONED_AFTER_MS = 12 * RENEWAL_INTERVAL_MS;

/** Deletes the files of a bridge whose process has ended. Throws if they may still be in use. */
export function removeStaleFiles(tokenFilePath: string): void {
  const receiptPath = ownerReceiptPath(tokenFilePath);
  const hasToken = findFile(tokenFilePath) !== null;
  const foundReceipt = findFile(receiptPath);
  if (!foundReceipt) {
    if (!hasToken || removeEmptyFile(tokenFilePath) || removeAbandonedToken(tokenFilePath)) return;
    throw busy(
      "A legacy QLab bridge token has no owner receipt; preserve it and resolve the receiver conflict explicitly.",
    );
  }
  // The owner was killed before it wrote the receipt, so it never created a token.
  if (!hasToken && foundReceipt.size === 0 && removeEmptyFile(receiptPath)) return;

  const owner = readOwnerReceipt(receiptPath);
  if (isOwnerAlive(owner)) {
    throw busy("The QLab bridge owner process is still active; refusing to replace its receiver.");
  }
  // A killed owner may also have left an empty token file.
  if (hasToken && !removeEmptyFile(tokenFilePath)) {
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

/** Creates the receipt before the token and deletes it last, so that there is never a token without an owner. */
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

/** Throws when another process has replaced our receipt. */
export function retireOwnedBridgeFiles({ tokenFilePath, token, tokenFile, receipt }: OwnedBridgeFiles): void {
  if (holdsToken(tokenFilePath, token)) removeExactFile(tokenFilePath, tokenFile);
  const receiptPath = ownerReceiptPath(tokenFilePath);
  if (!removeExactFile(receiptPath, receipt) && findFile(receiptPath)) {
    throw busy("The QLab receiver owner could not be retired safely.");
  }
}

/** Prevents macOS from deleting the files for their age. Returns false when one of them is gone. */
export function renewOwnedBridgeFiles({ tokenFilePath, tokenFile, receipt }: OwnedBridgeFiles): boolean {
  const isReceiptThere = renewExactFile(ownerReceiptPath(tokenFilePath), receipt);
  return renewExactFile(tokenFilePath, tokenFile) && isReceiptThere;
}

/**
 * Deletes a token whose receipt macOS has removed. Without a receipt, only the file's age shows that its owner has
 * ended.
 */
function removeAbandonedToken(tokenFilePath: string): boolean {
  try {
    const { identity, writtenAtMs } = readTokenFile(tokenFilePath);
    return Date.now() - writtenAtMs > ABANDONED_AFTER_MS && removeExactFile(tokenFilePath, identity);
  } catch {
    return false;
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
  } catch (error) {
    throw busy("A QLab bridge file could not be inspected safely; refusing to replace it.", error);
  }
}

function busy(message: string, cause?: unknown): QlabBridgeError {
  return new QlabBridgeError("BRIDGE_BUSY", message, { cause });
}
