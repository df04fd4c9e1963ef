import type { Application, SystemUpdater } from "../../shell/contract";
import { NativeUpdatePendingError } from "./native-update-pending-error";

const GUARD_INTERVAL_MS = 100;

export type HandOver = {
  readonly updater: SystemUpdater;
  readonly application: Pick<Application, "on">;
  readonly isBlocked: () => boolean;
  /** For the updater to fetch and stage the update. */
  readonly stagingTimeoutMs: number;
  /** From then to the end of the program. */
  readonly quitTimeoutMs: number;
  /** The last word before the updater gets the address. */
  readonly authorize: () => void;
};

/**
 * Lets the system's updater take the update from the address and install it. Done when the program is ending for
 * it. Once the updater has the update, or may have it, only a NativeUpdatePendingError tells of a failure.
 */
export function handOverToSystem(feedUrl: string, handOver: HandOver): Promise<void> {
  const { updater, application, isBlocked } = handOver;
  return new Promise((resolve, reject) => {
    let stage: "fetching" | "staged" | "quitting" | "settled" = "fetching";
    const settle = (failure: Error | null) => {
      if (stage === "settled") return;
      stage = "settled";
      clearTimeout(timer);
      clearInterval(guard);
      for (const unsubscribe of subscriptions) unsubscribe();
      if (failure) reject(failure);
      else resolve();
    };
    const leavePending = () => settle(new NativeUpdatePendingError());
    const fail = (reason: string) => (stage === "fetching" ? settle(new Error(reason)) : leavePending());

    const quitAndInstall = () => {
      if (stage !== "fetching") return;
      stage = "staged";
      clearTimeout(timer);
      timer = setTimeout(leavePending, handOver.quitTimeoutMs);
      if (isBlocked()) return leavePending();
      stage = "quitting";
      attempt(() => updater.quitAndInstall(), leavePending);
    };

    let timer = setTimeout(leavePending, handOver.stagingTimeoutMs);
    const guard = setInterval(() => {
      if (stage !== "quitting" && isBlocked()) leavePending();
    }, GUARD_INTERVAL_MS);
    const subscriptions = [
      updater.on("failed", () => fail("native_update_failed")),
      updater.on("noUpdateFound", () => fail("native_update_unavailable")),
      updater.on("staged", quitAndInstall),
      application.on("quitting", () => {
        if (stage === "quitting") settle(null);
      }),
    ];
    attempt(
      () => {
        handOver.authorize();
        updater.setFeedUrl(feedUrl);
        updater.checkForUpdates();
      },
      () => fail("native_update_failed"),
    );
  });
}

function attempt(action: () => void, onFailure: () => void): void {
  try {
    action();
  } catch {
    onFailure();
  }
}
