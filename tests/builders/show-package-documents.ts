/*
 * Makes the four documents of a show package as plain objects that refer to each other by id, so a
 * test can use them together or change one field. Digests, byte lengths and the signature are
 * fixed and not computed from the documents. The default preset is copied only at its top level
 * and the default setup is passed on as it is, so a test must not change their contents in place.
 */
import { DEFAULT_PROJECTION_SETUP_STATE } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type {
  ShowPackageCuesV1,
  ShowPackageProfilesV1,
} from "@lanternquill/projection-core/show-package/documents";
import type {
  ShowPackageManifestV1,
  ShowPackageSignatureV1,
} from "@lanternquill/projection-core/show-package/manifest";

export type ShowPackageDocuments = {
  readonly manifest: ShowPackageManifestV1;
  readonly signature: ShowPackageSignatureV1;
  readonly cues: ShowPackageCuesV1;
  readonly profiles: ShowPackageProfilesV1;
};

/**
 * Has 64 digits, the length of a SHA-256 digest in hex. Both entries and the signature use it, so
 * a digest doesn't tell the documents apart.
 */
const DIGEST = "0".repeat(64);

/** Documents of a valid package with two cues in English and German for one output. */
export function showPackageDocuments(): ShowPackageDocuments {
  // Several values must change together: `cueCount` and the number of cues, the revision id in the
  // manifest and in each cue, the two key ids, and the preset id `stalls` with the output's
  // `profileId`. Cues are numbered by their place in the list: the first has sequence 0, `line-0`
  // and cue number "1".
  return {
    manifest: {
      kind: "lanternquill.show-package",
      schemaVersion: 1,
      packageId: "5f0c2a44-8a0b-4c39-9d6a-2b9c3a7f1e10",
      source: {
        tenantId: "0b8f6f0e-3c57-4f5b-8f43-5f2d7a9e6c21",
        projectId: "7a1d4c9b-62e8-4b07-a3f5-90c1de84b532",
        showId: "hamlet",
        jobId: "c4e7b1a0-95d3-4e6f-b8a2-1f6c0d3e7a43",
        revisionId: "revision-7",
      },
      createdAt: "2030-03-01T12:00:00.000Z",
      notAfter: "2030-04-01T12:00:00.000Z",
      minimumDodazezevVersion: "1.0.0",
      contracts: {
        renderer: "projection-renderer/v1",
        command: "projection-command/v1",
        profile: "projection-profile/v1",
      },
      languages: ["en", "de"],
      cueCount: 2,
      capabilities: { multipleOutputs: false, roleLabels: true, stageDirections: true },
      signingKeyId: "theatre-2030",
      entries: ["cues.json", "profiles.json"].map((path) => ({
        path,
        mediaType: "application/json",
        byteLength: 2,
        sha256: DIGEST,
      })),
    },
    signature: {
      schemaVersion: 1,
      algorithm: "Ed25519",
      keyId: "theatre-2030",
      manifestSha256: DIGEST,
      signature: "A".repeat(86),
    },
    cues: {
      kind: "lanternquill.show-package.cues",
      schemaVersion: 1,
      cues: [
        { en: "Who's there?", de: "Wer da?" },
        { en: "Nay, answer me.", de: "Nein, mir antwortet." },
      ].map((texts, sequence) => ({
        lineId: `line-${sequence}`,
        sequence,
        cueNumber: `${sequence + 1}`,
        sourceRevisionId: "revision-7",
        sourceLanguage: "en",
        texts,
        roleLabel: "Bernardo",
        kind: "dialogue",
      })),
    },
    profiles: {
      kind: "lanternquill.show-package.profiles",
      schemaVersion: 1,
      profiles: [
        { preset: { ...DEFAULT_PROJECTION_PRESET, id: "stalls" }, setup: DEFAULT_PROJECTION_SETUP_STATE },
      ],
      outputs: [
        {
          outputId: "main",
          profileId: "stalls",
          language: "de",
          secondaryLanguage: null,
          expectedDisplayId: null,
        },
      ],
    },
  };
}
