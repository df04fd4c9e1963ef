/*
 * Turns a script and the export options into the manifest from which a show's QLab cues are made.
 * Input is checked first: job, script, layout and date. Then the checksum of the script is taken,
 * and from it come the revision label and the sync identity. Caption rows go to the caller one by
 * one, followed by the utility rows, and their counts fill the summary and the warnings.
 * `buildQlabProjectionManifest` is the same process with the rows collected in a list.
 */
import * as z from "zod";
import type { QlabAuthoringOptions } from "./authoring-options";
import { buildCaptionRows, type PackLayout } from "./caption-rows";
import { createDozSync, WITHOUT_DOZ_SYNC } from "./doz-sync-rows";
import { textOrNull, trimmedText } from "./option-values";
import { QlabProjectionPackError } from "./pack-error";
import {
  QLAB_PROJECTION_PACK_SCHEMA_VERSION,
  type QlabProjectionCueRow,
  type QlabProjectionPackManifest,
} from "./pack-manifest";
import {
  CAPTION_POSITION_TRANSLATION_Y,
  findQlabProjectionPlacementConflicts,
  findQlabProjectionRoutingViolation,
  type QlabProjectionPackOptions,
  resolveLegacyQlabLanguages,
  resolveQlabProjectionOutputs,
  resolveQlabProjectionPackOptions,
} from "./pack-options";
import { type PackScript, readPackScript } from "./pack-script";
import { buildScriptChecksum } from "./script-checksum";
import { buildUtilityRows } from "./utility-rows";

export { QLAB_OWNED_METADATA_CLOSE, QLAB_OWNED_METADATA_OPEN } from "./owned-notes";
export { QlabProjectionPackError } from "./pack-error";
export { QLAB_PROJECTION_PACK_SCHEMA_VERSION } from "./pack-manifest";
export * from "./pack-options";

/**
 * The builder cleans these values itself: texts are trimmed, and a blank one counts as missing.
 */
export type QlabProjectionPackInput = {
  /** The script for QLab from a show package. */
  readonly payload: unknown;
  /**
   * Null gives the defaults. Choices that don't fit together, such as two outputs in the same
   * place, are refused.
   */
  readonly options?: QlabAuthoringOptions | null;
  /**
   * Required. A blank one is refused before anything else is read.
   */
  readonly jobId: string;
  readonly showId?: string | null;
  /**
   * Falls back to the title in the script.
   */
  readonly title?: string | null;
  readonly sourceRevisionId?: string | null;
  /** ISO 8601 with a time zone. The default is the current time. */
  readonly generatedAt?: Date | string | null;
  /** Adds Script cues, so that the GO of each caption in QLab moves the show. */
  readonly includeDozSync?: boolean;
  /**
   * Without it, a show that yields no caption row is an error. Utility cues don't count as
   * captions here.
   */
  readonly allowEmptyRows?: boolean;
};

/**
 * Creates the QLab cues of a show. The cloud does the same, and a show package is refused if its cues differ from
 * these in a single character. So the result must depend on nothing but the input.
 */
export function buildQlabProjectionManifest(input: QlabProjectionPackInput): QlabProjectionPackManifest {
  const rows: QlabProjectionCueRow[] = [];
  const pack = buildQlabProjectionRows(input, (row) => rows.push(row));
  // The pack comes with an empty `rows`, so the collected list has to be spread after it.
  return { ...pack, rows };
}

/**
 * Passes each row to `takeRow` as soon as it is complete, and returns the pack without rows. The rows of a long show
 * take 20 MB, and some callers only need each of them once.
 */
