import { fillText } from "@lanternquill/texts/fill-text";
import { createRoot } from "react-dom/client";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import type { ExpiredCopyAction } from "../../../common/texts/failure-messages";
import { showEntryCopy, showPickerCopy } from "../../../common/texts/show-list-copy";
import type { ActionRunner } from "../action-runners";
import { buttonById, byId, setText } from "../page-elements";
import { CachedShowRow } from "./cached-show-row";
import { resolveCachedPackages } from "./cached-shows";

type ShowListOptions = {
  readonly bridge: ControllerBridge;
  readonly runAction: ActionRunner;
  readonly onOpenConsole: () => void;
};

export type CloudPackagePanel = { readonly render: (snapshot: DodazezevSnapshot) => void };

/** The list of shows, of which those on this computer can be run without the cloud. */
export function createCloudPackagePanel({
  bridge,
  runAction,
  onOpenConsole,
}: ShowListOptions): CloudPackagePanel {
  const list = createRoot(byId("cloud-package-list"));
  byId("return-to-active-show").addEventListener("click", onOpenConsole);

  const open = async ({ packageId }: CachedPackageSummary, snapshot: DodazezevSnapshot) => {
    const isOpen = packageId === snapshot.package?.packageId && snapshot.localStatus === "ready";
    if (isOpen || (await runAction(() => bridge.openCachedPackage(packageId), "workspace"))) onOpenConsole();
  };
  const recover = (action: ExpiredCopyAction, { projectId }: CachedPackageSummary) => {
    const requests = {
      signin: () => bridge.signIn(),
      refresh: () => bridge.refreshCloudPackages(),
      deployment: () => bridge.openCloudDeployment(projectId ?? ""),
      dashboard: () => bridge.openCloudDashboard(),
    };
    void runAction(requests[action], "workspace");
  };

  return {
    render: (snapshot) => {
      const shows = resolveCachedPackages(snapshot);
      const switchLock = showInUse(snapshot);
      renderListHead(snapshot);
      byId("cloud-shows").hidden = !isCloudVisible(snapshot) && shows.length === 0;
      byId("cloud-available-shows").hidden = shows.length === 0;
      byId("cloud-active-show").hidden = switchLock === null;
      setText("cloud-active-show-reason", switchLock ?? "");
      setText("return-to-active-show", returnLabel(snapshot));
      list.render(
        shows.map((cached) => (
          <CachedShowRow
            key={cached.packageId}
            cached={cached}
            snapshot={snapshot}
            switchLock={switchLock}
            onOpen={() => void open(cached, snapshot)}
            onRecover={(action) => recover(action, cached)}
          />
        )),
      );
    },
  };
}

function isCloudVisible({ cloudStatus, cloudPackages }: DodazezevSnapshot): boolean {
  if (cloudStatus === "connected" || cloudStatus === "offline") return true;
  return cloudStatus === "expired" && cloudPackages.status === "error";
}

function renderListHead({ locale, cloudStatus, cloudPackages: { status } }: DodazezevSnapshot): void {
  const copy = dodazezevCopy(locale);
  const isLoading = status === "loading";
  setText("refresh-cloud-prompt", showPickerCopy(locale).refreshPrompt);
  setText("refresh-cloud-packages", isLoading ? copy.refreshingCloud : copy.refreshCloud);
  buttonById("refresh-cloud-packages").disabled =
    isLoading || status === "downloading" || cloudStatus === "expired" || cloudStatus === "signed_out";
}

/** Says which show is in use, and so keeps the others closed; null when none is. */
function showInUse(snapshot: DodazezevSnapshot): string | null {
  const { locale, phase, package: activePackage, projection, cloudEnd } = snapshot;
  if (!activePackage) return null;
  const copy = dodazezevCopy(locale);
  const entryCopy = showEntryCopy(locale);
  const show = activePackage.showName ?? copy.untitledShow;
  if (phase === "live") return fillText(entryCopy.liveSwitchHint, { show });
  if (projection.open) return fillText(entryCopy.outputSwitchHint, { show });
  return cloudEnd.retryAvailable ? `${show} · ${copy.endShowRecoveryWarning}` : null;
}

function returnLabel({ locale, phase }: DodazezevSnapshot): string {
  return phase === "live" ? showEntryCopy(locale).continueShow : dodazezevCopy(locale).returnToConsole;
}
