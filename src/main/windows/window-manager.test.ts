/*
 * Runs the real window manager against a double of the desktop shell, whose displays, windows and
 * pages the tests control directly. A typical test opens windows through the manager, simulates an
 * event such as a crash or an unplugged display, and then reads the window doubles, the snapshots
 * pushed to their pages and the reported events. Timers are faked, so delayed work such as
 * reopening a window happens when a test advances the clock. Snapshots come from two replaceable
 * builder functions, which lets a test change the show's content while windows are open.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { controllerSnapshot, projectionSnapshot } from "../../../tests/builders/snapshots";
import { displayDouble } from "../../../tests/shell-double/displays-double";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import type { PageDouble, WindowDouble } from "../../../tests/shell-double/windows-double";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import {
  CLOSE_CONTROLS_MENU_PUSH,
  PROJECTION_SNAPSHOT_PUSH,
} from "../../common/contract/requests/projection-window-requests";
import { SHOW_KEY_PUSH } from "../../common/contract/requests/show-requests";
import { rendererUrl } from "../../common/page-address";
import { OperatorPreferences } from "../preferences/operator-preferences";
import { isWindowIn } from "./window-layout";
import { DodazezevWindowManager } from "./window-manager";

let shell: ShellDouble;
let manager: DodazezevWindowManager;
let buildConsole: () => DodazezevSnapshot;
let buildOutput: (outputId: ProjectionOutputId) => ProjectionOutputSnapshot;
/**
 * These mocks are shared by the whole file, so their recorded calls have to be cleared before each
 * test.
 */
const events = {
  onControllerGone: vi.fn(),
  onWindowStateChanged: vi.fn(),
  onProjectionMetricsChanged: vi.fn(),
  onProjectionCloseRequested: vi.fn(),
  onProjectionInterrupted: vi.fn(),
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  shell = new ShellDouble();
  buildConsole = controllerSnapshot;
  // The builder's snapshot gets the requested output's ID, so that several outputs can use the
  // same sample.
  buildOutput = (outputId) => ({ ...projectionSnapshot(), outputId });
  manager = new DodazezevWindowManager({
    shell,
    bridgeRoot: "/bridge",
    preferences: new OperatorPreferences(),
    locale: () => "en",
    // The show has no "screen-c" here, so previews for it are refused. The other outputs have a
    // 16:9 canvas.
    outputCanvas: (outputId) => (outputId === "screen-c" ? null : { width: 1920, height: 1080 }),
    // The variable is read at each call. Passing the function itself would keep the first one, and
    // a test couldn't replace it later.
    controllerSnapshot: () => buildConsole(),
    projectionSnapshot: (outputId) => buildOutput(outputId),
    ...events,
  });
});
afterEach(() => {
  // Disposing comes first, so that pending updates are cancelled with the same faked timer
  // functions that scheduled them.
  manager.dispose();
  vi.useRealTimers();
});

/**
 * Opens an output and lets its window paint, so that a test starts with a picture already pushed.
 * It returns the newest window, which matters when the same output is opened again.
 */
function openProjection(outputId: ProjectionOutputId = "main", displayId = "2"): WindowDouble {
  expect(manager.openNamedProjection(outputId, displayId)).toBe(true);
  const window = shell.windows.last;
  window.paint();
  return window;
}

/**
 * Other messages reach the page too, such as the one that closes its menu, so the search is by
 * name. Despite the cast, the result is undefined if no picture was pushed.
 */
const lastPicture = (page: PageDouble) =>
  page.pushes.findLast(({ name }) => name === PROJECTION_SNAPSHOT_PUSH.name)
    ?.payload as ProjectionOutputSnapshot;

/**
 * Closed outputs are listed as well, which is how a test can read why an output was lost.
 */
const outputState = (outputId: ProjectionOutputId) =>
  manager.getProjectionState().outputs.find((output) => output.outputId === outputId);

