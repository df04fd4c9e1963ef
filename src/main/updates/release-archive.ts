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
  /** Defaults to the type of this computer. */
  readonly target?: UpdateTarget | undefined;
  readonly isBlocked: () => boolean;
};

/** Saves the archive of a reply and returns its path. The file only gets its final name after it was verified. */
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

/** Passes on each part before it reads the next, so that the archive is never in memory as a whole. */
async function* verifiedParts(
  body: AsyncIterable<Uint8Array>,
  archive: Archive,
  isBlocked: () => boolean,
): AsyncGenerator<{ position: number; bytes: Uint8Array }> {
  const digest = createHash("sha256");
  let position = 0;
  for await (const bytes of body) {
    if (isBlocked()) throw new Error("live_started");
    // Check the actual length, because a compressed reply can be longer than announced.
    if (position + bytes.length > archive.bytes) throw new Error("archive_too_large");
    digest.update(bytes);
    yield { position, bytes };
    position += bytes.length;
  }
  if (position !== archive.bytes || digest.digest("hex") !== archive.sha256) {
    throw new Error("archive_digest");
  }
}

/** Opens the file without following a link. */
export function openReleaseArchive(archivePath: string): Promise<FileHandle> {
  return open(archivePath, constants.O_RDONLY | constants.O_NOFOLLOW | constants.O_NONBLOCK);
}

/** Whether the open file is exactly the signed archive. */
export async function holdsArchive(file: FileHandle, { bytes, sha256 }: Archive): Promise<boolean> {
  const facts = await file.stat();
  if (!facts.isFile() || facts.size !== bytes) return false;
  const digest = createHash("sha256");
  for await (const chunk of readArchive(file, bytes)) digest.update(chunk);
  return digest.digest("hex") === sha256;
}

/** Reads the archive from its beginning. Can be called repeatedly, because the file stays open. */
export function readArchive(file: FileHandle, bytes: number) {
  return file.createReadStream({ start: 0, end: bytes - 1, autoClose: false });
}

/** Rejects if the file isn't the signed archive. */
export async function verifyStagedArchive(archivePath: string, { archive }: UpdateRelease): Promise<void> {
  const file = await openReleaseArchive(archivePath);
  try {
    if (!(await holdsArchive(file, archive))) throw new Error("staged_update_invalid");
  } finally {
    await file.close();
  }
}
