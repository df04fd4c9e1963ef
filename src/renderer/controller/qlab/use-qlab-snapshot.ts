import { useEffect, useState } from "react";
import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";

type QlabSnapshotSource = Pick<QlabBridge, "getSnapshot" | "onChanged">;

/** Calls `receive` with the current QLab snapshot and after every change. Returns a function that stops it. */
export function followQlab(
  qlab: QlabSnapshotSource,
  receive: (snapshot: QlabWorkspaceSnapshot) => void,
): () => void {
  let isFirstWanted = true;
  const stop = qlab.onChanged((next) => {
    // A pushed snapshot is newer than the requested one.
    isFirstWanted = false;
    receive(next);
  });
  qlab.getSnapshot().then(
    (first) => {
      if (isFirstWanted) receive(first);
    },
    () => undefined,
  );
  return () => {
    isFirstWanted = false;
    stop();
  };
}

/** The current QLab snapshot. Null until the main process has sent the first one. */
export function useQlabSnapshot(qlab: QlabSnapshotSource): QlabWorkspaceSnapshot | null {
  const [snapshot, setSnapshot] = useState<QlabWorkspaceSnapshot | null>(null);
  useEffect(() => followQlab(qlab, setSnapshot), [qlab]);
  return snapshot;
}
