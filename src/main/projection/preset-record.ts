import { createHash } from "node:crypto";
import { isDeepStrictEqual } from "node:util";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import {
  PROJECTION_PRESET_PERSISTENCE_RECORD_KIND,
  PROJECTION_PRESET_PERSISTENCE_SCHEMA_VERSION,
} from "@lanternquill/projection-core/settings/preset";
import { ProjectionPresetSchema } from "@lanternquill/projection-core/settings/preset-schema";
import { ProjectionSetupSchema } from "@lanternquill/projection-core/settings/setup-schema";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { ProjectionOutputIdSchema } from "../../common/contract/field-rules";

export const MAX_RECORD_BYTES = 131_072;

/** Saved settings of an output. */
export const NativePresetRecordSchema = z.strictObject({
  kind: z.literal(PROJECTION_PRESET_PERSISTENCE_RECORD_KIND),
  schemaVersion: z.literal(PROJECTION_PRESET_PERSISTENCE_SCHEMA_VERSION),
  source: z.literal("local"),
  scope: z.strictObject({
    tenantId: UuidSchema,
    showId: z.string().min(1).max(256),
    jobId: UuidSchema,
    outputId: ProjectionOutputIdSchema,
  }),
  build: z.strictObject({
    /** Version of the program that wrote the record. */
    appBuildId: z.string().min(1).max(64),
  }),
  savedAt: z.iso.datetime(),
  /** When the package expires. */
  expiresAt: z.iso.datetime(),
  preset: ProjectionPresetSchema,
  setup: ProjectionSetupSchema,
});

export type NativePresetRecord = Readonly<z.infer<typeof NativePresetRecordSchema>>;

/** The package that a record belongs to. */
export type PresetOwner = Pick<ShowPackageManifestV1, "packageId" | "source">;

export const PRESET_RECORD_NAME = /^[0-9a-f]{64}\.projection-preset\.json$/;

/**
 * File name of a record. It is a digest of the package, revision and output. Earlier versions of the program also
 * included their own build, and these files can still be read.
 */
export function presetRecordName(
  { packageId, source }: PresetOwner,
  outputId: ProjectionOutputId,
  legacyBuildId?: string,
): string {
  const { revisionId, tenantId, showId, jobId } = source;
  // The digest depends on the order of the keys. `appBuildId` is omitted if it is undefined.
  const identity = { appBuildId: legacyBuildId, packageId, revisionId, tenantId, showId, jobId, outputId };
  const digest = createHash("sha256").update(JSON.stringify(identity)).digest("hex");
  return `${digest}.projection-preset.json`;
}

export function presetRecordScope(
  { source: { tenantId, showId, jobId } }: PresetOwner,
  outputId: ProjectionOutputId,
): NativePresetRecord["scope"] {
  return { tenantId, showId, jobId, outputId };
}

/** Whether the record belongs to this output of the package, and is still valid at the given time. */
export function isPresetRecordOf(
  { scope, expiresAt }: NativePresetRecord,
  owner: PresetOwner,
  outputId: ProjectionOutputId,
  validAt: number,
): boolean {
  return isDeepStrictEqual(scope, presetRecordScope(owner, outputId)) && Date.parse(expiresAt) > validAt;
}

export function parsePresetRecord(text: string): NativePresetRecord {
  return NativePresetRecordSchema.parse(JSON.parse(text));
}
