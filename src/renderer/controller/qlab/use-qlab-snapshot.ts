import { useEffect, useState } from "react";
import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";

type QlabNews = Pick<QlabBridge, "getSnapshot" | "onChanged">;

/** Tells how QLab stands, now and after every change. Gives the way to stop it. */
export function followQlab(qlab: QlabNews, receive: (snapshot: QlabWorkspaceSnapshot) => void): () => void {
  let isFirstWanted = true;
  const stop = qlab.onChanged((next) => {
    // A pushed snapshot is newer than the one asked for.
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

/** How QLab stands; null until the main process has said so. */
export function useQlabSnapshot(qlab: QlabNews): QlabWorkspaceSnapshot | null {
  const [snapshot, setSnapshot] = useState<QlabWorkspaceSnapshot | null>(null);
  useEffect(() => followQlab(qlab, setSnapshot), [qlab]);
  return snapshot;
}