test("only accepts requests from the right page in its own window", () => {
  manager.createController();
  const controllerPage = shell.windows.last.page;
  const projectionPage = openProjection().page;
  const from = (page: PageDouble, frameUrl: string | null) => ({ pageId: page.id, frameUrl });

  expect(manager.isTrustedSender(from(controllerPage, rendererUrl("controller")), "controller")).toBe(true);
  expect(manager.getProjectionOutputId(from(projectionPage, rendererUrl("projection")))).toBe("main");
  // The page is the right one in these cases, but its address isn't: even a query or a fragment
  // after the expected address is enough to refuse the request, and so is a frame without an
  // address.
  for (const frameUrl of [`${rendererUrl("controller")}?x`, `${rendererUrl("controller")}#a`, null]) {
    expect(manager.isTrustedSender(from(controllerPage, frameUrl), "controller")).toBe(false);
  }
  // A correct address doesn't help a page that belongs to the other kind of window, because the
  // page ID is compared as well.
  expect(manager.isTrustedSender(from(projectionPage, rendererUrl("controller")), "controller")).toBe(false);
  expect(manager.getProjectionOutputId(from(controllerPage, rendererUrl("projection")))).toBeNull();

  manager.closeProjection();
  // The page ID is looked up among the open outputs, so a page loses its rights as soon as its
  // output closes.
  expect(manager.getProjectionOutputId(from(projectionPage, rendererUrl("projection")))).toBeNull();
});

test("keeps the controller window while an output is open", () => {
  const controller = manager.createController() as WindowDouble;
  openProjection();
  controller.askToClose();
  expect(controller.isDestroyed).toBe(false);
  // A refused request to close brings the console to the front instead.
  expect(controller.focusCount).toBe(1);
  manager.closeProjection();
  controller.askToClose();
  expect(controller.isDestroyed).toBe(true);
});

test("reopens the controller window when its page crashes, with longer and longer delays", async () => {
  manager.createController();
  // Crashes the newest controller window and checks that it comes back after exactly this delay:
  // not yet one millisecond before, but then with the next one. Without a delay there is no
  // earlier moment to check.
  const dieAndWait = async (pauseMs: number) => {
    const count = shell.windows.opened.length;
    shell.windows.last.page.die("killed");
    expect(manager.isControllerReturning).toBe(true);
    await vi.advanceTimersByTimeAsync(Math.max(0, pauseMs - 1));
    if (pauseMs > 0) expect(shell.windows.opened).toHaveLength(count);
    await vi.advanceTimersByTimeAsync(1);
    expect(shell.windows.opened).toHaveLength(count + 1);
    expect(manager.isControllerReturning).toBe(false);
  };
  await dieAndWait(0);
  await dieAndWait(500);
  await dieAndWait(1000);

  // After disposal a crash must not open a window, even after a minute, which is far longer than
  // the delays above.
  manager.dispose();
  const count = shell.windows.opened.length;
  shell.windows.last.page.die("crashed");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(shell.windows.opened).toHaveLength(count);
});

test("after a crash, the controller window opens where it was, or beside the outputs if the whole program died", async () => {
  manager.createController();
  const { last: lost } = shell.windows;
  lost.page.die();
  await vi.advanceTimersByTimeAsync(0);
  expect(shell.windows.last.options.place).toEqual(lost.place);

  const { last: controller } = shell.windows;
  const isOn = (id: number) => isWindowIn(displayDouble(id).bounds, controller.bounds);
  // With only display 1 remembered, the console goes to display 2, the first one in the list that
  // is free.
  await manager.rememberDisplay("main", "1");
  manager.moveControllerFromOutputs();
  expect(isOn(2)).toBe(true);
  // Now all three displays are remembered by some output. None is free, so the console stays where
  // it was.
  await manager.rememberDisplay("screen-b", "2");
  await manager.rememberDisplay("screen-c", "3");
  manager.moveControllerFromOutputs();
  expect(isOn(2)).toBe(true);
});

test("a new output is black until the operator ends that", () => {
  // The guide is switched on in the show's own model, so that its absence from the black picture
  // proves that blackening has removed it.
  const model = { ...projectionSnapshot().model, safeAreaGuideActive: true };
  buildOutput = (outputId) => ({ ...projectionSnapshot(), outputId, model });
  const { page } = openProjection();
  // The cue index survives in the black model, because reports about an earlier picture are
  // recognised by it.
  expect(lastPicture(page).model).toMatchObject({
    mode: "blackout",
    safeAreaGuideActive: false,
    text: "",
    roleLabel: null,
    previousLine: null,
    debug: { cueIndex: 1 },
  });
  // The event that announces the change is only a mock here, so the test has to broadcast the new
  // picture itself.
  manager.clearProjectionRecovery();
  manager.broadcastSnapshot();
  expect(lastPicture(page).model).toEqual(model);
});

