import {
  isAccessibilityCaptionLine,
  isProjectionStageLine,
} from "@lanternquill/projection-core/captions/stage-direction";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import {
  SHOW_PACKAGE_QLAB_CUES_PATH,
  SHOW_PACKAGE_QLAB_SOURCE_PATH,
  type ShowPackageCueV1,
  type ShowPackageQlabSourceV1,
  ShowPackageQlabSourceV1Schema,
} from "@lanternquill/projection-core/show-package/documents";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { isSameJson } from "@lanternquill/projection-core/validation/json-values";
import { QLAB_DOZ_SYNC_MAX_TARGET_INDEX } from "@lanternquill/runtime-client/qlab/control-map";
import {
  buildQlabProjectionManifest,
  buildQlabProjectionRows,
  type QlabProjectionPackInput,
} from "@lanternquill/runtime-client/qlab/pack-builder";
import {
  type QlabProjectionCueRow,
  QlabProjectionPackManifestSchema,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import { buildDefaultQlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/pack-options";
import { parseJson } from "./package-document";
import { ShowPackageVerificationError } from "./show-package-verification-error";

/** Reads the script for QLab. Throws unless every line matches the signed projection cues. */
export function readQlabSource(
  bytes: Uint8Array,
  cues: readonly ShowPackageCueV1[],
): ShowPackageQlabSourceV1 {
  const document = parseJson(bytes, SHOW_PACKAGE_QLAB_SOURCE_PATH);
  const parsed = ShowPackageQlabSourceV1Schema.safeParse(document);
  if (!parsed.success) throw contractError("The signed QLab source is invalid.");
  const { script } = parsed.data;
  if (script.lines.length !== cues.length) {
    throw contractError("QLab source cue count differs from projection.");
  }
  const agrees = cues.every((cue, index) => {
    const line = script.lines[index];
    return line && script.masterLang === cue.sourceLanguage && isSameLine(line, cue);
  });
  if (!agrees) throw contractError("QLab source differs from the signed projection cues.");
  return parsed.data;
}

type QlabSourceLine = ShowPackageQlabSourceV1["script"]["lines"][number];

function isSameLine(line: QlabSourceLine, cue: ShowPackageCueV1): boolean {
  const kind = kindOf(line);
  return (
    line.id === cue.lineId &&
    kind === cue.kind &&
    (kind === "other" || line.role === cue.roleLabel) &&
    isSameJson(line.translations, cue.texts)
  );
}

function kindOf(line: QlabSourceLine): ShowPackageCueV1["kind"] {
  if (isProjectionStageLine(line)) return "stage_direction";
  return isAccessibilityCaptionLine(line) ? "other" : "dialogue";
}

/**
 * Reads the prepared QLab cues and returns their JSON. Throws unless they are exactly those that this program would
 * create from the signed script.
 */
export function readPreparedQlab(
  bytes: Uint8Array,
  manifest: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1 | undefined,
): Uint8Array {
  if (qlabSource && isOwnText(bytes, manifest, qlabSource)) return bytes;

  const document = parseJson(bytes, SHOW_PACKAGE_QLAB_CUES_PATH);
  const parsed = QlabProjectionPackManifestSchema.safeParse(document);
  if (!parsed.success) throw contractError("The prepared QLab cues are invalid.");
  const prepared = parsed.data;
  const { source } = manifest;
  const { show } = prepared;
  if (
    !qlabSource ||
    show.jobId !== source.jobId ||
    show.showId !== source.showId ||
    show.sourceRevisionId !== source.revisionId
  ) {
    throw contractError("The prepared QLab cues belong to another show revision.");
  }
  if (!isSameJson(prepared, buildQlabProjectionManifest(packInput(manifest, qlabSource)))) {
    throw contractError("The prepared QLab cues differ from their signed source.");
  }
  return Buffer.from(JSON.stringify(prepared));
}

const ROWS = '"rows":[';
/** In characters. With shorter texts, a cue never exceeds a limit of its schema. */
const SHORT_TEXT_LENGTH = 256;

/**
 * A fast check that succeeds for nearly every show: whether the document is identical to the one that this program
 * would write. Parsing and validating thousands of cues takes several times as long. For an identical document, only
 * the length of its texts still has to be checked.
 */
function isOwnText(
  bytes: Uint8Array,
  manifest: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1,
): boolean {
  if (qlabSource.script.lines.length > QLAB_DOZ_SYNC_MAX_TARGET_INDEX) return false;
  const document = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  // Canonical JSON has only one spelling, so each row can be compared as text. Quotation marks within a text are
  // escaped, so this search only finds the member itself.
  const rowsStart = document.indexOf(ROWS) + ROWS.length;
  let rowsEnd = rowsStart;
  let isSame = true;
  const longRows: QlabProjectionCueRow[] = [];
  const own = buildQlabProjectionRows(packInput(manifest, qlabSource), (row) => {
    if (!isSame) return;
    const json = temporaryBytesOf(`${rowsEnd > rowsStart ? "," : ""}${JSON.stringify(row)}`);
    isSame = json.equals(document.subarray(rowsEnd, rowsEnd + json.length));
    rowsEnd += json.length;
    // Checks the original texts, because the row's own text has merged spaces and may be shorter.
    const texts = [row.speaker ?? "", ...Object.values(row.textByLanguage)];
    if (texts.some(({ length }) => length > SHORT_TEXT_LENGTH)) longRows.push(row);
  });
  if (!isSame) return false;
  const allButRows = Buffer.concat([document.subarray(0, rowsStart), document.subarray(rowsEnd)]);
  return (
    allButRows.equals(Buffer.from(canonicalizeJson(own))) &&
    QlabProjectionPackManifestSchema.safeParse({ ...own, rows: longRows }).success
  );
}

const scratch = Buffer.allocUnsafe(64 * 1024);
const MOST_BYTES_OF_CHARACTER = 3;

/** UTF-8 bytes of `text`. Reuses one buffer for speed, so the result is only valid until the next call. */
function temporaryBytesOf(text: string): Buffer {
  if (text.length * MOST_BYTES_OF_CHARACTER > scratch.length) return Buffer.from(text);
  return scratch.subarray(0, scratch.write(text));
}

function packInput(
  { source, createdAt }: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1,
): QlabProjectionPackInput {
  return {
    payload: qlabSource,
    title: qlabSource.title,
    showId: source.showId,
    jobId: source.jobId,
    sourceRevisionId: source.revisionId,
    generatedAt: createdAt,
    includeDozSync: true,
    allowEmptyRows: true,
    options: buildDefaultQlabAuthoringOptions(qlabSource.script.masterLang),
  };
}

function contractError(message: string): ShowPackageVerificationError {
  return new ShowPackageVerificationError("package_contract_invalid", message);
}
