/*
 * Builds a complete show package in memory as a zip archive. The content files come first, then a
 * manifest with the length and SHA-256 of each of them, then an Ed25519 signature over the
 * manifest's bytes. The order is forced, since each step needs the finished bytes of the one
 * before: a changed content file makes the manifest wrong, and a changed manifest makes the
 * signature wrong. The steps are exported one by one, so that a caller can also put together a
 * package from files or manifest bytes of its own.
 */
import { createHash, type KeyObject, sign } from "node:crypto";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import {
  SHOW_PACKAGE_QLAB_CUES_PATH,
  SHOW_PACKAGE_QLAB_SOURCE_PATH,
  type ShowPackageCuesV1,
  type ShowPackageCueV1,
  type ShowPackageProfilesV1,
  type ShowPackageQlabSourceV1,
  ShowPackageQlabSourceV1Schema,
} from "@lanternquill/projection-core/show-package/documents";
import type {
  ShowPackageManifestV1,
  ShowPackageSignatureV1,
} from "@lanternquill/projection-core/show-package/manifest";
import { buildQlabProjectionManifest } from "@lanternquill/runtime-client/qlab/pack-builder";
import { buildDefaultQlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/pack-options";
import type { SigningKey } from "./signing-key";
import { writeZip, type ZipFile } from "./write-zip";

/**
 * What a caller gives for each cue. The position, the source revision and the source language are
 * absent because cuesOf derives them from the whole description.
 */
export type ShowLine = Pick<ShowPackageCueV1, "lineId" | "cueNumber" | "kind" | "roleLabel" | "texts">;

/**
 * Input for all documents of a package. The picked fields go into the manifest unchanged. Values
 * that can be computed, such as the cue count, the capabilities and the file hashes, are not part
 * of it, so they cannot contradict the lines and outputs.
 */
export type ShowDescription = Pick<
  ShowPackageManifestV1,
  "packageId" | "source" | "createdAt" | "notAfter" | "minimumDodazezevVersion"
> & {
  /**
   * Goes into the QLab documents but not into the manifest, so a package without QLab documents
   * does not contain it.
   */
  readonly title: string;
  /** The first language is the one in which the script was written. */
  readonly languages: readonly [string, ...string[]];
  /**
   * The order of the array is the order of the show: the index of a line becomes its sequence in
   * cues.json.
   */
  readonly lines: readonly ShowLine[];
  /**
   * Stored in profiles.json together with the outputs.
   */
  readonly profiles: ShowPackageProfilesV1["profiles"];
  /**
   * The number of outputs also decides the manifest's multipleOutputs capability, which is true
   * from two outputs on.
   */
  readonly outputs: ShowPackageProfilesV1["outputs"];
  /** QLab's documents need a revision id of 64 hexadecimal digits. */
  readonly hasQlabDocuments: boolean;
  /** Further files. Their paths begin with "assets/". */
  readonly assets?: readonly ZipFile[];
};

/** Writes a show package as the service publishes it. */
export function makeShowPackage(description: ShowDescription, signingKey: SigningKey): Uint8Array {
  // The description is used twice: once for the content files and once for the manifest, whose cue
  // count and capabilities come from the description and not from the files.
  return writeZip(signFiles(description, contentFiles(description), signingKey));
}

/** Adds the manifest, which lists the given files, and its signature. */
export function signFiles(
  description: ShowDescription,
  files: readonly ZipFile[],
  { keyId, privateKey }: SigningKey,
): readonly ZipFile[] {
  // The hashes are taken from the files' bytes at this moment. The same byte arrays must go into
  // the archive unchanged, or the manifest no longer matches them.
  const manifest = jsonFile("manifest.json", manifestOf(description, files, keyId));
  // The signature is made from the very bytes that are stored as manifest.json, so there is no
  // second serialization that could differ. The manifest lists neither itself nor signature.json,
  // since both depend on its finished content.
  return [manifest, signatureFile(manifest.bytes, keyId, privateKey), ...files];
}

/**
 * Signs whatever bytes it gets, without looking into them. The key id appears here and as
 * signingKeyId in the manifest; signFiles keeps both equal by passing the same value to each.
 */
export function signatureFile(manifest: Uint8Array, keyId: string, privateKey: KeyObject): ZipFile {
  // The digest argument of sign is null because Ed25519 does its own hashing and takes the message
  // itself. The 64 bytes of such a signature become 86 characters in base64url, without padding.
  // The separate hash is that of the same manifest bytes.
  const signature: ShowPackageSignatureV1 = {
    schemaVersion: 1,
    algorithm: "Ed25519",
    keyId,
    manifestSha256: sha256(manifest),
    signature: sign(null, manifest, privateKey).toString("base64url"),
  };
  return jsonFile("signature.json", signature);
}

/** Returns all files except the manifest and its signature. */
export function contentFiles(description: ShowDescription): readonly ZipFile[] {
  // A description without assets counts as one with an empty list, so the spread below adds
  // nothing.
  const { profiles, outputs, hasQlabDocuments, assets = [] } = description;
  const profilesDocument: ShowPackageProfilesV1 = {
    kind: "lanternquill.show-package.profiles",
    schemaVersion: 1,
    profiles,
    outputs,
  };
  // Sorting fixes the order of the archive and of the manifest's entries, whatever the order of
  // the assets. The locale is given so that the computer's own language has no influence. An asset
  // "assets/a.bin" comes before cues.json, and that before profiles.json. The array is new, so the
  // caller's list of assets keeps its order. Paths that occur twice are not merged: both files
  // stay.
  return [
    jsonFile("cues.json", cuesOf(description)),
    jsonFile("profiles.json", profilesDocument),
    ...(hasQlabDocuments ? qlabFiles(description) : []),
    ...assets,
  ].sort((a, b) => a.path.localeCompare(b.path, "en-US"));
}

/**
 * Copies the identity and dates of the show and derives the rest. The entries keep the order of
 * the given files.
 */
function manifestOf(
  description: ShowDescription,
  files: readonly ZipFile[],
  signingKeyId: string,
): ShowPackageManifestV1 {
  const { packageId, source, createdAt, notAfter, minimumDodazezevVersion, languages } = description;
  const { lines, outputs } = description;
  // The capabilities describe what the show really contains. With the first two lines of the
  // sample scene, both spoken, stageDirections is false; the third line is a stage direction and
  // makes it true. One line with a role is enough for roleLabels. The media type depends on the
  // end of the path alone, in lower case: anything that does not end in ".json" is listed as
  // application/octet-stream.
  return {
    kind: "lanternquill.show-package",
    schemaVersion: 1,
    packageId,
    source,
    createdAt,
    notAfter,
    minimumDodazezevVersion,
    contracts: {
      renderer: "projection-renderer/v1",
      command: "projection-command/v1",
      profile: "projection-profile/v1",
    },
    languages: [...languages],
    cueCount: lines.length,
    capabilities: {
      multipleOutputs: outputs.length > 1,
      roleLabels: lines.some(({ roleLabel }) => roleLabel !== null),
      stageDirections: lines.some(({ kind }) => kind === "stage_direction"),
    },
    signingKeyId,
    entries: files.map(({ path, bytes }) => ({
      path,
      mediaType: path.endsWith(".json") ? "application/json" : "application/octet-stream",
      byteLength: bytes.byteLength,
      sha256: sha256(bytes),
    })),
  };
}

/**
 * Completes the lines with the values that they share and with their position.
 */
function cuesOf({ lines, languages, source }: ShowDescription): ShowPackageCuesV1 {
  // The sequence counts from 0, whereas the cue number is text that the description chooses: the
  // first line of the sample show has sequence 0 and cue number "1". The derived fields come after
  // the spread, so they win over fields of the same name in a line.
  return {
    kind: "lanternquill.show-package.cues",
    schemaVersion: 1,
    cues: lines.map((line, sequence) => ({
      ...line,
      sequence,
      sourceRevisionId: source.revisionId,
      sourceLanguage: languages[0],
    })),
  };
}

/**
 * Being a Record over all kinds, this table stops compiling when a kind is added without a line
 * type for QLab.
 */
const QLAB_LINE_TYPES: Readonly<Record<ShowLine["kind"], string>> = {
  dialogue: "Dialogue",
  stage_direction: "Stage Direction",
  other: "Accessibility Caption",
};

/**
 * Makes two documents that belong together: the script in the form of QLab's source, and the cues
 * that the pack builder prepares from it. Both use the same title, languages and lines.
 */
function qlabFiles({
  title,
  languages,
  lines,
  source: { showId, jobId, revisionId },
  createdAt,
}: ShowDescription): readonly ZipFile[] {
  // The tuple type of languages guarantees a first element, so this is a string even under strict
  // index checks.
  const [masterLang] = languages;
  // The same lines as in cues.json under other names: lineId becomes id, cueNumber becomes seq and
  // texts becomes translations. The kind is replaced by its line type, so "other" becomes
  // "Accessibility Caption".
  const script: ShowPackageQlabSourceV1 = {
    kind: "lanternquill.show-package.qlab-source",
    schemaVersion: 1,
    title,
    script: {
      masterLang,
      includeLanguages: [...languages],
      lines: lines.map(({ lineId, cueNumber, roleLabel, kind, texts }) => ({
        id: lineId,
        seq: cueNumber,
        role: roleLabel,
        type: QLAB_LINE_TYPES[kind],
        translations: texts,
      })),
    },
  };
  // Serialized before the cues are prepared, because the builder below gets what is read back from
  // these bytes and not the object above.
  const sourceFile = jsonFile(SHOW_PACKAGE_QLAB_SOURCE_PATH, script);
  // The time of generation is the creation time from the description and not the clock, so
  // preparing the same description again passes the same time.
  const prepared = buildQlabProjectionManifest({
    // Parsed as stations do it, because the order of the languages within a line matters.
    payload: ShowPackageQlabSourceV1Schema.parse(JSON.parse(Buffer.from(sourceFile.bytes).toString())),
    title,
    showId,
    jobId,
    sourceRevisionId: revisionId,
    generatedAt: createdAt,
    includeDozSync: true,
    allowEmptyRows: true,
    options: buildDefaultQlabAuthoringOptions(masterLang),
  });
  // Both files are returned as content, so they get entries in the manifest like all others.
  return [sourceFile, jsonFile(SHOW_PACKAGE_QLAB_CUES_PATH, prepared)];
}

/**
 * The one place where documents become bytes. Hashing, signing and storing all work on its result,
 * so they cannot disagree about the formatting.
 */
function jsonFile(path: string, document: unknown): ZipFile {
  // Buffer.from encodes text as UTF-8, so the byteLength in the manifest is a count of bytes and
  // not of characters: "ü" counts as 2 and a Japanese kana as 3.
  return { path, bytes: Buffer.from(canonicalizeJson(document)) };
}

/**
 * Returns 64 lower-case hexadecimal digits. The manifest's entries and the manifest hash in the
 * signature document share this form.
 */
function sha256(bytes: Uint8Array): string {
  return createHash("sha256").update(bytes).digest("hex");
}
