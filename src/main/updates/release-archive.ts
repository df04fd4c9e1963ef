import { createHash, randomUUID } from "node:crypto";
import { constants } from "node:fs";
import { type FileHandle, mkdir, open, rename, rm } from "node:fs/promises";
import path from "node:path";
import {
  UPDATE_ARCHIVE_MEDIA_TYPES,
  type UpdateRelease,
  updateArchiveFilename,
} from "@lanternquill/updates/update-feed";
import type { UpdateTarget } from "@lanternquill/updates/update-target";
import type { Reply } from "../cloud/exchange/exchange";
import { writePrivateFile } from "../disk/replace-file";
import { unfinishedDownloadName } from "../disk/unfinished-files";
import { mediaType } from "./guarded-request";

type Archive = UpdateRelease["archive"];

type ArchivePlace = {
  readonly folder: string;
  /** This computer's, when it is not given. */
  readonly target?: UpdateTarget | undefined;
  readonly isBlocked: () => boolean;
};

/** Writes the archive that a reply brings, and gives its path. Only a verified archive gets its own name. */
export async function saveReleaseArchive(
  reply: Reply,
  release: UpdateRelease,
  { folder, target, isBlocked }: ArchivePlace,
): Promise<string> {
  if (!UPDATE_ARCHIVE_MEDIA_TYPES.includes(mediaType(reply))) throw new Error("archive_media_type");
  const { archive } = release;
  if (reply.headers.get("content-length") !== String(archive.bytes)) throw new Error("archive_length");

  await mkdir(folder, { recursive: true, mode: 0o700 });
  const archivePath = path.join(folder, updateArchiveFilename(release, target));
  const temporary = path.join(folder, unfinishedDownloadName(randomUUID()));
  try {
    await writePrivateFile(temporary, verifiedParts(reply.readPieces(), archive, isBlocked));
    await rename(temporary, archivePath);
  } catch (error) {
    await rm(temporary, { force: true });
    throw error;
  }
  return archivePath;
}

/** Each part is written before the next is read: an archive never lies in memory whole. */
async function* verifiedParts(
  body: AsyncIterable<Uint8Array>,
  archive: Archive,
  isBlocked: () => boolean,
): AsyncGenerator<{ position: number; bytes: Uint8Array }> {
  const digest = createHash("sha256");
  let position = 0;
  for await (const bytes of body) {
    if (isBlocked()) throw new Error("live_started");
    // The announced length is no limit: a packed reply can unfold to more.
    if (position + bytes.length > archive.bytes) throw new Error("archive_too_large");
    digest.update(bytes);
    yield { position, bytes };
    position += bytes.length;
  }
  if (position !== archive.bytes || digest.digest("hex") !== archive.sha256) {
    throw new Error("archive_digest");
  }
}

/** Opens what lies at the path itself: a link is not followed. */
export function openReleaseArchive(archivePath: string): Promise<FileHandle> {
  return open(archivePath, constants.O_RDONLY | constants.O_NOFOLLOW | constants.O_NONBLOCK);
}

/** Whether the open file is the signed archive, to the byte. */
export async function holdsArchive(file: FileHandle, { bytes, sha256 }: Archive): Promise<boolean> {
  const facts = await file.stat();
  if (!facts.isFile() || facts.size !== bytes) return false;
  const digest = createHash("sha256");
  for await (const chunk of readArchive(file, bytes)) digest.update(chunk);
  return digest.digest("hex") === sha256;
}

/** From the first byte, however often. The file stays open. */
export function readArchive(file: FileHandle, bytes: number) {
  return file.createReadStream({ start: 0, end: bytes - 1, autoClose: false });
}

/** Fails when the path holds anything but the signed archive. */
export async function verifyStagedArchive(archivePath: string, { archive }: UpdateRelease): Promise<void> {
  const file = await openReleaseArchive(archivePath);
  try {
    if (!(await holdsArchive(file, archive))) throw new Error("staged_update_invalid");
  } finally {
    await file.close();
  }
}
