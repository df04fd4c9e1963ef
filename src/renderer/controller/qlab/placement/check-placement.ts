import type { QlabAuthoringDiscovery } from "../../../../common/qlab/authoring-records";
import type { QlabStageList } from "../../../../common/qlab/window-contract";
import { qlabActionFailureMessage } from "../../../../common/texts/qlab-messages";
import type { PageAccess } from "../page-access";
import { summarizePlacement } from "./placement";
import { chooseWorkspace, workspacesOf } from "./workspaces";

/** Finds the open workspaces in QLab, and the show's captions in the chosen one. */
export async function checkPlacement(page: PageAccess, { rereadStages = false } = {}): Promise<void> {
  const { qlab } = page;
  const { active, show, qlab: station, workspaceId, isLive } = page.view;
  if (!active || !show || station?.drag.status === "verifying") return;
  // During a show, each workspace is only read once. The designer may have corrected it since.
  if (rereadStages && isLive && station?.input.follow) void qlab.input("follow").catch(() => undefined);
  const isCurrent = page.beginCheck();

  const discovery = await qlab.discoverTargets().catch(() => null);
  if (!isCurrent()) return;
  if (!discovery) return page.change({ checking: false, discovery: unanswered() });
  const workspace = chooseWorkspace(workspacesOf(discovery.targets), workspaceId);
  // Keep the choice while QLab can't be reached, because the workspace may come back.
  page.change(
    discovery.status === "available" ? { discovery, workspaceId: workspace?.id ?? "" } : { discovery },
  );
  // If the chosen workspace has changed, `change` has already scheduled a new check.
  if (!isCurrent()) return;

  // Keeps the message about a failed transfer if QLab has quit.
  if (!workspace) return page.change({ checking: false });
  // An earlier check may still be reading the Stages, and the main process refuses all other work meanwhile.
  await page.stagesRead;
  if (!isCurrent()) return;
  if (rereadStages || page.view.stageList?.workspaceId !== workspace.id) {
    const reading = qlab.listStages(workspace.id).catch((): QlabStageList => ({ status: "unavailable" }));
    page.stagesRead = reading;
    const list = await reading;
    if (!isCurrent()) return;
    page.change({ stageList: { workspaceId: workspace.id, list } });
  }

  const { options, locale } = page.view;
  const answer = await qlab
    .inspectPlacement({ workspaceUniqueId: workspace.id, options })
    .catch(() => "lost");
  if (!isCurrent()) return;
  if (typeof answer === "string") return page.change({ checking: false });
  if (answer && "ok" in answer) {
    const failure = qlabActionFailureMessage(locale, "prepare", answer.code, undefined, answer.reason);
    const message = [failure, answer.diagnosticCode].filter(Boolean).join(" · ");
    return page.change({ checking: false, message });
  }
  // The main process has sent a new QLab snapshot just before this answer.
  const canLead = page.view.qlab?.confirmedCueSet ?? false;
  page.change({ checking: false, placement: answer && summarizePlacement(answer, canLead), message: "" });
}

function unanswered(): QlabAuthoringDiscovery {
  return {
    checkedAt: new Date().toISOString(),
    status: "failed",
    targets: [],
    message: null,
    diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_IPC",
  };
}
