import { createRoot } from "react-dom/client";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { showEntryCopy } from "../../../common/texts/show-list-copy";
import type { ActionRunner } from "../action-runners";
import type { CloudOperation } from "../page/cloud-account";
import { byId, setText } from "../page/page-elements";
import { resolveCachedPackages } from "./cached-shows";
import { presentCloudPackageFailure } from "./cloud-package-failure";
import { createListHead } from "./list-head";
import { listMoment } from "./list-moment";
import { resolveShowRows } from "./resolve-show-rows";
import { keepFocusIn } from "./returning-focus";
import { bindRowMenus } from "./row-menu";
import { ShowList } from "./show-list";
import type { ShowAction, ShowRow } from "./show-row";
import { createUpdateConfirmation } from "./update-confirmation";

type ShowListOptions = {
  readonly bridge: ControllerBridge;
  readonly runAction: ActionRunner<CloudOperation>;
  readonly onOpenConsole: () => void;
  readonly onOpenQlab: () => void;
};

export type CloudPackagePanel = { readonly render: (snapshot: DodazezevSnapshot) => void };

/** Creates the list of shows: those of the cloud account, and those on this computer, which need no account. */
export function createCloudPackagePanel({
  bridge,
  runAction,
  onOpenConsole,
  onOpenQlab,
}: ShowListOptions): CloudPackagePanel {
  const list = createRoot(byId("cloud-package-list"));
  let latest: DodazezevSnapshot | null = null;
  let isQlabSupported = false;

  const download = (jobId: string, requireFullSync = false) =>
    runAction(() => bridge.downloadCloudPackage(jobId, requireFullSync), "download");
  const openDashboard = () => runAction(() => bridge.openCloudDashboard(), "workspace");
  const renderHead = createListHead(() => void openDashboard());
  const confirmUpdate = createUpdateConfirmation((jobId) => void download(jobId));

  const open = async (cached: CachedPackageSummary | null, enter: () => void) => {
    if (!cached) return;
    const isOpen = cached.packageId === latest?.package?.packageId && latest.localStatus === "ready";
    if (isOpen || (await runAction(() => bridge.openCachedPackage(cached.packageId), "workspace"))) enter();
  };

  const act = (action: ShowAction, { jobId, projectId, cached }: ShowRow) => {
    const job = jobId ?? "";
    const acts: Record<ShowAction, () => unknown> = {
      sync: () => download(job),
      resync: () => download(job, cached !== null),
      "activate-update": () => confirmUpdate.ask(job),
      "activate-pending": () => runAction(() => bridge.activatePendingCloudPackage(job), "download"),
      "cancel-download": () => runAction(() => bridge.cancelCloudDownload(), "download"),
      console: () => open(cached, onOpenConsole),
      "cached-console": () => open(cached, onOpenConsole),
      "open-console": () => open(cached, onOpenConsole),
      "open-qlab": () => open(cached, onOpenQlab),
      editor: () => runAction(() => bridge.openCloudWorkspace(job, "editor"), "workspace"),
      signin: () => runAction(() => bridge.signIn(), "login"),
      refresh: () => runAction(() => bridge.refreshCloudPackages(), "list"),
      deployment: () => runAction(() => bridge.openCloudDeployment(projectId ?? ""), "workspace"),
      dashboard: openDashboard,
    };
    acts[action]();
  };

  const render = (snapshot: DodazezevSnapshot) => {
    latest = snapshot;
    const moment = listMoment(snapshot, isQlabSupported);
    const { rows, undeployed } = resolveShowRows(moment);
    const { status } = snapshot.cloudPackages;
    const isEmpty = rows.length + undeployed.length === 0;
    const hasNoShows = isEmpty && status === "ready";

    renderHead(snapshot);
    confirmUpdate.render(moment);
    setText("cloud-error", status === "error" ? presentCloudPackageFailure(snapshot) : "");
    byId("cloud-shows").hidden = !isCloudVisible(snapshot) && resolveCachedPackages(snapshot).length === 0;
    byId("cloud-available-shows").hidden = isEmpty && !hasNoShows;
    byId("cloud-active-show").hidden = moment.inUse === null;
    setText("cloud-active-show-reason", moment.inUse ?? "");
    setText("return-to-active-show", returnLabel(snapshot));
    setText("cloud-shows-empty", hasNoShows ? moment.copy.noCloudShows : "");
    list.render(<ShowList rows={rows} undeployed={undeployed} moment={moment} onAct={act} />);
  };

  const learnOfQlab = ({ platformSupported }: { readonly platformSupported: boolean }) => {
    if (platformSupported === isQlabSupported) return;
    isQlabSupported = platformSupported;
    if (latest) render(latest);
  };
  bridge.qlab.onChanged(learnOfQlab);
  bridge.qlab.getSnapshot().then(learnOfQlab, () => undefined);
  byId("return-to-active-show").addEventListener("click", onOpenConsole);
  bindRowMenus();
  keepFocusIn(byId("cloud-shows"));
  return { render };
}

function isCloudVisible({ cloudStatus, cloudPackages }: DodazezevSnapshot): boolean {
  if (cloudStatus === "connected" || cloudStatus === "offline") return true;
  return cloudStatus === "expired" && cloudPackages.status === "error";
}

function returnLabel({ locale, phase }: DodazezevSnapshot): string {
  return phase === "live" ? showEntryCopy(locale).continueShow : dodazezevCopy(locale).returnToConsole;
}
