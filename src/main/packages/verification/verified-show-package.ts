import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type {
  ShowPackageCuesV1,
  ShowPackageProfilesV1,
  ShowPackageQlabSourceV1,
} from "@lanternquill/projection-core/show-package/documents";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import type { QlabProjectionPackManifest } from "@lanternquill/runtime-client/qlab/pack-manifest";

/** A show that a trusted key has signed, and that this station may run. */
export type VerifiedShowPackage = {
  /** Of the whole archive as received, in hexadecimal. */
  readonly archiveSha256: string;
  readonly manifest: ShowPackageManifestV1;
  readonly cues: ShowPackageCuesV1;
  readonly profiles: ShowPackageProfilesV1;
  readonly payload: ProjectionPayload;
  /** One for each profile, in their order. */
  readonly presets: readonly ProjectionPreset[];
  readonly qlabSource?: ShowPackageQlabSourceV1;
  readonly qlabPrepared?: QlabProjectionPackManifest;
};

/** What is enough to tell which of two packages is the newer one, also when neither may run any more. */
export type ShowPackageOrdering = {
  readonly packageId: string;
  readonly source: ShowPackageManifestV1["source"];
  readonly createdAt: string;
  readonly comparison: Pick<VerifiedShowPackage, "manifest" | "cues" | "profiles" | "presets">;
};

export function orderingOf({
  manifest,
  cues,
  profiles,
  presets,
}: ShowPackageOrdering["comparison"]): ShowPackageOrdering {
  const { packageId, source, createdAt } = manifest;
  return { packageId, source, createdAt, comparison: { manifest, cues, profiles, presets } };
}
