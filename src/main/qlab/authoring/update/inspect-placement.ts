import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import type { QlabProjectionPackManifest } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabPlacementStatus } from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import { lacksStage } from "../placement/appearance-match";
import { AuthoringFailure } from "../placement/authoring-failure";
import { captionTextsOf, qlabCaptionTextMatches, removedCaptionMatches } from "../placement/caption-text";
import { indexOwnedQlabGroups, type PlacedGroup } from "../placement/owned-cues";
import { shownLanguagesOf } from "../placement/selected-rows";
import type { QlabWorkspaceScan } from "../reading/readback-records";
import { isPackageReady, packageNotReady } from "../service/admission";
import type { AuthoringContext } from "../service/authoring-context";
import { sourceIdentityFromManifest } from "../service/source-identity";
import { isEditable } from "../service/target-safety";
import { confirmRevision } from "./placed-revision";

export type CueLocation = Pick<PlacedGroup, "cueListUniqueId" | "parentCueUniqueId">;

export type PlacementInspection = QlabPlacementStatus & {
  /** The location of each caption that exists exactly once. */
  readonly locations: ReadonlyMap<string, CueLocation>;
  /** Whether a GO of these captions can move the open show. */
  readonly revisionConfirmed: boolean;
};

/** Checks for every caption of the show whether it is in the workspace, and whether its text is current. */
export async function inspectPlacement(
  context: AuthoringContext,
  workspaceUniqueId: string,
  options: QlabAuthoringOptions,
): Promise<PlacementInspection> {
  const active = context.options.activePackage();
  if (!isPackageReady(active)) throw packageNotReady();
  const { manifest, jobId } = context.exports.buildLocalExport(active, options);
  const scan = await scanForShow(context, active, workspaceUniqueId);
  const placed = indexOwnedQlabGroups(scan, jobId);
  const locations = new Map<string, CueLocation>();
  const rows = manifest.rows.flatMap((row): QlabPlacementStatus["rows"][number][] => {
    const { stableCueKey } = row;
    if (stableCueKey === null) return [];
    const [cue, ...copies] = placed.get(stableCueKey) ?? [];
    if (!cue) return [{ stableCueKey, state: "missing" }];
    if (copies.length > 0) return [{ stableCueKey, state: "duplicate" }];
    locations.set(stableCueKey, cue);
    const isCurrent = qlabCaptionTextMatches(cue, row) && !lacksStage(cue, row);
    return [{ stableCueKey, state: isCurrent ? "current" : "outdated" }];
  });
  // Throws if the captions lack the identity by which GOs are recognised.
  sourceIdentityFromManifest(active, manifest);
  return {
    workspaceUniqueId,
    checkedAt: scan.checkedAt,
    rows,
    locations,
    removedCount: findRemovedCues(active, scan).length + findSilentCues(active, manifest, scan).length,
    revisionConfirmed: confirmRevision(context, active, scan),
    editable: isEditable(scan),
  };
}

export async function scanForShow(
  context: AuthoringContext,
  active: ImportedPackage,
  workspaceUniqueId: string,
): Promise<QlabWorkspaceScan> {
  const scan = await context.adapter.scanWorkspace(workspaceUniqueId, active.verified.manifest.source.jobId);
  if (context.isActive(active)) return scan;
  throw new AuthoringFailure("source_changed", "The active show changed during the QLab scan.");
}

/**
 * The cues of captions that were removed from the show and don't carry the notice yet. Utility cues are not captions.
 */
export function findRemovedCues(
  { verified }: ImportedPackage,
  scan: QlabWorkspaceScan,
): readonly PlacedGroup[] {
  const retained = new Set(retainedKeysOf(verified));
  return [...indexOwnedQlabGroups(scan, verified.manifest.source.jobId)]
    .filter(([key]) => key.startsWith("line:") && !retained.has(key))
    .flatMap(([, cues]) => cues.filter((cue) => !removedCaptionMatches(cue)));
}

/**
 * Cues that still show a text although their lines have none any more in the chosen languages. The export contains no
 * row for them, so no update would ever empty them.
 */
export function findSilentCues(
  { verified }: ImportedPackage,
  manifest: QlabProjectionPackManifest,
  scan: QlabWorkspaceScan,
): readonly PlacedGroup[] {
  const rowKeys = new Set(manifest.rows.map(({ stableCueKey }) => stableCueKey));
  const languages = shownLanguagesOf(manifest);
  const silentKeys = new Set(
    verified.cues.cues
      .filter(({ texts }) => languages.every((language) => !texts[language]?.trim()))
      .map(({ lineId }) => `line:${lineId}`)
      .filter((key) => !rowKeys.has(key)),
  );
  return [...indexOwnedQlabGroups(scan, verified.manifest.source.jobId)]
    .filter(([key]) => silentKeys.has(key))
    .flatMap(([, cues]) => cues.filter((cue) => captionTextsOf(cue).some(Boolean)));
}

export function retainedKeysOf({ cues }: ImportedPackage["verified"]): readonly string[] {
  return cues.cues.map(({ lineId }) => `line:${lineId}`);
}
