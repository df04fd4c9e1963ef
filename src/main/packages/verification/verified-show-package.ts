import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type {
  ShowPackageCuesV1,
  ShowPackageProfilesV1,
  ShowPackageQlabSourceV1,
} from "@lanternquill/projection-core/show-package/documents";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import type { QlabProjectionPackManifest } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { parseJson } from "./package-document";

/** A show that was signed with a trusted key and may run on this computer. */
export type VerifiedShowPackage = {
  /** Checksum of the whole archive as received, in hexadecimal. */
  readonly archiveSha256: string;
  readonly manifest: ShowPackageManifestV1;
  readonly cues: ShowPackageCuesV1;
  readonly profiles: ShowPackageProfilesV1;
  readonly payload: ProjectionPayload;
  /** One preset for each profile, in the same order. */
  readonly presets: readonly ProjectionPreset[];
  readonly qlabSource?: ShowPackageQlabSourceV1;
  readonly qlabPrepared?: QlabProjectionPackManifest;
};

type QlabDocumentName = "qlabSource" | "qlabPrepared";

/** A verified show whose QLab documents aren't parsed yet. */
export type ProvenShowPackage = Omit<VerifiedShowPackage, QlabDocumentName> & {
  /** As JSON in UTF-8. They are larger than all the rest, and many shows run without QLab. */
  readonly qlabDocuments: Readonly<Partial<Record<QlabDocumentName, Uint8Array>>>;
};

/** Adds the QLab documents as properties that are parsed when they are first read. */
export function withQlabDocuments({ qlabDocuments, ...verified }: ProvenShowPackage): VerifiedShowPackage {
  for (const [name, json] of Object.entries(qlabDocuments)) {
    const property = { enumerable: true, configurable: true };
    Object.defineProperty(verified, name, {
      ...property,
      get() {
        const value = parseJson(Buffer.from(json), name);
        Object.defineProperty(verified, name, { ...property, value });
        return value;
      },
    });
  }
  return verified;
}

/** The data for deciding which of two packages is newer, even if neither may run any more. */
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