test("a new output shows a settings preview at once, but not after a loss", async () => {
  const preview = { ...projectionSnapshot().model, text: "Preview" };
  // This output has no canvas, so the preview is refused before it is stored.
  expect(manager.presentProjectionSettingsPreview("screen-c", () => preview)).toBe(false);
  const window = openProjection();
  expect(manager.presentProjectionSettingsPreview("main", () => preview)).toBe(true);
  expect(lastPicture(window.page).model.text).toBe("Preview");

  window.page.die();
  await vi.advanceTimersByTimeAsync(0);
  shell.windows.last.paint();
  // The preview is accepted again, but the reopened output is held black, and blackening is
  // applied after the preview has replaced the model.
  manager.presentProjectionSettingsPreview("main", () => preview);
  expect(lastPicture(shell.windows.last.page).model.mode).toBe("blackout");
});

test("the titles of open outputs change with the language", () => {
  const window = openProjection();
  // The title follows the language of the snapshot, not the manager's locale option, which still
  // returns "en". It is set only if the language differs from that of the window's previous
  // picture.
  buildOutput = (outputId) => ({ ...projectionSnapshot(), outputId, locale: "de" });
  manager.broadcastSnapshot();
  expect(window.title).toBe("Orrivane Cue Vezevod-Projektionsausgabe");
});

test("only one output can open on a display, and a refused one changes nothing", () => {
  const main = openProjection("main", "2");
  expect(manager.openNamedProjection("screen-b", "2")).toBe(false);
  // Display 99 doesn't exist. The refusal has to come before the output's present window is
  // closed, or the audience would lose its picture.
  expect(manager.openNamedProjection("main", "99")).toBe(false);
  expect(main.isDestroyed).toBe(false);
  expect(shell.windows.opened).toHaveLength(1);
  openProjection("screen-b", "3");
});

test("a lost window is reopened once, black, and after another loss its place stays black", async () => {
  const first = openProjection();
  // Ends the black of a newly opened output, so that the black seen later can only come from the
  // loss.
  manager.clearProjectionRecovery();
  first.page.die();
  expect(first.isDestroyed).toBe(true);
  await vi.advanceTimersByTimeAsync(0);
  const second = shell.windows.last;
  second.paint();
  expect(outputState("main")).toMatchObject({ open: true, recovery: "output_reopened_black" });
  expect(lastPicture(second.page).model.mode).toBe("blackout");

  // The second loss is a hanging page rather than a crash. It still counts, so no further window
  // is scheduled and the output is reported as failed.
  second.page.hang();
  await vi.advanceTimersByTimeAsync(0);
  expect(outputState("main")).toMatchObject({ open: false, recovery: "output_failed" });
  expect(
    events.onProjectionInterrupted.mock.calls.map(([event]) => [event.reason, event.recoveryScheduled]),
  ).toEqual([
    ["renderer_crash", true],
    ["renderer_unresponsive", false],
  ]);
  // The display isn't released although no window is open, so that the desktop doesn't appear
  // before the audience.
  expect(shell.windows.releasedDisplays).toEqual([]);
});

