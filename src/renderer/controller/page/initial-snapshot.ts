import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { initialSnapshotFailureMessage } from "../../../common/texts/failure-messages";
import { resolveDodazezevUiLocale } from "../../../common/ui-locale";
import { loadLanguage } from "../../languages";
import type { FailureLine } from "./failure-lines";
import { buttonById } from "./page-elements";

type InitialSnapshotOptions = {
  readonly bridge: Pick<ControllerBridge, "getSnapshot" | "onSnapshot">;
  readonly render: (snapshot: DodazezevSnapshot) => void;
  readonly hasSnapshot: () => boolean;
  readonly error: FailureLine;
  /** The browser's language tag, used until a snapshot contains the application's locale. */
  readonly locale: string;
};

/** Renders every pushed snapshot. Requests the first one itself, and offers a retry if that fails. */
export function bindInitialSnapshotRecovery({
  bridge,
  render,
  hasSnapshot,
  error,
  locale,
}: InitialSnapshotOptions): void {
  const retry = buttonById("retry-initial-snapshot");

  const receive = (snapshot: DodazezevSnapshot) => {
    if (!retry.hidden) {
      retry.hidden = true;
      error.clear();
    }
    render(snapshot);
  };
  const load = async () => {
    const snapshot = await bridge.getSnapshot().catch(() => null);
    if (!snapshot) await loadLanguage(resolveDodazezevUiLocale(locale));
    // A snapshot that was pushed in the meantime is newer.
    if (hasSnapshot()) return;
    if (snapshot) return receive(snapshot);
    const code = "DODAZEZEV_CONTROLLER_INITIAL_SNAPSHOT_FAILED";
    error.show(`${initialSnapshotFailureMessage(locale)} · ${code}`, code);
    retry.textContent = dodazezevCopy(locale).tryAgain;
    retry.hidden = false;
  };

  retry.addEventListener("click", load);
  bridge.onSnapshot(receive);
  void load();
}
