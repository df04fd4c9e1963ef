import { createBridgeMessageRenderer } from "./bridge-event";
import { buildQlabDozControlMap, type QlabDozCueSource } from "./control-map";
import type { QlabProjectionCueRow, QlabProjectionPackManifest } from "./pack-manifest";
import type { PackScriptLine } from "./pack-script";

type SourceIdentity = Pick<
  QlabProjectionPackManifest["show"],
  "showId" | "jobId" | "sourceRevisionId" | "sourcePayloadChecksum"
> & { readonly revisionLabel: string };

export type SyncedRows = {
  readonly rows: readonly QlabProjectionCueRow[];
  readonly dozSync: QlabProjectionPackManifest["dozSync"];
};

export function withoutDozSync(rows: readonly QlabProjectionCueRow[]): SyncedRows {
  return { rows, dozSync: buildPackSync({ controlMapVersion: null, identityKey: null, syncedCueCount: 0 }) };
}

/** Gives each caption the message by which its GO in QLab moves the show. */
export function withDozSync(
  rows: readonly QlabProjectionCueRow[],
  lines: readonly PackScriptLine[],
  identity: SourceIdentity,
): SyncedRows {
  const { schemaVersion, transport, commands } = buildQlabDozControlMap(lines.map(cueSourceOf), identity);
  const identityKey = transport.sourceIdentityKey;
  // Has all members from the start: copies that get further ones take several times as long to make.
  const noCue = { targetIndex: 0, lineId: null, stableCueKey: null, cueNumber: "" };
  const source = {
    ...{ sourceIdentityKey: identityKey, sourceIdentityKeyV2: identityKey },
    ...identity,
    ...noCue,
  };
  const renderMessage = createBridgeMessageRenderer(source);
  let syncedCueCount = 0;
  const synced = rows.map((row) => {
    // Each line of the script has its command, at its own place.
    const command = row.targetIndex === null ? undefined : commands[row.targetIndex];
    if (command?.action !== "sync_cue" || row.qlabCueType !== "text") return row;
    syncedCueCount += 1;
    const localBridge = {
      ...source,
      targetIndex: command.targetIndex,
      lineId: command.lineId,
      stableCueKey: command.stableCueKey,
      cueNumber: command.cueNumber,
    };
    const dozSync: QlabProjectionCueRow["dozSync"] = {
      enabled: true,
      qlabCueType: "script",
      qName: `DOZ sync ${row.cueNumber}`,
      bridgeMessage: renderMessage(localBridge),
      localBridge,
    };
    return { ...row, dozSync };
  });
  return {
    rows: synced,
    dozSync: buildPackSync({ controlMapVersion: schemaVersion, identityKey, syncedCueCount }),
  };
}

function cueSourceOf({ index, id, seq, type }: PackScriptLine): QlabDozCueSource {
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
