import { createHash } from "node:crypto";
import { lstatSync, readFileSync } from "node:fs";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import * as z from "zod";
import type { DeepReadonly } from "../../common/contract/deep-readonly";
import { DisplayIdSchema, ProjectionOutputIdSchema } from "../../common/contract/field-rules";
import { ProjectionSettingsViewSchema } from "../../common/contract/settings-view";
import { replaceFile } from "../disk/replace-file";

const MAX_FILE_BYTES = 65_536;
const MAX_SHOWS = 32;

const PositionSchema = z.number().min(-131_072).max(131_072);
const LengthSchema = z.number().gt(0).max(32_768);
const BoundsSchema = z.strictObject({
  x: PositionSchema,
  y: PositionSchema,
  width: LengthSchema,
  height: LengthSchema,
});

const WindowLayoutSchema = z.strictObject({
  displayId: DisplayIdSchema,
  /** Bounds of the window when it isn't in full screen. */
  bounds: BoundsSchema,
  /** The display's work area when the layout was recorded. */
  workArea: BoundsSchema,
  fullscreen: z.boolean(),
});

const WindowLayoutsSchema = z.strictObject({
  main: WindowLayoutSchema.optional(),
  "screen-b": WindowLayoutSchema.optional(),
  "screen-c": WindowLayoutSchema.optional(),
});

const OperatorOptionsSchema = z.strictObject({
  lowGlareMode: z.boolean(),
  skipStageDirections: z.boolean(),
  hideCharacterNames: z.boolean(),
  showPreviousLine: z.boolean(),
});

const ShowPreferencesSchema = z.strictObject({
  transparentOutputs: z.array(ProjectionOutputIdSchema).max(3).optional(),
  settingsView: ProjectionSettingsViewSchema.optional(),
  windowLayouts: WindowLayoutsSchema.optional(),
  operatorOptions: OperatorOptionsSchema.optional(),
});

export const ProjectionWindowPreferencesSchema = z.strictObject({
  schemaVersion: z.literal(1),
  transparentOutputs: z.array(ProjectionOutputIdSchema).max(8),
  windowLayouts: WindowLayoutsSchema.optional(),
  operatorOptions: OperatorOptionsSchema.optional(),
  settingsView: ProjectionSettingsViewSchema.optional(),
  shows: z
    .record(z.string().regex(/^[0-9a-f]{64}$/), ShowPreferencesSchema)
    .refine((shows) => Object.keys(shows).length <= MAX_SHOWS)
    .optional(),
});

export type WindowLayout = z.infer<typeof WindowLayoutSchema>;
export type OperatorOptions = z.infer<typeof OperatorOptionsSchema>;
/** Fields may be replaced, but their values are never changed in place. */
type WithReplaceableFields<T> = { [Key in keyof T]: DeepReadonly<T[Key]> };
export type ShowPreferences = WithReplaceableFields<z.infer<typeof ShowPreferencesSchema>>;
export type ProjectionWindowPreferences = WithReplaceableFields<
  Omit<z.infer<typeof ProjectionWindowPreferencesSchema>, "shows">
> & { shows?: Record<string, ShowPreferences> | undefined };

export interface ShowSource {
  readonly tenantId: string;
  readonly showId: string;
  readonly jobId: string;
}

/**
 * Returns default preferences if the file is missing or invalid, because the windows must open in any case. The next
 * write replaces the file.
 */
export function readProjectionWindowPreferences(path: string): ProjectionWindowPreferences {
  try {
    const file = lstatSync(path);
    if (file.isFile() && file.size <= MAX_FILE_BYTES) {
      return ProjectionWindowPreferencesSchema.parse(JSON.parse(readFileSync(path, "utf8")));
    }
  } catch {
    // The file is missing or invalid, so use the defaults below.
  }
  return { schemaVersion: 1, transparentOutputs: [] };
}

export async function writeProjectionWindowPreferences(
  path: string,
  record: ProjectionWindowPreferences,
): Promise<boolean> {
  if (path === "") return false;
  try {
    await replaceFile(path, `${JSON.stringify(ProjectionWindowPreferencesSchema.parse(record))}\n`);
    return true;
  } catch {
    return false;
  }
}

/** Returns the show's entry in the record and creates it if necessary. Changing the entry changes the record. */
export function selectProjectionShowPreferences(
  record: ProjectionWindowPreferences,
  source: ShowSource,
  predecessor: ShowSource = source,
): ShowPreferences {
  const key = showKey(source);
  record.shows ??= {};
  const known = record.shows[key];
  if (known) return known;
  const predecessorKey = showKey(predecessor);
  const inherited = record.shows[predecessorKey];
  const [oldest = key, ...others] = Object.keys(record.shows);
  // Replaces the predecessor's entry first, so that a show with many deployments doesn't displace the others.
  if (others.length + 1 >= MAX_SHOWS) delete record.shows[inherited ? predecessorKey : oldest];
  const entry: ShowPreferences = { ...inherited };
  record.shows[key] = entry;
  return entry;
}

function showKey({ tenantId, showId, jobId }: ShowSource): string {
  return createHash("sha256")
    .update(JSON.stringify([tenantId, showId, jobId]))
    .digest("hex");
}

export function projectionOperatorPreferences(state: ProjectionV1State): OperatorOptions {
  const { lowGlareMode, skipStageDirections, hideCharacterNames, showPreviousLine } = state;
  return { lowGlareMode, skipStageDirections, hideCharacterNames, showPreviousLine };
}
