/*
 * Builds what makes a GO in QLab move the show: a Script-cue record for a caption and the pack's
 * `dozSync` section. `createDozSync` derives one identity key from all lines and returns two
 * functions that share it. The pack builder hands `syncOf` to the caption rows first and calls
 * `describe` afterwards with the number of synced captions. `WITHOUT_DOZ_SYNC` has the same shape,
 * so the steps are equal with and without sync.
 */
import { createBridgeMessageRenderer } from "./bridge-event";
import type { CaptionSync } from "./caption-rows";
import {
  buildCueSyncCommand,
  buildQlabDozSourceIdentityKeyV2,
  QLAB_DOZ_CONTROL_SCHEMA_VERSION,
  type QlabDozCueSource,
} from "./control-map";
import type { QlabDozSyncRow, QlabProjectionPackManifest } from "./pack-manifest";
import type { PackScriptLine } from "./pack-script";

/**
 * `revisionLabel` is added by hand because the manifest keeps it in `qlabImport`, not in `show`.
 */
type SourceIdentity = Pick<
  QlabProjectionPackManifest["show"],
  "showId" | "jobId" | "sourceRevisionId" | "sourcePayloadChecksum"
> & { readonly revisionLabel: string };

export type DozSync = {
  readonly syncOf: CaptionSync;
  /** Throws when the show has too many lines for QLab's messages. */
  readonly describe: (syncedCueCount: number) => QlabProjectionPackManifest["dozSync"];
};

export const WITHOUT_DOZ_SYNC: DozSync = {
  syncOf: () => null,
  describe: () => buildPackSync({ controlMapVersion: null, identityKey: null, syncedCueCount: 0 }),
};

export function createDozSync(
  lines: readonly PackScriptLine[],
  { jobId, revisionLabel, showId, sourcePayloadChecksum, sourceRevisionId }: SourceIdentity,
): DozSync {
  const show = { jobId, revisionLabel, showId, sourcePayloadChecksum, sourceRevisionId };
  // The key covers every line, including those that get no row, so a pack without any rows still
  // has one.
  const identityKey = buildQlabDozSourceIdentityKeyV2(lines.map(cueSourceOf), show);
  const renderMessage = createBridgeMessageRenderer({ ...show, sourceIdentityKey: identityKey });
  const syncOf = (line: PackScriptLine, cueNumber: string): QlabDozSyncRow => {
    // The command carries the number from the script, while `qName` carries the one shown in QLab.
    // With a prefix these differ: the message says 12 and the name says "DOZ sync LNQ12".
    const command = buildCueSyncCommand(cueSourceOf(line));
    return {
      bridgeMessage: renderMessage(command),
      enabled: true,
      localBridge: {
        cueNumber: command.cueNumber,
        jobId,
        lineId: command.lineId,
        revisionLabel,
        showId,
        sourceIdentityKey: identityKey,
        sourceIdentityKeyV2: identityKey,
        sourcePayloadChecksum,
        sourceRevisionId,
        stableCueKey: command.stableCueKey,
        targetIndex: command.targetIndex,
      },
      qName: `DOZ sync ${cueNumber}`,
      qlabCueType: "script",
    };
  };
  return {
    syncOf,
    describe: (syncedCueCount) => {
      // The last line may have no row, so `syncOf` may not have checked it.
      const lastLine = lines.at(-1);
      // Only the exception matters here. The command itself is dropped.
      if (lastLine) buildCueSyncCommand(cueSourceOf(lastLine));
      return buildPackSync({
        controlMapVersion: QLAB_DOZ_CONTROL_SCHEMA_VERSION,
        identityKey,
        syncedCueCount,
      });
    },
  };
}

function cueSourceOf({ index, id, seq, type }: PackScriptLine): QlabDozCueSource {
  // A line without its own number gets its position: index 4 becomes "5".
  return { targetIndex: index, lineId: id, cueNumber: String(seq ?? index + 1), type };
}

function buildPackSync({
  controlMapVersion,
  identityKey,
  syncedCueCount,
}: {
  readonly controlMapVersion: string | null;
  readonly identityKey: string | null;
  readonly syncedCueCount: number;
}): QlabProjectionPackManifest["dozSync"] {
  // Sync can be requested and still end up disabled, when no caption got a Script cue. The mode is
  // then "none" and the protocol null, but the key and the control map version stay.
  const enabled = syncedCueCount > 0;
  return {
    enabled,
    mode: enabled ? "timeline_group_with_bridge_child" : "none",
    controlMapVersion,
    sourceIdentityKey: identityKey,
    sourceIdentityKeyV2: identityKey,
    bridgeProtocol: enabled ? "localhost_sse_json_v2" : null,
    syncedCueCount,
    operatorArmingRequired: true,
    qlabSendsOnlyLocalBridge: true,
    qlabBridgeScriptCueIncluded: enabled,
    qlabNetworkPatchRequired: false,
  };
}
