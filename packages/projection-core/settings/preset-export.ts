/*
 * Builds, writes and reads the file with which one output's preset and setup are shared. Building
 * and parsing run the same steps for the time, the preset and the setup. Each step adds its
 * messages to one shared list, and a single message is enough to refuse the file. Parsing first
 * checks size, syntax and root type, which end it at once, and then gathers all other errors so
 * that the operator sees them together. Bad content is returned as a result with ok set to false,
 * not thrown.
 */
import * as z from "zod";
import type { ProjectionOutputId } from "../session/scope";
import { parseDateTime } from "../validation/field-rules";
import { isJsonObject } from "../validation/json-values";
import { forbiddenFieldErrors } from "./forbidden-content";
import { normalizeProjectionPreset } from "./preset";
import { type ProjectionPreset, ProjectionPresetSchema } from "./preset-schema";
import { type ProjectionSetup, ProjectionSetupSchema } from "./setup-schema";

/**
 * Import compares this text exactly, so files already exported become unreadable if it changes.
 */
export const PROJECTION_PRESET_EXPORT_KIND = "lanternquill.projection_preset_export";
/**
 * Compared without conversion, so the text "1" is refused. Raising the number also refuses every
 * file written with the old one, unless the parser learns to accept both.
 */
export const PROJECTION_PRESET_EXPORT_SCHEMA_VERSION = 1;
/** In UTF-8 bytes. */
export const PROJECTION_PRESET_EXPORT_MAX_BYTES = 128 * 1024;

const APP_NAME = "Lanternquill";
/**
 * Serves three purposes: the fields of the source type, the keys allowed on import, and the order
 * in which an imported source is rebuilt.
 */
const SOURCE_KEYS = ["tenantId", "projectId", "showId", "jobId", "outputId", "appBuildId"] as const;

type PresetSource = { readonly [Key in (typeof SOURCE_KEYS)[number]]?: string | undefined };

/** Exported settings of one output. The fields are written in this order. */
export type ProjectionPresetExportFile = {
  readonly kind: typeof PROJECTION_PRESET_EXPORT_KIND;
  readonly schemaVersion: typeof PROJECTION_PRESET_EXPORT_SCHEMA_VERSION;
  readonly exportedAt: string;
  readonly app?: { readonly name: typeof APP_NAME; readonly dozBuildId?: string | undefined } | undefined;
  /** Origin of the file, for information only. */
  readonly source?: PresetSource | undefined;
  readonly preset: ProjectionPreset;
  readonly setup: ProjectionSetup;
};

export type ProjectionPresetExportScope = {
  readonly tenantId: string;
  readonly projectId?: string | undefined;
  readonly showId: string;
  readonly jobId: string;
  readonly outputId: ProjectionOutputId;
};

/**
 * Check ok first: only then does the type give access to either the file or the errors.
 */
export type ProjectionPresetExportResult =
  | { readonly ok: true; readonly file: ProjectionPresetExportFile }
  | { readonly ok: false; readonly errors: readonly string[] };

// In the order of the file's fields. Those with a default are missing in older files.
const FileSetupSchema = z.object({
  bestModeEnabled: ProjectionSetupSchema.shape.bestModeEnabled.default(true),
  customScreenWidth: ProjectionSetupSchema.shape.customScreenWidth,
  customScreenHeight: ProjectionSetupSchema.shape.customScreenHeight,
  emptyCueMode: ProjectionSetupSchema.shape.emptyCueMode,
  fontSizeMode: ProjectionSetupSchema.shape.fontSizeMode,
  offsetXPercent: ProjectionSetupSchema.shape.offsetXPercent,
  offsetYPercent: ProjectionSetupSchema.shape.offsetYPercent,
  outlineMode: ProjectionSetupSchema.shape.outlineMode,
  screenCount: ProjectionSetupSchema.shape.screenCount,
  secondaryLanguage: z.string().trim().pipe(ProjectionSetupSchema.shape.secondaryLanguage).default(""),
  shadowMode: ProjectionSetupSchema.shape.shadowMode,
  tertiaryLanguage: z.string().trim().pipe(ProjectionSetupSchema.shape.tertiaryLanguage).default(""),
});

/**
 * Order of the messages, which differs from the order of the schema. The type check rejects
 * unknown names but doesn't notice a missing one. A new setup field must be added here too, or a
 * bad value in it refuses the file without any message.
 */
const SETUP_ERROR_ORDER = [
  "customScreenWidth",
  "customScreenHeight",
  "offsetXPercent",
  "offsetYPercent",
  "bestModeEnabled",
  "emptyCueMode",
  "fontSizeMode",
  "outlineMode",
  "screenCount",
  "shadowMode",
  "secondaryLanguage",
  "tertiaryLanguage",
] as const satisfies readonly (keyof ProjectionSetup)[];

