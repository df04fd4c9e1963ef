import { randomInt } from "node:crypto";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { buildMainScript, programFolder } from "../../tools/build-program";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { osascriptFile } from "../qlab-double/osascript-file";
import { QlabModel } from "../qlab-double/workspace-model";
import type { RunningProgram } from "./running-program";
import { startSampleShow } from "./running-sample-show";

const MAIN_SCRIPT = "program-beside-qlab";

/**
 * A computer with QLab on it, on which the program is started with a show. With a folder for them, captions can
 * be dragged.
 */
export async function computerWithQlab(show = sampleShow(), dragFolder = "") {
  await buildMainScript(`tests/windows/${MAIN_SCRIPT}.ts`, `${programFolder()}/main`);
  const model = new QlabModel();
  const workspace = model.openWorkspace("Hamlet");
  const osascript = await osascriptFile(model);
  const temporaryFolder = await mkdtemp(path.join(tmpdir(), "beside-qlab-"));
  // Its own, so that tests can run side by side. Below those that the system gives out.
  const bridgePort = randomInt(20_000, 30_000);
  const environment = {
    OSASCRIPT: osascript.path,
    TMPDIR: temporaryFolder,
    DRAG_FOLDER: dragFolder,
    BRIDGE_PORT: `${bridgePort}`,
  };
  const launch = { mainScript: MAIN_SCRIPT, environment };
  return {
    /** How any program is started here. */
    launch,
    workspace,
    bridgePort,
    /** As macOS names it to QLab. */
    temporaryFolder: `${temporaryFolder}/`,
    start: (userDataFolder?: string): Promise<RunningProgram> =>
      startSampleShow(userDataFolder, show, launch),
    /** The Script cues of the captions, in the order of the show. */
    scripts: (): readonly string[] =>
      workspace
        .allCues()
        .filter(({ type }) => type === "Script")
        .map(({ values }) => String(values["script source"])),
    close: async () => {
      await osascript.close();
      await rm(temporaryFolder, { recursive: true, force: true });
    },
  };
}

/** The operator sends all captions to the end of the open cue list. Gives what the program answers. */
export function sendAllCaptions(controller: Page): Promise<unknown> {
  return controller.evaluate(async () => {
    const bridge = globalThis.lanternquillDodazezev;
    const snapshot = await bridge?.getSnapshot();
    const [target] = (await bridge?.qlab.discoverTargets())?.targets ?? [];
    if (!bridge || !snapshot?.package || !target) return "There is no show, or no cue list.";
    const { packageId } = snapshot.package;
    const filter = { packageId, language: "en", query: "", stageDirectionMode: "text" } as const;
    const page = await bridge.qlab.queryLibrary(filter);
    const selected = await bridge.qlab.selectRange({ ...filter, from: 0, to: 99_999 });
    const { preview, ...prepared } = await bridge.qlab.prepare({
      packageId,
      expectedSourceRevisionId: page?.sourceRevisionId ?? "",
      normalWorkspaceConfirmed: true,
      selectedStableCueKeys: selected?.keys ?? [],
      options: { stageDirectionMode: "text" },
      target: {
        workspaceUniqueId: target.workspaceUniqueId,
        cueListUniqueId: target.cueListUniqueId,
        parentCueUniqueId: null,
        anchorCueUniqueId: null,
        placement: "end",
      },
    });
    if (!preview) return prepared;
    const { code, message } = await bridge.qlab.execute(preview.planId);
    return { code, message };
  });
}