export function buildQlabProjectionRows(
  input: QlabProjectionPackInput,
  takeRow: (row: QlabProjectionCueRow) => void,
): QlabProjectionPackManifest {
  // Everything up to the date is checked before the first row is passed on. Later steps can still
  // throw: a line index may be too high for sync, or there may be no captions. A caller must
  // therefore not treat the rows it took as a complete pack until this function returns.
  const jobId = trimmedText(input.jobId);
  if (jobId === "") throw invalidOptions("QLab Projection Pack jobId is required.");
  const script = readPackScript(input.payload);
  const layout = resolveLayout(script, input.options);
  const { options, outputs } = layout;
  const generatedAt = normalizeGeneratedAt(input.generatedAt);

  const title = textOrNull(input.title) ?? script.title;
  // The same four values go into the import label, the sync identity and the manifest's `show`, so
  // these can't disagree.
  const source = {
    showId: textOrNull(input.showId),
    jobId,
    sourceRevisionId: textOrNull(input.sourceRevisionId),
    sourcePayloadChecksum: buildScriptChecksum(script),
  };
  const qlabImport = buildQlabImportMetadata({ title, ...source });
  const sync =
    input.includeDozSync === true
      ? createDozSync(script.lines, { ...source, revisionLabel: qlabImport.revisionLabel })
      : WITHOUT_DOZ_SYNC;

  const captions = buildCaptionRows(script.lines, layout, sync.syncOf, takeRow);
  // This comes before the utility rows, because a standby or blackout cue alone doesn't make a
  // show worth exporting.
  if (captions.rowCount === 0 && !input.allowEmptyRows) {
    throw new QlabProjectionPackError(
      "qlab_projection_pack_no_exportable_rows",
      "QLab Projection Pack has no exportable source cue rows for the selected options.",
    );
  }
  // Needs the final count, so it has to follow the captions. It may throw for a last line that has
  // no row.
  const dozSync = sync.describe(captions.syncedCueCount);
  // With one caption the utility cues start at sequence 2.
  const utilityRows = buildUtilityRows(layout, { jobId, firstSequence: captions.rowCount + 1 });
  utilityRows.forEach(takeRow);

  return {
    schemaVersion: QLAB_PROJECTION_PACK_SCHEMA_VERSION,
    generatedAt,
    qlabImport,
    show: { ...source, title },
    exportProfile: {
      mode: "qlab_text_cues",
      qlabVersionTarget: "5",
      languageLayout: options.languageLayout,
      primaryLanguage: options.primaryLanguage,
      secondaryLanguage: options.secondaryLanguage,
      projectionOutputs: [...outputs],
      projectionRoutingMode: options.projectionRoutingMode,
      stageDirectionMode: options.stageDirectionMode,
      blackoutMode: options.blackoutMode,
      standbyMode: options.standbyMode,
      testCardMode: options.testCardMode,
      cueNumberMode: options.cueNumberMode,
      cueNumberPrefix: options.cueNumberPrefix,
      showSpeakerName: options.showSpeakerName,
      captionPosition: options.captionPosition,
      dozSyncMode: dozSync.mode,
    },
    dozSync,
    qlabDefaults: {
      stageName: options.qlabStageName,
      layer: options.qlabLayer,
      textAlignment: options.textAlignment,
      captionPosition: options.captionPosition,
      fixedWidth: null,
      anchorX: null,
      anchorY: null,
      translationX: null,
      translationY: CAPTION_POSITION_TRANSLATION_Y[options.captionPosition],
      fontFamily: null,
      fontSize: null,
    },
    summary: {
      sourceLineCount: script.lines.length,
      rowCount: captions.rowCount + utilityRows.length,
      projectionOutputCount: outputs.length,
      skippedLineCount: captions.skippedLineCount,
      missingTranslationCount: captions.missingTranslationCount,
      stageDirectionCount: captions.stageDirectionCount,
      utilityCueCount: utilityRows.length,
    },
    warnings: buildQlabProjectionWarnings(
      options,
      captions.missingTranslationCount,
      captions.skippedLineCount,
    ),
    rows: [],
  };
}

/**
 * Outputs are resolved from the options, which in turn need the script's languages. A routing
 * violation is reported before a placement conflict, so if both exist, the caller sees the first.
 */
