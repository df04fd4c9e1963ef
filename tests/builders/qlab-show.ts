/*
 * Builds an imported package from a short list of lines. The lines are written out twice, once as
 * the cues of the package and once as the QLab source document, and the projection manifest is
 * then built from that source. Ids, numbers and the revision have to agree in the three places,
 * which is why they come from the same values.
 */
import type { ShowPackageQlabSourceV1 } from "@lanternquill/projection-core/show-package/documents";
import { buildQlabProjectionManifest } from "@lanternquill/runtime-client/qlab/pack-builder";
import { QlabProjectionPackManifestSchema } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { buildDefaultQlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/pack-options";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import { importedShow } from "./running-show";

type Line = {
  readonly id: string;
  readonly en: string;
  readonly de?: string;
  readonly role?: string;
  /** Undefined for dialogue. */
  readonly type?: "stage direction" | "accessibility caption";
  /**
   * The cue number. Without it, the position counted from 1 is used.
   */
  readonly seq?: string;
};

const KINDS = { "stage direction": "stage_direction", "accessibility caption": "other" } as const;

/** Creates lines with the ids "1", "2" and so on, each with a different text. */
export function numberedLines(count: number): readonly Line[] {
  return Array.from({ length: count }, (_, index) => ({ id: `${index + 1}`, en: `Line ${index + 1}.` }));
}

/** Creates a signed show of these lines, with the QLab cues that the cloud prepares for it. */
export function qlabShow(lines: readonly Line[], revision = "7"): ImportedPackage {
  const show = importedShow();
  const { manifest } = show.verified;
  // Repeating and cutting gives 64 characters for any text that isn't empty: "7" becomes 64
  // sevens, and "ab" becomes 32 pairs.
  const source = { ...manifest.source, revisionId: revision.repeat(64).slice(0, 64) };
  // The first cue of the sample show is the template for fields that a line does not set.
  const [cue] = show.verified.cues.cues;
  if (!cue) throw new Error("The show has cues.");
  // Leaves the key "de" out when there is no German text, instead of storing undefined under it.
  const texts = ({ en, de }: Line): Record<string, string> => (de === undefined ? { en } : { en, de });
  // The sequence starts at 0 and the default cue number at 1, so the first line has sequence 0 and
  // number "1".
  const cues = lines.map((line, sequence) => ({
    ...cue,
    lineId: line.id,
    sequence,
    cueNumber: line.seq ?? `${sequence + 1}`,
    sourceRevisionId: source.revisionId,
    texts: texts(line),
    roleLabel: line.role ?? null,
    kind: line.type ? KINDS[line.type] : ("dialogue" as const),
  }));
  const qlabSource: ShowPackageQlabSourceV1 = {
    kind: "lanternquill.show-package.qlab-source",
    schemaVersion: 1,
    title: "Hamlet",
    script: {
      masterLang: "en",
      includeLanguages: ["en", "de"],
      lines: lines.map((line, index) => ({
        id: line.id,
        seq: line.seq ?? `${index + 1}`,
        role: line.role ?? null,
        type: line.type ?? null,
        translations: texts(line),
      })),
    },
  };
  const { showId, jobId, revisionId } = source;
  const prepared = buildQlabProjectionManifest({
    payload: qlabSource,
    title: qlabSource.title,
    showId,
    jobId,
    sourceRevisionId: revisionId,
    generatedAt: manifest.createdAt,
    includeDozSync: true,
    allowEmptyRows: true,
    options: buildDefaultQlabAuthoringOptions("en"),
  });
  // Parsing makes the builder's result pass the manifest schema; a result that does not fit throws
  // here and not later in a test.
  return {
    ...show,
    verified: {
      ...show.verified,
      manifest: { ...manifest, source, cueCount: cues.length },
      cues: { ...show.verified.cues, cues },
      qlabSource,
      qlabPrepared: QlabProjectionPackManifestSchema.parse(prepared),
    },
  };
}
