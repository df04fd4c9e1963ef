/*
 * Turns a show package and formatting options into the manifest of QLab cues that the rest of the
 * authoring works with, and picks the selected rows from it. The manifest comes from the package
 * itself for default options, from a cache of one entry if the options repeat, and is built
 * otherwise. The choice of the default Stage is put on top as a copy, so the shared manifests stay
 * as they are.
 */
import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import {
  buildQlabProjectionManifest,
  type QlabProjectionPackInput,
} from "@lanternquill/runtime-client/qlab/pack-builder";
import { QlabProjectionPackError } from "@lanternquill/runtime-client/qlab/pack-error";
import {
  type QlabProjectionCueRow,
  type QlabProjectionPackManifest,
  QlabProjectionPackManifestSchema,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import { buildDefaultQlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/pack-options";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "../placement/authoring-failure";
import { validateSelectedRows } from "../placement/selected-rows";
import { stableJson } from "../placement/stable-json";

/** All captions of a show as QLab cues, and the selected ones in the order of the show. */
export type QlabLocalExport = {
  readonly packageId: string;
  readonly projectId: string;
  readonly showId: string;
  readonly jobId: string;
  readonly sourceRevisionId: string;
  readonly manifest: QlabProjectionPackManifest;
  readonly selectedRows: readonly QlabProjectionCueRow[];
};

export class LocalExports {
  /** The last export with other than the default options. Formatting a show of a thousand lines takes a moment. */
  #formatted: {
    readonly active: ImportedPackage;
    readonly key: string;
    readonly manifest: QlabProjectionPackManifest;
  } | null = null;

  /**
   * Drops the package along with the manifest, since the cache entry refers to both.
   */
  clear(): void {
    this.#formatted = null;
  }

  buildLocalExport(
    active: ImportedPackage,
    options: QlabAuthoringOptions,
    keys: readonly string[] = [],
  ): QlabLocalExport {
    const { packageId, source } = active.verified.manifest;
    const { projectId, showId, jobId, revisionId: sourceRevisionId } = source;
    const manifest = withDefaultStage(this.#manifestFor(active, options), options.useDefaultStage);
    // No keys means that no rows are selected, not that all are. Callers that need just the
    // manifest can leave them out.
    const selectedRows = keys.length > 0 ? validateSelectedRows(active, manifest, keys) : [];
    return { packageId, projectId, showId, jobId, sourceRevisionId, manifest, selectedRows };
  }

  #manifestFor(active: ImportedPackage, options: QlabAuthoringOptions): QlabProjectionPackManifest {
    const { qlabSource, qlabPrepared, manifest } = active.verified;
    if (!qlabSource || !qlabPrepared) {
      throw new AuthoringFailure("sync_required", "Sync this show once to prepare QLab cues on this Mac.");
    }
    // Options are compared as stable JSON, so an equal set in a new object still finds the cached
    // manifest.
    const key = stableJson(options);
    const usualOptions = buildDefaultQlabAuthoringOptions(qlabSource.script.masterLang);
    // Empty options count as the default ones. This path leaves the cache alone, so a glance at
    // the defaults doesn't discard a formatted manifest.
    if (Object.keys(options).length === 0 || key === stableJson(usualOptions)) return qlabPrepared;
    // The package is compared as an object, so one that was opened again is formatted again even
    // with the same options.
    if (this.#formatted?.active === active && this.#formatted.key === key) return this.#formatted.manifest;
    const { showId, jobId, revisionId } = manifest.source;
    const built = buildManifest({
      payload: qlabSource,
      title: qlabSource.title,
      showId,
      jobId,
      sourceRevisionId: revisionId,
      generatedAt: manifest.createdAt,
      options,
      includeDozSync: true,
      allowEmptyRows: true,
    });
    // The entry is replaced only after the schema has accepted the manifest. If parsing throws,
    // the earlier entry remains.
    this.#formatted = { active, key, manifest: QlabProjectionPackManifestSchema.parse(built) };
    return this.#formatted.manifest;
  }
}

/** The options are the only part of the input that can be invalid, because the show package is verified. */
function buildManifest(input: QlabProjectionPackInput): QlabProjectionPackManifest {
  try {
    return buildQlabProjectionManifest(input);
  } catch (error) {
    if (!(error instanceof QlabProjectionPackError)) throw error;
    // Errors with another code are passed on unchanged, because they don't come from the
    // operator's choice of options.
    if (error.code !== "qlab_projection_pack_options_invalid") throw error;
    throw new AuthoringFailure("failed", error.message, error, "languages_overlap");
  }
}

function withDefaultStage(
  manifest: QlabProjectionPackManifest,
  useDefaultStage: boolean | undefined,
): QlabProjectionPackManifest {
  // Only undefined leaves the rows alone. False is a choice too and overwrites the value in each
  // row.
  if (useDefaultStage === undefined) return manifest;
  // Copies each level that it changes, because the manifest may be the cached one or the package's
  // own. A row with two outputs gets the value three times: once for itself and once for each
  // output.
  return {
    ...manifest,
    rows: manifest.rows.map((row) => ({
      ...row,
      qlab: { ...row.qlab, useDefaultStage },
      projectionOutputs: row.projectionOutputs.map((output) => ({
        ...output,
        qlab: { ...output.qlab, useDefaultStage },
      })),
    })),
  };
}