const TOP_LEVEL_KEYS = ["kind", "schemaVersion", "exportedAt", "app", "source", "preset", "setup"];
const APP_KEYS = ["name", "dozBuildId"];
/**
 * Both key lists come from the schemas, so a field added there is accepted on import without a
 * change here.
 */
const PRESET_KEYS = Object.keys(ProjectionPresetSchema.shape);
const SETUP_KEYS = Object.keys(FileSetupSchema.shape);

export function buildProjectionPresetExportFile(input: {
  readonly exportedAt?: string | undefined;
  readonly preset: ProjectionPreset;
  readonly setup: ProjectionSetup;
  readonly scope?: ProjectionPresetExportScope | undefined;
  readonly appBuildId?: string | undefined;
}): ProjectionPresetExportResult {
  const errors: string[] = [];
  // Without a given time, the file gets the current one. A given time that is invalid is an error
  // and isn't replaced.
  const exportedAt = readExportTime(input.exportedAt ?? new Date().toISOString(), errors);
  const preset = validatePreset(input.preset, errors);
  const setup = validateSetup(input.setup, errors);
  // The null checks also tell the compiler that all three values exist below.
  if (errors.length > 0 || !exportedAt || !preset || !setup) return { ok: false, errors };
  return {
    ok: true,
    file: {
      kind: PROJECTION_PRESET_EXPORT_KIND,
      schemaVersion: PROJECTION_PRESET_EXPORT_SCHEMA_VERSION,
      exportedAt,
      app: { name: APP_NAME, dozBuildId: input.appBuildId },
      source: exportSource(input.scope, input.appBuildId),
      preset,
      setup,
    },
  };
}

export function serializeProjectionPresetExportFile(file: ProjectionPresetExportFile): string {
  // JSON.stringify leaves out undefined members, so an unknown source or build doesn't appear in
  // the text.
  return `${JSON.stringify(file, null, 2)}\n`;
}

/** Validates a file, given as text or as a parsed value, and returns all errors. */
export function parseProjectionPresetExportFile(input: unknown): ProjectionPresetExportResult {
  let file = input;
  // A value that is already parsed skips the size and syntax checks, but goes through all the
  // others.
  if (typeof input === "string") {
    // Must come before JSON.parse, so that an oversized text is never parsed.
    if (utf8ByteLength(input) > PROJECTION_PRESET_EXPORT_MAX_BYTES) {
      return refuse(`Import file must be ${PROJECTION_PRESET_EXPORT_MAX_BYTES} bytes or smaller.`);
    }
    try {
      file = JSON.parse(input);
    } catch {
      return refuse("Import file is not valid JSON.");
    }
  }
  // The steps below read fields of the root, so they need an object.
  if (!isJsonObject(file)) return refuse("Import file must be a JSON object.");

  // Copied, because the returned list is readonly and the later steps append to it. Parsing goes
  // on even after a forbidden field is found.
  const errors = [...forbiddenFieldErrors(file)];
  pushUnexpectedKeys(file, TOP_LEVEL_KEYS, "file", errors);
  if (file.kind !== PROJECTION_PRESET_EXPORT_KIND) errors.push("Import file kind is invalid.");
  if (file.schemaVersion !== PROJECTION_PRESET_EXPORT_SCHEMA_VERSION) {
    errors.push("Import file schemaVersion is invalid.");
  }
  const exportedAt = readExportTime(file.exportedAt, errors);
  const app = sanitizeApp(file.app, errors);
  const source = sanitizeSource(file.source, errors);
  // Anything but an object is left to validatePreset. A missing preset isn't an error there, it
  // gives the default preset.
  if (isJsonObject(file.preset)) pushUnexpectedKeys(file.preset, PRESET_KEYS, "preset", errors);
  const preset = validatePreset(file.preset, errors);
  const setup = validateSetup(file.setup, errors);
  // Nothing is returned in part: one unsupported field refuses the file even if all its settings
  // are valid.
  if (errors.length > 0 || !exportedAt || !preset || !setup) return { ok: false, errors };
  return {
    ok: true,
    file: {
      kind: PROJECTION_PRESET_EXPORT_KIND,
      schemaVersion: PROJECTION_PRESET_EXPORT_SCHEMA_VERSION,
      exportedAt,
      ...(app ? { app } : {}),
      ...(source ? { source } : {}),
      preset,
      setup,
    },
  };
}

function refuse(error: string): ProjectionPresetExportResult {
  return { ok: false, errors: [error] };
}

function exportSource(
  scope: ProjectionPresetExportScope | undefined,
  appBuildId: string | undefined,
): PresetSource | undefined {
  // Without a scope, the build alone can still be the source. An empty build counts as none.
  if (!scope) return appBuildId ? { appBuildId } : undefined;
  // Picks the fields by name, so additional properties of the caller's object don't get into the
  // file.
  const { tenantId, projectId, showId, jobId, outputId } = scope;
  return { tenantId, projectId, showId, jobId, outputId, appBuildId };
}

