/*
 * Plays an evening against one simulated QLab: captions are placed, the show goes live, and the
 * scripts inside the cues move the projection. The tests share one show and one workspace and
 * depend on their order, as the first places the cues that the others fire. Each later test ends
 * the live show before it starts it again. The effect of a GO arrives in the background, so it is
 * seen by polling the projection index.
 */
import { readdirSync, readFileSync, rmSync } from "node:fs";
import path from "node:path";
import { afterAll, expect, test, vi } from "vitest";
import { qlabBridgeLaunchTokenFilePath } from "../src/main/qlab/go-input/launch-token-file";
import { ownerReceiptPath } from "../src/main/qlab/go-input/owner-receipt";
import { dispatchOperatorAction } from "../src/main/show/actions/dispatcher";
import { currentSnapshot } from "../src/main/show/controller-snapshot";
import { checkPlacement } from "../src/renderer/controller/qlab/placement/check-placement";
import { QlabPage } from "../src/renderer/controller/qlab/qlab-page";
import { allCaptions } from "./builders/captions-for-qlab";
import { fireBridgeScript } from "./builders/fire-bridge-script";
import { numberedLines, qlabShow } from "./builders/qlab-show";
import { showBesideQlab } from "./builders/show-beside-qlab";

// An evening with a sound designer and an operator. The program's own scripts run on a simulated QLab.

const show = qlabShow(numberedLines(5));
const evening = showBesideQlab(show);
const { running, workspace, qlab, temporary } = evening;
const hamlet = evening.model.openWorkspace("Hamlet");
vi.spyOn(console, "info").mockReturnValue();
afterAll(() => workspace.dispose());

async function act(action: object): Promise<void> {
  expect(await dispatchOperatorAction(running.show, action)).toMatchObject({ ok: true });
}

/** Runs the Script cue of a caption, as a GO on its Group does. */
async function go(caption: number): Promise<void> {
  // Counts the Script cues from 0 in workspace order, so go(3) runs the script of the fourth
  // caption, and the projection index becomes 3.
  const scripts = hamlet.allCues().filter(({ type }) => type === "Script");
  const source = String(scripts[caption]?.values["script source"]);
  // The receipt is read at each GO and not once, because the last test empties the temporary
  // folder and going live has to provide the port again.
  const receipt = ownerReceiptPath(qlabBridgeLaunchTokenFilePath({ tokenDir: temporary }));
  const { port } = JSON.parse(readFileSync(receipt, "utf8"));
  await fireBridgeScript(source, { temporaryFolder: `${temporary}/`, port });
}

async function startShow(): Promise<void> {
  running.windows.openNamedProjection("main", "2");
  running.show.readinessTracker.recordViewportFit("main", "fit");
  await act({ type: "go_live" });
}

async function goLive(): Promise<void> {
  await startShow();
  await expect.poll(() => workspace.snapshot().input).toMatchObject({ armed: true, code: null });
}

test("a GO on captions in QLab controls the show", async () => {
  const { preview } = await qlab.prepare(allCaptions(show, hamlet));
  expect(await qlab.execute(preview?.planId ?? "")).toMatchObject({ ok: true, code: "ok" });

  await goLive();
  await go(3);
  await expect.poll(() => running.show.projectionState.localProjectionIndex).toBe(3);
  expect(running.shell.windows.last.page.pushes.at(-1)?.payload).toMatchObject({
    model: { mode: "cue", debug: { cueIndex: 3 } },
  });
});

test("after a copied caption was deleted, QLab leads the live show as soon as the designer refreshes the page", async () => {
  await act({ type: "end_show" });
  const [original] = hamlet.currentList.cues;
  // The copy gets no number, but its children keep the caption's values, so two Groups now stand
  // for caption 1.
  const copy = hamlet.addCue(hamlet.currentList, "Group", { ...original?.values, "q number": "" });
  for (const { type, values } of original?.cues ?? []) hamlet.addCue(copy, type, values);
  const page = new QlabPage(qlab);
  const refresh = () => {
    page.sync(currentSnapshot(running.show), true);
    return checkPlacement(page, { rereadStages: true });
  };
  await refresh();
  await expect.poll(() => workspace.snapshot().copiedCues).toEqual(["1"]);
  // The spy is set before the show starts, so that it catches the reading made on going live. That
  // reading must settle as false before the copy is deleted; otherwise the refused state might
  // never occur in this test.
  const reading = vi.spyOn(workspace.authoring, "confirmPlacedRevision");
  await startShow();
  await expect.poll(() => reading.mock.settledResults).toEqual([{ type: "fulfilled", value: false }]);

  hamlet.delete(copy);
  // The show stays live here, so the refresh alone has to arm the input.
  await refresh();
  await expect.poll(() => workspace.snapshot()).toMatchObject({ copiedCues: [], input: { armed: true } });
  await go(2);
  await expect.poll(() => running.show.projectionState.localProjectionIndex).toBe(2);
});

test("a GO also works days later, when the system has deleted its old temporary files", async () => {
  await act({ type: "end_show" });
  for (const file of readdirSync(temporary)) rmSync(path.join(temporary, file), { recursive: true });
  await goLive();
  await go(1);
  await expect.poll(() => running.show.projectionState.localProjectionIndex).toBe(1);
});
