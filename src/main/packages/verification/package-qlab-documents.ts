import {
  isAccessibilityCaptionLine,
  isProjectionStageLine,
} from "@lanternquill/projection-core/captions/stage-direction";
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
import { buildQlabProjectionManifest } from "@lanternquill/runtime-client/qlab/pack-builder";
import {
  type QlabProjectionPackManifest,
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

/** The prepared cues, which must be exactly what this station would make of the signed script. */
export function readPreparedQlab(
  bytes: Uint8Array,
  manifest: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1 | undefined,
): QlabProjectionPackManifest {
  const document = parseJson(bytes, SHOW_PACKAGE_QLAB_CUES_PATH);
  const own = qlabSource && recognizeOwnCues(document, manifest, qlabSource);
  if (own) {
    knownJson.set(own, bytes);
    return own;
  }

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
  if (!isSameJson(prepared, makeQlabCues(manifest, qlabSource))) {
    throw contractError("The prepared QLab cues differ from their signed source.");
  }
  return prepared;
}

/** What the package itself says in the same words. */
const knownJson = new WeakMap<object, Uint8Array>();

/** The JSON of a document in UTF-8. The prepared cues of a long show are not written anew, since they are 20 MB. */
export function qlabDocumentJson(document: ShowPackageQlabSourceV1 | QlabProjectionPackManifest): Uint8Array {
  return knownJson.get(document) ?? Buffer.from(JSON.stringify(document));
}

/** Characters. A cue with shorter texts keeps every bound of its record. */
const SHORT_TEXT_LENGTH = 256;

/**
 * The short way for nearly every show. To read thousands of cues by their schema takes longer than to make them, and
 * what the station makes can break it in the length of a text alone. Null when the long way has to tell.
 */
function recognizeOwnCues(
  document: unknown,
  manifest: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1,
): QlabProjectionPackManifest | null {
  if (qlabSource.script.lines.length > QLAB_DOZ_SYNC_MAX_TARGET_INDEX) return null;
  const own = makeQlabCues(manifest, qlabSource);
  if (!isSameJson(document, own)) return null;
  const rows = own.rows.filter(
    ({ speaker, text }) => text.length > SHORT_TEXT_LENGTH || (speaker?.length ?? 0) > SHORT_TEXT_LENGTH,
  );
  return QlabProjectionPackManifestSchema.safeParse({ ...own, rows }).success ? own : null;
}

function makeQlabCues(
  { source, createdAt }: ShowPackageManifestV1,
  qlabSource: ShowPackageQlabSourceV1,
): QlabProjectionPackManifest {
  return buildQlabProjectionManifest({
    payload: qlabSource,
    title: qlabSource.title,
    showId: source.showId,
    jobId: source.jobId,
    sourceRevisionId: source.revisionId,
    generatedAt: createdAt,
    includeDozSync: true,
    allowEmptyRows: true,
    options: buildDefaultQlabAuthoringOptions(qlabSource.script.masterLang),
  });
}

function contractError(message: string): ShowPackageVerificationError {
  return new ShowPackageVerificationError("package_contract_invalid", message);
}
