/*
 * Builds one record from two manifests, the one of the imported package and the one of a QLab
 * export. The package gives the package, project, show, job and revision ids, and the export gives
 * the payload checksum, the revision label and both identity keys. The result is a plain copy of
 * these values, so it keeps no link to either manifest.
 */
import type { QlabProjectionPackManifest } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "../placement/authoring-failure";

/** The show and revision from which QLab's cues were made. GOs from QLab are checked against it. */
export type QlabSourceIdentity = {
  readonly packageId: string;
  readonly projectId: string;
  readonly showId: string;
  readonly jobId: string;
  readonly sourceRevisionId: string;
  readonly sourcePayloadChecksum: string;
  readonly revisionLabel: string;
  readonly sourceIdentityKey: string;
  readonly sourceIdentityKeyV2: string;
};

export function sourceIdentityFromManifest(
  { verified }: ImportedPackage,
  { show, qlabImport, dozSync }: QlabProjectionPackManifest,
): QlabSourceIdentity {
  const { packageId, source } = verified.manifest;
  const { sourceIdentityKey, sourceIdentityKeyV2 } = dozSync;
  const { sourcePayloadChecksum } = show;
  const { revisionLabel } = qlabImport;
  // An empty string counts as missing here, just like an absent value. Whoever receives an
  // identity can therefore compare these four values without testing them first.
  if (!sourceIdentityKey || !sourceIdentityKeyV2 || !sourcePayloadChecksum || !revisionLabel) {
    throw new AuthoringFailure(
      "source_changed",
      "The current export is missing its verified QLab cue identity.",
    );
  }
  return {
    packageId,
    projectId: source.projectId,
    showId: source.showId,
    jobId: source.jobId,
    sourceRevisionId: source.revisionId,
    sourcePayloadChecksum,
    revisionLabel,
    sourceIdentityKey,
    sourceIdentityKeyV2,
  };
}
