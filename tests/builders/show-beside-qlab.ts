import { createControllerBridge } from "../../src/bridge/create-controller-bridge";
import type { QlabBridge } from "../../src/common/contract/controller-bridge";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import { createQlabWorkspace, type QlabComputer } from "../../src/main/qlab/create-qlab-workspace";
import type { QlabWorkspaceService } from "../../src/main/qlab/workspace/workspace-service";
import { createWindowAnswers } from "../../src/main/requests/answer";
import { registerQlabIpc } from "../../src/main/requests/qlab-requests";
import type { ProcessFacts } from "../../src/shell/contract";
import { osascriptDouble } from "../qlab-double/osascript-double";
import { qlabDouble } from "../qlab-double/qlab-double";
import type { QlabModel } from "../qlab-double/workspace-model";
import { ShellDouble } from "../shell-double/shell-double";
import { openShow, type RunningShow, runningShow } from "./running-show";
import { temporaryFolder } from "./temporary-folder";

type ShowBesideQlab = {
  readonly running: RunningShow;
  readonly model: QlabModel;
  readonly workspace: QlabWorkspaceService;
  /** Bridge of the controller page. Each request goes through the same steps as in the program. */
  readonly qlab: QlabBridge;
  /** Temporary folder that QLab and the program share. */
  readonly temporary: string;
};

/**
 * A show that QLab can control. The program's own scripts run on a simulated QLab. The caller must dispose the
 * workspace.
 */
export function showBesideQlab(
  imported: ImportedPackage,
  computer: Partial<QlabComputer> = {},
  edition: Partial<ProcessFacts> = {},
): ShowBesideQlab {
  const { model, access } = qlabDouble();
  const temporary = temporaryFolder();
  const shell = new ShellDouble();
  const facts = {
    ...shell.facts,
    ...edition,
    folders: { ...shell.facts.folders, ...access.folders, temporary },
  };
  const running = runningShow({}, shell);
  const { show, control } = running;
  openShow(show, imported);
  control.qlabPermission = () => "allowed";
  const workspace = createQlabWorkspace(
    { shell: Object.assign(Object.create(shell), { facts }), show },
    { platform: "darwin", osascript: osascriptDouble(model), bridgePort: 0, ...computer },
  );
  show.services = { ...show.services, qlabWorkspace: workspace };
  registerQlabIpc({ answer: createWindowAnswers(shell.channel, show.windows).answer, show, workspace });
  return { running, model, workspace, qlab: bridgeTo(running, workspace), temporary };
}

function bridgeTo({ shell }: RunningShow, workspace: QlabWorkspaceService): QlabBridge {
  const page = () => {
    const [controller] = shell.windows.opened;
    if (!controller) throw new Error("The controller's window is not open.");
    return controller.page;
  };
  return createControllerBridge({
    invoke: async (name, argument) => {
      // A page may still have work planned when its test ends. Nobody answers it then.
      if (workspace.isDisposed) return new Promise(() => undefined);
      return page().invoke(name, argument);
    },
    send: () => undefined,
    on: (name, listener) => page().onPush(name, listener),
  }).qlab;
}
