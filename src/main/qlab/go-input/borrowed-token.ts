/*
 * Hands out a token only if the token file and the owner's receipt beside it belong together and
 * the owner is still alive.
 */
import { QlabBridgeError } from "./bridge-error";
import type { BridgeAddress } from "./bridge-protocol";
import { qlabBridgeLaunchTokenFilePath, readTokenFile, type TokenFolder } from "./launch-token-file";
import { isOwnerAlive, isReceiptOf, ownerReceiptPath, readOwnerReceipt } from "./owner-receipt";

/** Reads the token of a bridge that another process runs. If an address is given, the bridge must listen there. */
export function readQlabBridgeLaunchToken({
  tokenDir,
  ...address
}: TokenFolder & Partial<BridgeAddress> = {}): string {
  const tokenFilePath = qlabBridgeLaunchTokenFilePath({ tokenDir });
  const file = readTokenFile(tokenFilePath);
  const owner = readOwnerReceipt(ownerReceiptPath(tokenFilePath));
  // One of host and port is enough to count as an address, and then both are compared with the
  // receipt.
  const isAddressGiven = address.host !== undefined || address.port !== undefined;
  const isAtAddress = owner.receipt.host === address.host && owner.receipt.port === address.port;
  if (isOwnerAlive(owner) && isReceiptOf(owner.receipt, file) && (isAtAddress || !isAddressGiven)) {
    return file.token;
  }
  // The same error covers a dead owner, a receipt of another token and a different address.
  throw new QlabBridgeError("BRIDGE_UNAUTHORIZED", "The QLab bridge token has no live matching owner.");
}
