import type { Application, SystemUpdater } from "../../shell/contract";
import { NativeUpdatePendingError } from "./native-update-pending-error";

const GUARD_INTERVAL_MS = 100;

export type HandOver = {
  readonly updater: SystemUpdater;
  readonly application: Pick<Application, "on">;
  readonly isBlocked: () => boolean;
  /** Time for the updater to download and prepare the update. */
  readonly stagingTimeoutMs: number;
  /** Time from then until the program quits. */
  readonly quitTimeoutMs: number;
  /** Called just before the updater gets the URL. May throw to stop. */
  readonly authorize: () => void;
};

/**
 * Makes the system's updater download the update from a local URL and install it. Resolves when the program is
 * quitting for it. Rejects in two ways:
 * - The updater reports a failure, or no update, before it has prepared one: a plain error. The user can try again.
 * - Anything else, such as a time-out or a show that goes live: a NativeUpdatePendingError. The updater may have the
 *   update, so the program has to be restarted first.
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
