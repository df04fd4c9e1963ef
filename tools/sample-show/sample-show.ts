/*
 * Describes a sample show as plain data, without writing or signing anything. The scene supplies
 * the lines, the table of outputs supplies both the outputs and their profiles, and the revision
 * number supplies the ids. Apart from the creation time, which defaults to the clock, equal
 * options give an equal description. The result is the input of makeShowPackage.
 */
import { createHash } from "node:crypto";
import { DEFAULT_PROJECTION_SETUP_STATE } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import { QLAB_DOZ_SYNC_MAX_TARGET_INDEX } from "@lanternquill/runtime-client/qlab/control-map";
import type { ShowDescription, ShowLine } from "./make-show-package";
import { SCENE, SCENE_TITLE, type SceneLine } from "./scene";

/**
 * All options may be left out, and so may the whole object.
 */
export type SampleShowOptions = {
  /** ms since 1970 */
  readonly createdAt?: number;
  /**
   * Counted from createdAt and not from now. With 0 the show ends at the moment of its creation,
   * and an old createdAt gives a show that has already expired.
   */
  readonly validDays?: number;
  /** Each number gives another package of the same show. */
  readonly revision?: number;
  /** The scene is shortened or repeated to this length. */
  readonly cueCount?: number;
};

/**
 * 86,400,000 ms. With createdAt 0 and the default of 365 days, notAfter is
 * 1971-01-01T00:00:00.000Z.
 */
const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * The first one becomes the source language of the cues and the master language for QLab, so
 * English must stay in front. Each entry of the scene has a text for all four; a further language
 * needs one in each entry too.
 */
const LANGUAGES = ["en", "de", "ja", "ar"] as const;

/**
 * Outputs and profiles are both made from this table, which keeps them in pairs. German is in the
 * package, but no output shows it at first.
 */
const OUTPUTS = [
  { outputId: "main", name: "Stage", language: "en" },
  { outputId: "screen-b", name: "Left balcony", language: "ja" },
  { outputId: "screen-c", name: "Right balcony", language: "ar" },
] as const;

/** Describes a short scene in four languages on three outputs. Tests change the description as they need it. */
export function sampleShow({
  createdAt = Date.now(),
  validDays = 365,
  revision = 1,
  cueCount = SCENE.length,
}: SampleShowOptions = {}): ShowDescription {
  // The hash turns a small number into the 64 hexadecimal digits that the QLab documents need.
  // Revision 1 always gives the same id, and revision 2 another.
  const revisionId = createHash("sha256").update(`earnest ${revision}`).digest("hex");
  // The package id is made of the first 32 digits of the revision id, grouped 8-4-4-4-12 like a
  // UUID, and the other 32 are dropped. It therefore changes with the revision, while the show id
  // stays the same. The profileId of each output must equal the preset id that profileOf forms.
  // QLab documents are left out when there are more cues than the indexes from 0 to the maximum
  // can number.
  return {
    title: SCENE_TITLE,
    packageId: revisionId.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, "$1-$2-$3-$4-$5"),
    source: {
      tenantId: "3d0f4a52-1c7e-4b86-9a35-6e2b8f90c714",
      projectId: "9b6c1e08-57d2-4f3a-8e41-0ad7c35f62b9",
      showId: "earnest",
      jobId: "e17a9d34-80b5-4c6f-b2f8-5c94d60a1b73",
      revisionId,
    },
    createdAt: new Date(createdAt).toISOString(),
    notAfter: new Date(createdAt + validDays * DAY_MS).toISOString(),
    minimumDodazezevVersion: "1.0.0",
    languages: LANGUAGES,
    lines: Array.from({ length: cueCount }, (_, index) => lineAt(index)),
    profiles: OUTPUTS.map(profileOf),
    outputs: OUTPUTS.map(({ outputId, language }) => ({
      outputId,
      profileId: `earnest-${outputId}`,
      language,
      secondaryLanguage: null,
      expectedDisplayId: null,
    })),
    hasQlabDocuments: cueCount <= QLAB_DOZ_SYNC_MAX_TARGET_INDEX + 1,
  };
}

/**
 * Works for any index from 0 on. The ids count the cues and not the entries of the scene, so they
 * stay unique when the scene is repeated.
 */
function lineAt(index: number): ShowLine {
  // The remainder starts the scene again after its last entry: the index SCENE.length gives entry
  // 0 once more. It also keeps the index in range, which is why the cast is justified.
  const line = SCENE[index % SCENE.length] as SceneLine;
  // The sound test must come first, because sounds have no role either and would otherwise become
  // stage directions. Index 18 is the first sound and gives "earnest-19", cue number "19" and kind
  // "other"; index 2 has neither role nor sound and gives "stage_direction". A missing role
  // becomes null, which the manifest's roleLabels test relies on.
  return {
    lineId: `earnest-${index + 1}`,
    cueNumber: `${index + 1}`,
    kind: line.isSound ? "other" : line.role ? "dialogue" : "stage_direction",
    roleLabel: line.role ?? null,
    texts: line.texts,
  };
}

/**
 * Makes the profile for one output. Only id, name and language differ between the outputs.
 */
function profileOf({
  outputId,
  name,
  language,
}: (typeof OUTPUTS)[number]): ShowPackageProfilesV1["profiles"][number] {
  // The own values stand after the spread, so they replace the defaults. The copies are shallow:
  // objects nested in the defaults are shared by all profiles and must not be changed in place.
  // The screen count is written out here as text and does not follow the length of OUTPUTS, so a
  // change to that table has to be repeated here.
  return {
    preset: { ...DEFAULT_PROJECTION_PRESET, id: `earnest-${outputId}`, name, language },
    setup: { ...DEFAULT_PROJECTION_SETUP_STATE, screenCount: "3" },
  };
}