test.each([
  { name: "the output is closed", end: () => manager.closeProjection(), released: [2] },
  { name: "the output opens on another display", end: () => openProjection("main", "3"), released: [2] },
  { name: "all outputs are closed", end: () => manager.closeAllProjections(), released: ["all"] },
])("the place of a lost window stays black until $name", async ({ end, released }) => {
  openProjection();
  // The first loss reopens the window and the second one doesn't, which leaves a display that is
  // held black without a window.
  for (const _ of ["reopened", "given up"]) {
    shell.windows.last.page.die();
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(shell.windows.releasedDisplays).toEqual([]);
  end();
  expect(shell.windows.releasedDisplays).toEqual(released);
});

test("reports that a lost window couldn't be reopened", async () => {
  const window = openProjection();
  // Replaced after the first window has opened, so that only the attempt to reopen it fails.
  vi.spyOn(shell.windows, "open").mockImplementation(() => {
    throw new Error("No window.");
  });
  window.page.die();
  await vi.advanceTimersByTimeAsync(0);
  expect(outputState("main")).toMatchObject({ open: false, recovery: "output_failed" });
  expect(events.onProjectionInterrupted).toHaveBeenLastCalledWith({
    outputId: "main",
    displayId: "2",
    reason: "load_failed",
    recoveryScheduled: false,
  });
});

test("reports sizes in the display's own pixels", () => {
  // The display keeps its resolution of 1920 by 1080 but now measures 1280 by 720 units. One unit
  // is therefore 1.5 pixels, and a window of 1280 units is reported as 1920 pixels wide.
  shell.displays.change(2, { bounds: { x: 1280, y: 0, width: 1280, height: 720 } });
  openProjection("main", "2").setBounds({ x: 1280, y: 0, width: 1280, height: 720 });
  expect(manager.displaySummaries("en")[1]?.bounds).toMatchObject({ width: 1920, height: 1080 });
  expect(manager.projectionViewport("main")).toEqual({ width: 1920, height: 1080 });
});

test("lists mirrored displays once, as the one that an output uses or remembers", async () => {
  const offered = () => manager.displaySummaries("en").map(({ id }) => id);
  expect(offered()).toEqual(["1", "2", "3"]);
  const [first] = shell.displays.list();
  // With equal bounds, display 2 now mirrors display 1. Unless an output uses or remembers one of
  // them, the first is offered.
  shell.displays.change(2, { bounds: first?.bounds });
  expect(offered()).toEqual(["1", "3"]);
  await manager.rememberDisplay("screen-b", "2");
  expect(offered()).toEqual(["2", "3"]);
  // An open output outweighs a remembered display, so display 1 is offered again although
  // "screen-b" still remembers display 2.
  openProjection("main", "1");
  expect(offered()).toEqual(["1", "3"]);
});

test("closes the outputs of an unplugged display, and doesn't reopen them when it comes back", () => {
  const window = openProjection("main", "2");
  const other = openProjection("screen-b", "3");
  // Kept because the same display is plugged in again later.
  const [, display] = shell.displays.list();
  const { x, y, width } = window.bounds;
  // The desktop moves the window before it reports the unplugged display.
  window.setBounds({ ...window.bounds, x: 0 });
  shell.displays.unplug(2);
  expect(window.isDestroyed).toBe(true);
  expect(other.isDestroyed).toBe(false);
  if (display) shell.displays.plugIn(display);
  expect(outputState("main")).toMatchObject({ open: false, recovery: "display_removed" });
  // The position that the desktop forced on the window isn't remembered: the output opens where it
  // was before the display was unplugged.
  expect(openProjection("main", "2").bounds).toMatchObject({ x, y, width });
});

test("an output forwards the show's keys to the console, and only returns the keyboard focus if it has it", () => {
  const controller = manager.createController() as WindowDouble;
  const output = openProjection("main", "2");
  const sender = { pageId: output.page.id, frameUrl: rendererUrl("projection") };
  manager.pressShowKey(sender, "ArrowRight");
  // F5 isn't a key of the show, and the next request has no frame address. Neither may reach the
  // console.
  manager.pressShowKey(sender, "F5");
  manager.pressShowKey({ ...sender, frameUrl: null }, "ArrowRight");
  expect(controller.page.pushes.filter(({ name }) => name === SHOW_KEY_PUSH.name)).toEqual([
    { name: SHOW_KEY_PUSH.name, payload: "ArrowRight" },
  ]);

  manager.returnKeyboard(sender);
  expect(controller.focusCount).toBe(0);
  output.hasKeyboard = true;
  manager.returnKeyboard(sender);
  expect(controller.focusCount).toBe(1);
  expect(lastPicture(output.page).quickControls.coversConsole).toBe(false);

  // The output now lies over the console. Focusing the console would bring it in front of the
  // audience's picture, so the focus count stays at 1.
  output.setBounds(controller.bounds);
  manager.returnKeyboard(sender);
  expect(controller.focusCount).toBe(1);
  // The flag is worked out when a snapshot is built, so the page learns about the overlap only
  // with the next broadcast.
  manager.broadcastSnapshot();
  expect(lastPicture(output.page).quickControls.coversConsole).toBe(true);
});

test("an output is assigned to the display to which the user has moved its window", () => {
  const window = openProjection("main", "1");
  // The window moves from display 1 to 2 as a normal window, and then from 2 to 3 in full screen.
  // The displays lie side by side, each 1920 wide.
  for (const isFullScreen of [false, true]) {
    const displayId = isFullScreen ? 3 : 2;
    window.setFullScreen(isFullScreen);
    window.setBounds({ ...window.bounds, x: window.bounds.x + 1920 });
    window.emit("displayChanged", { displayId, refuse: () => expect.unreachable() });
    expect(outputState("main")).toMatchObject({ open: true, displayId: `${displayId}` });
    // The new display counts as occupied at once, so another output can't open there.
    expect(manager.openNamedProjection("screen-b", `${displayId}`)).toBe(false);
  }
  // The output no longer belongs to the display on which it was opened, so unplugging that one
  // must not close it.
  shell.displays.unplug(1);
  expect(window.isDestroyed).toBe(false);

  manager.closeProjection();
  const { bounds, isFullScreen } = openProjection("main", "3");
  // Both the place and full screen are remembered. The window started 173 from the left edge of
  // display 1, and two moves of 1920 bring it to 4013.
  expect([bounds.x, isFullScreen]).toEqual([2 * 1920 + 173, true]);
  shell.displays.unplug(3);
  expect(outputState("main")).toMatchObject({ open: false, recovery: "display_removed" });
});

test("an output that was moved over another one keeps its display, and reopens there after a crash", async () => {
  const window = openProjection("main", "2");
  openProjection("screen-b", "3");
  const refuse = vi.fn();
  window.setBounds({ ...window.bounds, x: window.bounds.x + 1920 });
  // "screen-b" already occupies display 3, so the move is refused and "main" stays assigned to
  // display 2, whatever the window's bounds say.
  window.emit("displayChanged", { displayId: 3, refuse });
  expect(refuse).toHaveBeenCalledOnce();
  window.page.die();
  await vi.advanceTimersByTimeAsync(0);
  expect(outputState("main")).toMatchObject({
    open: true,
    displayId: "2",
    recovery: "output_reopened_black",
  });
  expect(outputState("screen-b")).toMatchObject({ open: true, displayId: "3" });
});

test("Escape closes the menu, then leaves full screen, then closes the output", () => {
  const window = openProjection();
  const { page } = window;
  // The request to mark the menu as open is ignored unless it comes with the address of a
  // projection page.
  page.url = rendererUrl("projection");
  window.setFullScreen(true);
  manager.setControlsMenuOpen({ pageId: page.id, frameUrl: page.url }, true);

  // A repeated key press is ignored, so that holding Escape down doesn't run through all the steps
  // and close the output.
  page.press({ key: "Escape", isRepeat: true });
  expect(window.isFullScreen).toBe(true);
  page.press({ key: "Escape" });
  expect(page.pushes.at(-1)?.name).toBe(CLOSE_CONTROLS_MENU_PUSH.name);
  expect(window.isFullScreen).toBe(true);
  // The page hasn't reported that its menu is closed, yet this press already leaves full screen.
  // The first press must have cleared the menu's state.
  page.press({ key: "Escape" });
  expect(window.isFullScreen).toBe(false);
  expect(events.onProjectionCloseRequested).not.toHaveBeenCalled();
  page.press({ key: "Escape" });
  expect(events.onProjectionCloseRequested).toHaveBeenCalledWith({ outputId: "main", displayId: "2" });
});

test("after the desktop has closed a window, its open menu no longer matters", async () => {
  const window = openProjection();
  window.page.url = rendererUrl("projection");
  manager.setControlsMenuOpen({ pageId: window.page.id, frameUrl: window.page.url }, true);
  window.askToClose();
  await vi.advanceTimersByTimeAsync(0);
  openProjection().page.press({ key: "Escape" });
  // If the old window's menu still counted as open, this Escape would only have asked the page to
  // close it, and no close request would be reported.
  expect(events.onProjectionCloseRequested).toHaveBeenCalledOnce();
});

test("a window is replaced to change its transparency, with the same picture in the same place", () => {
  const before = openProjection();
  // Without this the output would still be black, and the test couldn't tell whether the
  // replacement keeps the picture.
  manager.clearProjectionRecovery();
  before.setFullScreen(true);
  expect(manager.setProjectionTransparent("main", true)).toBe(true);
  const after = shell.windows.last;
  after.paint();
  expect(before.isDestroyed).toBe(true);
  expect(after.options).toMatchObject({ isTransparent: true, hasShadow: false });
  expect(after.isFullScreen).toBe(true);
  expect(lastPicture(after.page)).toMatchObject({
    quickControls: { transparent: true },
    model: { mode: "cue" },
  });

  // A transparent page has no background behind its captions, and would perhaps show black text on black.
  shell.windows.supportsTransparency = false;
  // The operator's setting is still stored, but each snapshot combines it with what the desktop
  // supports at that moment.
  manager.broadcastSnapshot();
  expect(lastPicture(after.page).quickControls.transparent).toBe(false);
});

test("updates the projection windows before it builds the console's snapshot", () => {
  manager.createController();
  const { pushes } = openProjection().page;
  const pushesBefore = pushes.length;
  let pushesByThen = 0;
  // Records how many pictures the output has received by the time the console's snapshot is built.
  // Building the console's first would leave the count unchanged.
  buildConsole = () => {
    pushesByThen = pushes.length;
    return controllerSnapshot();
  };
  manager.broadcastSnapshot();
  expect(pushesByThen).toBe(pushesBefore + 1);
});

test("a step updates the console after the outputs have painted, or when they take too long", () => {
  manager.createController();
  const { pushes } = shell.windows.last.page;
  openProjection();
  const pushesBefore = pushes.length;
  manager.broadcastControllerAfterOutputs();
  // A change of the phones right after the step doesn't update the console earlier.
  manager.broadcastControllerSoon();
  // Less than the limit of 250 ms, so the console is still waiting for the outputs.
  vi.advanceTimersByTime(100);
  expect(pushes).toHaveLength(pushesBefore);
  // Reports that the outputs have painted. The console is updated now and the waiting timer is
  // cancelled, so running all timers adds no second update.
  manager.broadcastControllerSnapshot();
  vi.runAllTimers();
  expect(pushes).toHaveLength(pushesBefore + 1);

  manager.broadcastControllerAfterOutputs();
  // Nobody reports a painted picture this time, so the limit itself triggers the update.
  vi.advanceTimersByTime(300);
  expect(pushes).toHaveLength(pushesBefore + 2);
});

test("if the picture of an output can't be built, only that output becomes black", () => {
  vi.spyOn(console, "error").mockImplementation(() => undefined);
  manager.createController();
  const controllerPage = shell.windows.last.page;
  const main = openProjection("main", "2");
  const other = openProjection("screen-b", "3");
  manager.clearProjectionRecovery();
  // Gives both windows a picture with a cue. The black replacement is made from the last picture,
  // so there has to be one.
  manager.broadcastSnapshot();
  expect(lastPicture(main.page).model.mode).toBe("cue");
  const pushesBefore = controllerPage.pushes.length;
  buildOutput = (outputId) => {
    // The message contains caption text, which must not end up in the log. Only the kind of error
    // is written there.
    if (outputId === "main") throw new Error("secret caption");
    return { ...projectionSnapshot(), outputId };
  };
  manager.broadcastSnapshot();
  // The failure of one output stops neither the console's update nor that of the output after it.
  expect(controllerPage.pushes).toHaveLength(pushesBefore + 1);
  expect(lastPicture(main.page).model).toMatchObject({ mode: "blackout", text: "" });
  expect(lastPicture(other.page).model.mode).toBe("cue");
  expect(JSON.stringify(vi.mocked(console.error).mock.calls)).not.toContain("secret");
});