// Each of the following steps returns null after adding its errors to the list.

function readExportTime(value: unknown, errors: string[]): string | null {
  const exportedAt = parseIsoDate(value);
  if (!exportedAt) errors.push("exportedAt is invalid.");
  return exportedAt;
}

function validatePreset(value: unknown, errors: string[]): ProjectionPreset | null {
  const { preset, issues } = normalizeProjectionPreset(value);
  errors.push(...issues);
  // Stops here so that one fault isn't reported twice, first in detail and then as "preset is
  // invalid."
  if (issues.length > 0) return null;
  // The normalizer doesn't check the length of names or the format of languages.
  const parsed = ProjectionPresetSchema.safeParse(preset);
  if (!parsed.success) errors.push("preset is invalid.");
  return parsed.data ?? null;
}

function validateSetup(value: unknown, errors: string[]): ProjectionSetup | null {
  if (!isJsonObject(value)) {
    errors.push("setup must be an object.");
    return null;
  }
  pushUnexpectedKeys(value, SETUP_KEYS, "setup", errors);
  const parsed = FileSetupSchema.safeParse(value);
  // A field with several issues gives one message, because the set keeps only its name. After a
  // success there are no issues and the set is empty.
  const brokenFields = new Set(parsed.error?.issues.map((issue) => issue.path[0]));
  for (const field of SETUP_ERROR_ORDER) {
    if (brokenFields.has(field)) errors.push(`setup.${field} is invalid.`);
  }
  // The parsed data is returned, not the input, so it contains the defaults and the trimmed
  // languages.
  return parsed.data ?? null;
}

function sanitizeApp(value: unknown, errors: string[]): ProjectionPresetExportFile["app"] {
  // Only a missing app is optional. Unlike in the source, null is an error.
  if (value === undefined) return undefined;
  if (!isJsonObject(value)) {
    errors.push("app must be an object.");
    return undefined;
  }
  pushUnexpectedKeys(value, APP_KEYS, "app", errors);
  // A missing name is accepted and filled in below, but another name is refused.
  if (value.name !== undefined && value.name !== APP_NAME) errors.push("app.name is invalid.");
  return { name: APP_NAME, dozBuildId: readOptionalString(value.dozBuildId) };
}

function sanitizeSource(value: unknown, errors: string[]): PresetSource | undefined {
  if (value === undefined || value === null) return undefined;
  if (!isJsonObject(value)) {
    errors.push("source must be an object.");
    return undefined;
  }
  pushUnexpectedKeys(value, SOURCE_KEYS, "source", errors);
  const entries = SOURCE_KEYS.flatMap((key) => {
    // Blank texts and values of other types are dropped without an error, since the source is only
    // information.
    const text = readOptionalString(value[key]);
    return text ? [[key, text] as const] : [];
  });
  // A source without any usable entry counts as none: { showId: " " } gives undefined.
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

function pushUnexpectedKeys(
  record: Readonly<Record<string, unknown>>,
  allowedKeys: readonly string[],
  label: string,
  errors: string[],
): void {
  // Reports every unknown key, not just the first, in the order of the record.
  for (const key of Object.keys(record)) {
    if (!allowedKeys.includes(key)) errors.push(`${label} contains unsupported field: ${key}.`);
  }
}

function readOptionalString(value: unknown): string | undefined {
  // Trimming only decides whether the text is blank. The returned text keeps its outer spaces.
  return (typeof value === "string" && value.trim()) || undefined;
}

function parseIsoDate(value: unknown): string | null {
  const instant = parseDateTime(value);
  // Files always hold UTC with milliseconds, so "2025-01-31T20:30:00+01:00" becomes
  // "2025-01-31T19:30:00.000Z".
  return Number.isNaN(instant) ? null : new Date(instant).toISOString();
}

// Counts without encoding the text, because it may be far larger than the limit.
function utf8ByteLength(text: string): number {
  let bytes = 0;
  for (let index = 0; index < text.length; index += 1) {
    const unit = text.charCodeAt(index);
    // Characters up to 0x7f take one byte, those up to 0x7ff two, and the rest of the single units
    // three: "a" is 1, "ß" is 2 and "€" is 3.
    if (unit <= 0x7f) bytes += 1;
    else if (unit <= 0x7ff) bytes += 2;
    else if (unit >= 0xd800 && unit <= 0xdbff) {
      bytes += 4;
      // Skips the second half of the surrogate pair, which the 4 bytes already include. Otherwise
      // an emoji would count as 7.
      index += 1;
    } else bytes += 3;
  }
  return bytes;
}
