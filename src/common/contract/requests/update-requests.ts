/*
 * Declares the requests for checking, downloading, installing and revealing an update of the
 * program.
 */
import { Sha256Schema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { command, commandWith } from "./window-request";

/** "previous" is the version before the installed one. */
const UpdateKindSchema = z.enum(["current", "previous"]);

export type UpdateKind = z.infer<typeof UpdateKindSchema>;

/**
 * The kind has no default here, so a download must say which version it wants.
 */
export const DownloadUpdateRequestSchema = z.strictObject({ kind: UpdateKindSchema });

/**
 * The bridge method passes kind as undefined when the caller omits it, and the default then fills
 * it in: installUpdate(id) is parsed as { candidateId: id, kind: "current" }.
 */
export const InstallUpdateRequestSchema = z.strictObject({
  candidateId: Sha256Schema,
  kind: UpdateKindSchema.default("current"),
});

/** Requests about updates of the program. */
export const UPDATE_REQUESTS = {
  checkForUpdates: command("software-update:check", "other"),
  downloadUpdate: commandWith(
    "software-update:download",
    "sync",
    DownloadUpdateRequestSchema,
    (kind: UpdateKind) => ({ kind }),
  ),
  installUpdate: commandWith(
    "software-update:install",
    "other",
    InstallUpdateRequestSchema,
    (candidateId: string, kind?: UpdateKind) => ({ candidateId, kind }),
  ),
  revealStagedUpdate: command("software-update:reveal-staged", "other"),
} as const;
