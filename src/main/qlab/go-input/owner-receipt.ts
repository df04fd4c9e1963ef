import { uptime } from "node:os";
import * as z from "zod";
import { isSameFile, type PrivateFile, readPrivateFile } from "../private-file";
import { QlabBridgeError } from "./bridge-error";
import { isHexOf32Bytes } from "./bridge-protocol";
import { hashOfToken, numericUserId, type TokenFile } from "./launch-token-file";

// The receipt is a file beside the token file that names the process which created it. It protects the token of a
// running bridge from being replaced, and shows when the token of an ended one is worthless.

const OWNER_RECEIPT_SUFFIX = ".owner";
const MAX_RECEIPT_BYTES = 2048;

const FileNumberSchema = z.int().nullable();

const OwnerReceiptSchema = z
  .object({
    schemaVersion: z.literal(1),
    pid: z.int().positive(),
    uid: z.int(),
    tokenHash: z.string().refine(isHexOf32Bytes),
    /** Identify the token file. Null until it exists. */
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
  let cause: unknown;
  try {
    const { content, ...file } = readPrivateFile(receiptPath, MAX_RECEIPT_BYTES);
    const receipt = OwnerReceiptSchema.parse(JSON.parse(content));
    if (receipt.uid === numericUserId()) return { ...file, receipt };
  } catch (error) {
    cause = error;
  }
  // The files may belong to another program or user, so they must not be touched.
  throw new QlabBridgeError(
    "BRIDGE_BUSY",
    "A QLab bridge ownership receipt is unsafe; refusing to replace its files.",
    { cause },
  );
}

export function isReceiptOf(receipt: OwnerReceipt, { token, identity }: TokenFile): boolean {
  const { tokenHash, tokenFileDev, tokenFileIno } = receipt;
  return (
    tokenHash === hashOfToken(token) &&
    isSameFile(identity, { dev: tokenFileDev ?? identity.dev, ino: tokenFileIno ?? identity.ino })
  );
}

/** Ignores process ids from before the last system start, because another program may have the same id now. */
export function isOwnerAlive({ receipt: { pid }, writtenAtMs }: Owner): boolean {
  const bootedAtMs = Date.now() - uptime() * 1000;
  return writtenAtMs >= bootedAtMs && isProcessAlive(pid);
}

function isProcessAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    // EPERM means that the process exists but belongs to another user.
    return (error as NodeJS.ErrnoException).code !== "ESRCH";
  }
}
