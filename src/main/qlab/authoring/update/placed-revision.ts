import { QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION } from "@lanternquill/runtime-client/qlab/bridge-event";
import { RevisionSchema } from "@lanternquill/runtime-client/qlab/record-fields";
import type { ImportedPackage } from "../../../packages/imported-package";
import { readQlabBridgeScriptPayload } from "../../go-input/bridge-script";
import { captionTextsOf } from "../placement/caption-text";
import {
  bridgeChildrenOf,
  CUE_TIMING,
  captionGroupTimingMatches,
  indexOwnedQlabGroups,
  type PlacedGroup,
  timingMatches,
} from "../placement/owned-cues";
import type { QlabWorkspaceScan } from "../reading/readback-records";
import type { AuthoringContext } from "../service/authoring-context";

/** Whether a GO of these captions can move the open show. Remembers those that prevent it because they were copied. */
export function confirmRevision(
  context: AuthoringContext,
  active: ImportedPackage,
  scan: QlabWorkspaceScan,
): boolean {
  const { workspaceUniqueId, groups } = scan;
  // Another open workspace may contain only music.
  if (groups.length > 0 || workspaceUniqueId === context.copied.workspaceUniqueId) {
    context.copied = { workspaceUniqueId, cues: findCopiedCues(active, scan) };
  }
  return placedRevisionMatches(active, scan, context.tokenFilePath());
}

/** Returns the cue numbers, or otherwise the names, of captions that are in the workspace more than once. */
function findCopiedCues({ verified }: ImportedPackage, scan: QlabWorkspaceScan): readonly string[] {
  const lineKeys = new Set(verified.cues.cues.map(({ lineId }) => `line:${lineId}`));
  return [...indexOwnedQlabGroups(scan, verified.manifest.source.jobId)]
    .filter(([key, cues]) => lineKeys.has(key) && cues.length > 1)
    .map(([, cues]) => cues.find(({ cueNumber }) => cueNumber)?.cueNumber ?? cues[0]?.qName ?? "");
}

/**
 * Whether a GO of the captions in this workspace can move the open show. They may come from an earlier revision of
 * the script, as long as their lines still exist.
 */
export function placedRevisionMatches(
  active: ImportedPackage,
  scan: QlabWorkspaceScan,
  tokenFilePath?: string,
): boolean {
  const { verified } = active;
  const { source } = verified.manifest;
  const lineIds = new Map(verified.cues.cues.map(({ lineId }) => [`line:${lineId}`, lineId]));
  if (findCopiedCues(active, scan).length > 0) return false;
  const placed = [...indexOwnedQlabGroups(scan, source.jobId)].filter(([key]) => lineIds.has(key));
  const groups = placed.flatMap(([stableCueKey, cues]) =>
    cues
      .filter((cue) => cue.qlabCueType === "Group" && !isEmptied(cue))
      .map((group) => ({ stableCueKey, group })),
  );
  const { showId, jobId } = source;
  return (
    groups.length > 0 &&
    groups.every(({ stableCueKey, group }) => {
      const expected = { showId, jobId, stableCueKey, lineId: lineIds.get(stableCueKey) };
      return leadsShow(group, expected, tokenFilePath);
    })
  );
}

/**
 * The export has no row for a line without text, so its Script cue is outdated. That is harmless, because its caption
 * is empty.
 */
function isEmptied(group: PlacedGroup): boolean {
  const texts = captionTextsOf(group);
  return texts.length > 0 && texts.every((text) => text === "");
}

function leadsShow(
  group: PlacedGroup,
  expected: Readonly<Record<string, unknown>>,
  tokenFilePath: string | undefined,
): boolean {
  const [bridge, ...others] = bridgeChildrenOf(group);
  if (!bridge || others.length > 0) return false;
  const event = readQlabBridgeScriptPayload(bridge.scriptSource ?? "", tokenFilePath);
  if (!event) return false;
  const members = {
    ...expected,
    schemaVersion: QLAB_DOZ_LOCAL_BRIDGE_EVENT_SCHEMA_VERSION,
    action: "sync_cue",
    eventId: null,
    sentAt: null,
    bridgeReceivedAt: null,
    sourceIdentityKey: event.sourceIdentityKeyV2,
  };
  return (
    group.groupMode === "timeline" &&
    captionGroupTimingMatches(group) &&
    timingMatches(bridge, CUE_TIMING.bridgeChild) &&
    Object.entries(members).every(([name, value]) => event[name] === value) &&
    RevisionSchema.safeParse(event.sourceRevisionId).success &&
    RevisionSchema.safeParse(event.sourcePayloadChecksum).success
  );
}
