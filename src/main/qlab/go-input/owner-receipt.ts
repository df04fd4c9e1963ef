import { uptime } from "node:os";
import * as z from "zod";
import { isSameFile, type PrivateFile, readPrivateFile } from "../private-file";
import { QlabBridgeError } from "./bridge-error";
import { isHexOf32Bytes } from "./bridge-protocol";
import { hashOfToken, numericUserId, type TokenFile } from "./launch-token-file";

// The receipt lies beside the token file and tells which process has written it, so that the token of a living
// bridge is never replaced and that of a dead one never trusted.

const OWNER_RECEIPT_SUFFIX = ".owner";
const MAX_RECEIPT_BYTES = 2048;

const FileNumberSchema = z.int().nullable();

const OwnerReceiptSchema = z
  .object({
    schemaVersion: z.literal(1),
    pid: z.int().positive(),
    uid: z.int(),
    tokenHash: z.string().refine(isHexOf32Bytes),
    /** Of the token file; null until it exists. */
    tokenFileDev: FileNumberSchema,
    tokenFileIno: FileNumberSchema,
    host: z.string().optional(),
    port: z.int().min(1).max(65_535).optional(),
  })
  .refine(({ host, port }) => (host === undefined) === (port === undefined));

export type OwnerReceipt = z.infer<typeof OwnerReceiptSchema>;

export function ownerReceiptPath(tokenFilePath: string): string {
  return `${tokenFilePath}${OWNER_RECEIPT_SUFFIX}`;
}

export type Owner = Omit<PrivateFile, "content"> & { readonly receipt: OwnerReceipt };

export function readOwnerReceipt(receiptPath: string): Owner {
  try {
    const { content, ...file } = readPrivateFile(receiptPath, MAX_RECEIPT_BYTES);
    const receipt = OwnerReceiptSchema.parse(JSON.parse(content));
    if (receipt.uid === numericUserId()) return { ...file, receipt };
  } catch {
    // Whoever wrote it, its files are not ours to touch.
  }
  throw new QlabBridgeError(
    "BRIDGE_BUSY",
    "A QLab bridge ownership receipt is unsafe; refusing to replace its files.",
  );
}

export function isReceiptOf(receipt: OwnerReceipt, { token, identity }: TokenFile): boolean {
  const { tokenHash, tokenFileDev, tokenFileIno } = receipt;
  return (
    tokenHash === hashOfToken(token) &&
    isSameFile(identity, { dev: tokenFileDev ?? identity.dev, ino: tokenFileIno ?? identity.ino })
  );
}

/** After a power cut the dead owner's number may be that of any other program. */
export function isOwnerAlive({ receipt: { pid }, writtenAtMs }: Owner): boolean {
  const bootedAtMs = Date.now() - uptime() * 1000;
  return writtenAtMs >= bootedAtMs && isProcessAlive(pid);
}

function isProcessAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    // A process of another user may not be asked, but it is there.
    return (error as NodeJS.ErrnoException).code !== "ESRCH";
  }
}
