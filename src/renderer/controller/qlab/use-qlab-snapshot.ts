import { useEffect, useState } from "react";
import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";

/** How QLab stands; null until the main process has said so. */
export function useQlabSnapshot(
  qlab: Pick<QlabBridge, "getSnapshot" | "onChanged">,
): QlabWorkspaceSnapshot | null {
  const [snapshot, setSnapshot] = useState<QlabWorkspaceSnapshot | null>(null);
  useEffect(() => {
    let isWanted = true;
    const receive = (next: QlabWorkspaceSnapshot) => {
      isWanted = false;
      setSnapshot(next);
    };
    const stop = qlab.onChanged(receive);
    // A pushed snapshot is newer than the one asked for.
    qlab.getSnapshot().then(
      (first) => isWanted && receive(first),
      () => undefined,
    );
    return () => {
      isWanted = false;
      stop();
    };
  }, [qlab]);
  return snapshot;
}
