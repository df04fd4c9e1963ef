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
 * A computer with a simulated QLab, on which the program can be started with a show. Captions can only be dragged if
 * there is a `dragFolder`.
 */
export async function computerWithQlab(show = sampleShow(), dragFolder = "") {
  await buildMainScript(`tests/windows/${MAIN_SCRIPT}.ts`, `${programFolder()}/main`);
  const model = new QlabModel();
  const workspace = model.openWorkspace("Hamlet");
  const osascript = await osascriptFile(model);
  const temporaryFolder = await mkdtemp(path.join(tmpdir(), "beside-qlab-"));
  // A separate port, so that tests can run in parallel. It is below the range from which the system assigns ports.
  const bridgePort = randomInt(20_000, 30_000);
  const environment = {
    OSASCRIPT: osascript.path,
    TMPDIR: temporaryFolder,
    DRAG_FOLDER: dragFolder,
    BRIDGE_PORT: `${bridgePort}`,
  };
  const launch = { mainScript: MAIN_SCRIPT, environment };
  return {
    /** Launch options for any program on this computer. */
    launch,
    workspace,
    bridgePort,
    /** Path as macOS reports it to QLab. */
    temporaryFolder: `${temporaryFolder}/`,
    start: (userDataFolder?: string): Promise<RunningProgram> =>
      startSampleShow(userDataFolder, show, launch),
    /** Returns the scripts of the captions' Script cues, in the order of the show. */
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

/** Adds all captions to the end of the open cue list, and returns the program's answer. */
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
