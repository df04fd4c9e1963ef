import { QlabBridgeError } from "./bridge-error";
import type { BridgeAddress } from "./bridge-protocol";
import { qlabBridgeLaunchTokenFilePath, readTokenFile, type TokenFolder } from "./launch-token-file";
import { isOwnerAlive, isReceiptOf, ownerReceiptPath, readOwnerReceipt } from "./owner-receipt";

/** The token of a bridge that another process runs, at this very address when one is given. */
export function readQlabBridgeLaunchToken({
  tokenDir,
  ...address
}: TokenFolder & Partial<BridgeAddress> = {}): string {
  const tokenFilePath = qlabBridgeLaunchTokenFilePath({ tokenDir });
  const file = readTokenFile(tokenFilePath);
  const owner = readOwnerReceipt(ownerReceiptPath(tokenFilePath));
  const isAddressAsked = address.host !== undefined || address.port !== undefined;
  const isAtAddress = owner.receipt.host === address.host && owner.receipt.port === address.port;
  if (isOwnerAlive(owner) && isReceiptOf(owner.receipt, file) && (isAtAddress || !isAddressAsked)) {
    return file.token;
  }
  throw new QlabBridgeError("BRIDGE_UNAUTHORIZED", "The QLab bridge token has no live matching owner.");
}