function resolveLayout(script: PackScript, input: QlabProjectionPackInput["options"]): PackLayout {
  const options = resolveQlabProjectionPackOptions({
    input,
    scriptMasterLanguage: script.masterLanguage,
    availableLanguages: script.languages,
  });
  const languages = resolveLegacyQlabLanguages(script.languages, options);
  const outputs = resolveQlabProjectionOutputs(options);
  const violation = findQlabProjectionRoutingViolation(outputs, options.projectionRoutingMode);
  if (violation !== null) throw invalidOptions(violation);
  if (findQlabProjectionPlacementConflicts(outputs).length > 0) {
    throw invalidOptions(
      "Multiple QLab projection outputs target the same screen/stage and caption position. Choose a different caption position or QLab screen/stage for each output.",
    );
  }
  return { options, languages, outputs };
}

// Without a time zone, the result would depend on the computer's location.
const InstantSchema = z.iso.datetime({ offset: true });

function normalizeGeneratedAt(value: QlabProjectionPackInput["generatedAt"]): string {
  const instant = value instanceof Date ? value : readInstant(trimmedText(value));
  // Covers both an invalid `Date` and a text that failed the format check. Without it
  // `toISOString` would throw a RangeError that has no pack error code.
  if (Number.isNaN(instant.getTime())) {
    throw invalidOptions("QLab Projection Pack generatedAt must be an ISO-compatible date.");
  }
  // Always UTC with milliseconds: "2026-03-01T20:30:00.5+01:00" becomes
  // "2026-03-01T19:30:00.500Z". The same moment thus gives the same text, whatever zone it was
  // written in.
  return instant.toISOString();
}

function readInstant(text: string): Date {
  // A missing or blank value means now, so two builds are equal only if the caller passes a time.
  // A text in the wrong format has no `data` and becomes an invalid date, which the caller of this
  // function refuses.
  return text === "" ? new Date() : new Date(InstantSchema.safeParse(text).data ?? Number.NaN);
}

/**
 * The revision label is the start of the script's checksum. It changes with the script, but not
 * with the title or the options. A show without a title is named after its job.
 */
export function buildQlabImportMetadata({
  title,
  jobId,
  sourcePayloadChecksum,
}: {
  readonly title: string | null;
  readonly jobId: string;
  readonly sourcePayloadChecksum: string;
}): QlabProjectionPackManifest["qlabImport"] {
  return {
    cueListName: `Orrivane Cue Captions - ${title ?? `show-${jobId}`}`,
    revisionLabel: sourcePayloadChecksum.slice(0, 12),
    reimportMode: "patch_existing_by_stable_cue_key",
  };
}

/**
 * The order is fixed, as the warnings are part of the compared pack. The first two are
 * unconditional, and a count of zero adds none.
 */
export function buildQlabProjectionWarnings(
  options: QlabProjectionPackOptions,
  missingTranslationCount: number,
  skippedLineCount: number,
): string[] {
  const warnings = [
    "QLab Text Cue projection requires a QLab Video license.",
    "If qlabDefaults.stageName is null, imported Text Cues may remain unpatched until assigned to a QLab video stage.",
  ];
  if (options.blackoutMode === "stop_caption_layer") {
    warnings.push(
      "The stop_caption_layer blackout mode must be checked in QLab after import because venue cue-list structure can vary.",
    );
  }
  if (missingTranslationCount > 0) {
    warnings.push(
      `${missingTranslationCount} selected-language text value(s) were missing and were skipped from the QLab projection output(s).`,
    );
  }
  if (skippedLineCount > 0) {
    warnings.push(
      `${skippedLineCount} source line(s) did not produce QLab cue text under the selected export options.`,
    );
  }
  return warnings;
}

/**
 * Also used for a blank job and an unusable date, not just for the export options.
 */
function invalidOptions(message: string): QlabProjectionPackError {
  return new QlabProjectionPackError("qlab_projection_pack_options_invalid", message);
}
