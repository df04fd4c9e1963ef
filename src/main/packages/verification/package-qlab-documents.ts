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
import { isSameJson } from "@lanternquill/projection-core/show-package/json-values";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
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

/** The script for QLab, which must say line by line what the projection will show. */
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

/** The prepared cues, which must be exactly what this station would make of the signed script. Gives their JSON. */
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
/** Characters. A cue with shorter texts keeps every bound of its record. */
const SHORT_TEXT_LENGTH = 256;

/**
 * The short way for nearly every show: whether the document is, byte for byte, what the station itself would write.
 * To read thousands of cues and test them by their schema takes several times as long, and what the station makes can
 * break the schema in the length of a text alone.
 */
function isOwnText(
  bytes: Uint8Array,
  manifest: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1,
): boolean {
  if (qlabSource.script.lines.length > QLAB_DOZ_SYNC_MAX_TARGET_INDEX) return false;
  const document = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  // Quotation marks within a text are escaped, so this is the member itself.
  const rowsStart = document.indexOf(ROWS) + ROWS.length;
  let rowsEnd = rowsStart;
  let isSame = true;
  const longRows: QlabProjectionCueRow[] = [];
  const own = buildQlabProjectionRows(packInput(manifest, qlabSource), (row) => {
    if (!isSame) return;
    const json = briefBytesOf(`${rowsEnd > rowsStart ? "," : ""}${JSON.stringify(row)}`);
    isSame = json.equals(document.subarray(rowsEnd, rowsEnd + json.length));
    rowsEnd += json.length;
    // Not by the row's own text: it has lost the spaces in a row that the script's texts still have.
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

/** In UTF-8, until the next call: to make a buffer for each text takes longer than to fill it. */
function briefBytesOf(text: string): Buffer {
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
