import path from "node:path";
import { PROJECTION_OUTPUT_IDS, type ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { DisplaySummary, DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import {
  CLOSE_CONTROLS_MENU_PUSH,
  PROJECTION_SNAPSHOT_PUSH,
} from "../../common/contract/requests/projection-window-requests";
import { CONTROLLER_SNAPSHOT_PUSH, SHOW_KEY_PUSH } from "../../common/contract/requests/show-requests";
import { errorKind } from "../../common/error-kind";
import { isTrustedRendererUrl, type RendererKind } from "../../common/page-address";
import { dodazezevCopy } from "../../common/texts/dodazezev-copy";
import { projectionToolbarCopy } from "../../common/texts/projection-toolbar-copy";
import { inTheMiddleOf, overlaps } from "../../shell/areas";
import type { Display, RequestSender, Shell, ShellWindow, Size } from "../../shell/contract";
import type { OperatorPreferences } from "../preferences/operator-preferences";
import { ControllerWindow } from "./controller-window";
import { listDisplaySummaries } from "./display-summaries";
import type { OutputRuntimeSnapshot } from "./output-runtime-registry";
import { type ProjectionWindowEvents, ProjectionWindows } from "./projection-windows";
import {
  DEFAULT_ASPECT_RATIO,
  resolveProjectionWindowAspectRatio,
  type WindowMoveDirection,
} from "./window-layout";

export type ProjectionModel = ProjectionOutputSnapshot["model"];
/** Returns the model of a settings preview, or null to show the output's own. */
export type SettingsPreviewModel = () => ProjectionModel | null;

/** The console is updated after this time even if an output hasn't painted its picture. */
const OUTPUTS_PAINT_LIMIT_MS = 250;

interface WindowManagerOptions extends ProjectionWindowEvents {
  readonly shell: Pick<Shell, "windows" | "displays">;
  /** Folder of the preload scripts. */
  readonly bridgeRoot: string;
  readonly preferences: OperatorPreferences;
  readonly locale: () => string;
  /** Canvas of the output's captions, or null if the show doesn't have this output. */
  readonly outputCanvas: (outputId: ProjectionOutputId) => Size | null;
  readonly controllerSnapshot: () => DodazezevSnapshot;
  readonly projectionSnapshot: (outputId: ProjectionOutputId, displayId: string) => ProjectionOutputSnapshot;
  /** The controller window was closed, or its page has crashed. */
  readonly onControllerGone: () => void;
}

/** Owns all windows. Opens and closes them, checks which page has sent a request, and keeps all pages up to date. */
export class DodazezevWindowManager {
  readonly #options: WindowManagerOptions;
  readonly #preferences: OperatorPreferences;
  readonly #controller: ControllerWindow;
  readonly #projections: ProjectionWindows;
  readonly #lastPictures = new WeakMap<ShellWindow, ProjectionOutputSnapshot>();
  readonly #settingsPreviews = new Map<ProjectionOutputId, SettingsPreviewModel>();
  /** The console's update in the next turns of the event loop. */
  #controllerPush: NodeJS.Immediate | undefined;
  /** The console's update that waits for the outputs. */
  #laterControllerPush: NodeJS.Timeout | undefined;

  constructor(options: WindowManagerOptions) {
    this.#options = options;
    const { shell, bridgeRoot } = options;
    this.#preferences = options.preferences;
    this.#preferences.onWritten = () => this.broadcastControllerSoon();
    this.#controller = new ControllerWindow({
      shell,
      bridgeScript: path.join(bridgeRoot, "controller-bridge.js"),
      title: () => dodazezevCopy(options.locale()).title,
      mayClose: () => !this.getProjectionState().open,
      onGone: options.onControllerGone,
    });
    this.#projections = new ProjectionWindows(
      {
        shell,
        preferences: this.#preferences,
        bridgeScript: path.join(bridgeRoot, "projection-bridge.js"),
        events: options,
        windowTitle: () => projectionToolbarCopy(options.locale()).windowTitle,
        aspectRatio: (outputId) => this.resolveOutputAspectRatio(outputId),
        pushSnapshot: (outputId) => this.#pushProjectionSnapshot(outputId),
        pushCloseControlsMenu: (window) => sendToHealthyRenderer(window, CLOSE_CONTROLS_MENU_PUSH.name),
        onFirstPaint: () => this.broadcastSnapshot(),
      },
      (outputId) => this.#settingsPreviews.has(outputId),
    );
  }

  // The controller window

  createController(): ShellWindow {
    return this.#controller.open();
  }

  /** Opens the window at the start of the program. It stays hidden until `isReady` resolves. */
  createHiddenController(isReady: Promise<unknown>): ShellWindow {
    return this.#controller.openHidden(isReady);
  }

  /** Moves the console to a display on which no output will reopen, if there is one. */
  moveControllerFromOutputs(): void {
    const { displays } = this.#options.shell;
    const taken = displays.list().filter(({ id }) => this.#isRemembered(String(id)));
    const isFree = ({ bounds }: Display) => !taken.some((display) => overlaps(display.bounds, bounds));
    const display = [displays.primary(), ...displays.list()].find(isFree);
    const { window } = this.#controller;
    if (display && window) window.setBounds(inTheMiddleOf(display.workArea, window.contentSize));
  }

  focusController(): ShellWindow {
    return this.#controller.open();
  }

  closeController(): Promise<void> {
    return this.#controller.close();
  }

  /** The controller window, or null while it is closed. */
  get controllerWindow(): ShellWindow | null {
    return this.#controller.window;
  }

  /** The controller's page has crashed, and its window is about to be reopened. */
  get isControllerReturning(): boolean {
    return this.#controller.isReturning;
  }

  // Senders of requests

  isTrustedSender(sender: RequestSender, kind: RendererKind): boolean {
    const window =
      kind === "controller"
        ? this.#controller.window
        : this.#projections.openOutputs().find((output) => output.window.page.id === sender.pageId)?.window;
    return (
      window !== null &&
      window !== undefined &&
      !window.isDestroyed &&
      window.page.id === sender.pageId &&
      sender.frameUrl !== null &&
      isTrustedRendererUrl(sender.frameUrl, kind)
    );
  }

  /** The output whose own page has sent the request, or null. */
  getProjectionOutputId(sender: RequestSender): ProjectionOutputId | null {
    if (!this.isTrustedSender(sender, "projection")) return null;
    const own = this.#projections.openOutputs().find(({ window }) => window.page.id === sender.pageId);
    return own?.outputId ?? null;
  }

  // Updates. They always contain the whole snapshot, so that the next one makes up for a lost one.

  /**
   * Updates the projection windows first, because the audience waits for them. The console's snapshot takes longer to
   * build.
   */
  broadcastSnapshot(): void {
    this.broadcastProjectionSnapshots();
    this.broadcastControllerSnapshot();
  }

  broadcastProjectionSnapshots(): void {
    for (const { outputId } of this.#projections.openOutputs()) {
      guarded(outputId, () =>
        this.#projections.syncAspectRatio(outputId, this.resolveOutputAspectRatio(outputId)),
      );
      this.#pushProjectionSnapshot(outputId);
    }
  }

  /** Updates the console once for all changes in the current turn of the event loop. */
  broadcastControllerSoon(): void {
    if (this.#laterControllerPush) return;
    const push = () => this.broadcastControllerSnapshot();
    // Building the snapshot takes milliseconds. The HTTP client sends the cue to the phones in the next turn, so wait
    // for the one after it.
    this.#controllerPush ??= setImmediate(() => {
      this.#controllerPush = setImmediate(push);
    });
  }

  /**
   * Updates the console when the outputs have painted, because it would delay them on a slow processor. The caller
   * reports that by calling `broadcastControllerSnapshot`.
   */
  broadcastControllerAfterOutputs(): void {
    if (this.getProjectionState().open) {
      const update = () => this.broadcastControllerSnapshot();
      this.#laterControllerPush ??= setTimeout(update, OUTPUTS_PAINT_LIMIT_MS);
    } else this.broadcastControllerSoon();
  }

  broadcastControllerSnapshot(): void {
    this.#cancelControllerPushes();
    const { window } = this.#controller;
    if (!window) return;
    guarded("controller", () =>
      sendToHealthyRenderer(window, CONTROLLER_SNAPSHOT_PUSH.name, this.#options.controllerSnapshot()),
    );
  }

  /** What the output's window shows now, including black and previews. */
  projectionSnapshot(outputId: ProjectionOutputId, displayId: string): ProjectionOutputSnapshot {
    const base = this.#options.projectionSnapshot(outputId, displayId);
    const presented = this.#settingsPreviews.get(outputId)?.() ?? base.model;
    const model: ProjectionModel = this.isHeldBlack(outputId) ? blackened(presented) : presented;
    return {
      ...base,
      quickControls: {
        ...base.quickControls,
        safeAreaGuideActive: model.safeAreaGuideActive,
        transparent: this.isOutputTransparent(outputId),
        canBeTransparent: this.#options.shell.windows.supportsTransparency,
        coversConsole: this.#coversConsole(outputId),
        fullscreen: this.isOutputFullscreen(outputId),
      },
      model,
    };
  }

  getProjectionState(): { readonly open: boolean; readonly outputs: readonly OutputRuntimeSnapshot[] } {
    const outputs = this.#projections.states();
    return { open: outputs.some((output) => output.open), outputs };
  }

  /** Whether the output is black, even if the show has a picture. */
  isHeldBlack(outputId: ProjectionOutputId): boolean {
    return this.#projections.isHeldBlack(outputId);
  }

  /** Lost outputs keep their warning, because they show no captions until the operator opens them again. */
  endBlackOfOpenOutputs(): void {
    for (const { outputId } of this.#projections.openOutputs()) this.#projections.endBlack(outputId);
    this.#options.onWindowStateChanged();
  }

  /** Ends the black of one output, or of all. */
  clearProjectionRecovery(outputId?: ProjectionOutputId): void {
    this.#projections.endBlack(outputId);
    this.#options.onWindowStateChanged();
  }

  displaySummaries(locale: string): readonly DisplaySummary[] {
    // Only built when needed, because it takes long and this is called for every update.
    const unnamed = () => dodazezevCopy(locale).display;
    const outputs = this.#projections.states();
    const isInUse = (id: string) => outputs.some(({ open, displayId }) => open && displayId === id);
    const isRemembered = (id: string) => this.#isRemembered(id);
    return listDisplaySummaries(this.#options.shell.displays, { isInUse, isRemembered, unnamed });
  }

  dispose(): void {
    this.#cancelControllerPushes();
    this.#controller.dispose();
    this.#settingsPreviews.clear();
    this.#projections.dispose();
  }

  // Projection windows

  openProjection(displayId: string): boolean {
    return this.openNamedProjection("main", displayId);
  }

  openNamedProjection(outputId: ProjectionOutputId, displayId: string): boolean {
    return this.#projections.open(outputId, displayId);
  }

  closeProjection(outputId: ProjectionOutputId = "main"): void {
    this.#projections.close(outputId);
  }

  closeAllProjections(): void {
    this.#projections.closeAll();
  }

  toggleProjectionFullscreen(sender: RequestSender): boolean | null {
    const outputId = this.getProjectionOutputId(sender);
    return outputId && this.#projections.toggleFullScreen(outputId);
  }

  requestProjectionClose(sender: RequestSender): boolean {
    const outputId = this.getProjectionOutputId(sender);
    return outputId !== null && this.#projections.requestClose(outputId);
  }

  setControlsMenuOpen(sender: RequestSender, open: unknown): void {
    const outputId = this.getProjectionOutputId(sender);
    if (outputId && typeof open === "boolean") this.#projections.setControlsMenuOpen(outputId, open);
  }

  /** Forwards a key of the show to the console, which knows what the key does. */
  pressShowKey(sender: RequestSender, code: unknown): void {
    const key = SHOW_KEY_PUSH.payload.safeParse(code);
    const { window } = this.#controller;
    if (!window || !key.success || !this.getProjectionOutputId(sender)) return;
    sendToHealthyRenderer(window, SHOW_KEY_PUSH.name, key.data);
  }

  /** Returns the keyboard focus to the console, so that its next key controls the show. */
  returnKeyboard(sender: RequestSender): void {
    const outputId = this.getProjectionOutputId(sender);
    const { window: controller } = this.#controller;
    if (!outputId || !controller || controller.isMinimized) return;
    if (!this.#projections.liveWindow(outputId)?.hasKeyboard) return;
    // Focusing the console also brings it to the front, where it would cover the audience's picture.
    if (!this.#coversConsole(outputId)) controller.focus();
  }

  /** Where transparent windows aren't supported, the setting is kept but has no effect. */
  isOutputTransparent(outputId: ProjectionOutputId): boolean {
    const { supportsTransparency } = this.#options.shell.windows;
    return supportsTransparency && this.#preferences.transparentOutputs.has(outputId);
  }

  setProjectionTransparent(outputId: ProjectionOutputId, transparent: boolean): boolean {
    return this.#projections.setTransparent(outputId, transparent);
  }

  isOutputFullscreen(outputId: ProjectionOutputId): boolean {
    return this.#projections.liveWindow(outputId)?.isFullScreen ?? false;
  }

  moveProjectionWindow(outputId: ProjectionOutputId, direction: WindowMoveDirection): boolean {
    return this.#projections.move(outputId, direction);
  }

  /** In the display's own pixels, like the canvas that it is compared with. */
  projectionViewport(outputId: ProjectionOutputId): Size | null {
    const output = this.#projections.liveOutput(outputId);
    if (!output) return null;
    const display = this.#options.shell.displays.list().find(({ id }) => String(id) === output.displayId);
    const pixelsPerUnit = display ? display.resolution.width / display.bounds.width : 1;
    const { width, height } = output.window.contentSize;
    return { width: width * pixelsPerUnit, height: height * pixelsPerUnit };
  }

  resolveOutputAspectRatio(outputId: ProjectionOutputId): number {
    const canvas = this.#options.outputCanvas(outputId);
    return canvas ? resolveProjectionWindowAspectRatio(canvas) : DEFAULT_ASPECT_RATIO;
  }

  // Previews of unsaved settings on a projection window

  presentProjectionSettingsPreview(
    outputId: ProjectionOutputId,
    resolveModel: SettingsPreviewModel,
  ): boolean {
    if (!this.#options.outputCanvas(outputId)) return false;
    this.#settingsPreviews.set(outputId, resolveModel);
    if (!this.#projections.endBlackForPreview(outputId)) return true;
    this.#projections.syncAspectRatio(outputId, this.resolveOutputAspectRatio(outputId));
    this.#pushProjectionSnapshot(outputId);
    return true;
  }

  clearProjectionSettingsPreviews(): void {
    if (this.#settingsPreviews.size === 0) return;
    this.#settingsPreviews.clear();
    this.broadcastSnapshot();
  }

  rememberDisplay(outputId: ProjectionOutputId, displayId: string): Promise<boolean> {
    return this.#projections.rememberDisplay(outputId, displayId);
  }

  /** Whether an output was on this display last. */
  #isRemembered(displayId: string): boolean {
    return PROJECTION_OUTPUT_IDS.some(
      (outputId) => this.#preferences.preferredDisplay(outputId) === displayId,
    );
  }

  #cancelControllerPushes(): void {
    clearImmediate(this.#controllerPush);
    this.#controllerPush = undefined;
    clearTimeout(this.#laterControllerPush);
    this.#laterControllerPush = undefined;
  }

  #coversConsole(outputId: ProjectionOutputId): boolean {
    const output = this.#projections.liveWindow(outputId);
    const { window: controller } = this.#controller;
    return !!output && !!controller && !controller.isMinimized && overlaps(output.bounds, controller.bounds);
  }

  #pushProjectionSnapshot(outputId: ProjectionOutputId): void {
    const output = this.#projections.liveOutput(outputId);
    if (!output) return;
    const { window, displayId } = output;
    const last = this.#lastPictures.get(window);
    const snapshot =
      guarded(outputId, () => this.projectionSnapshot(outputId, displayId)) ??
      // A black output is better than an outdated line.
      (last && { ...last, model: blackened(last.model) });
    if (!snapshot) return;
    if (last && last.locale !== snapshot.locale) {
      window.setTitle(projectionToolbarCopy(snapshot.locale).windowTitle);
    }
    this.#lastPictures.set(window, snapshot);
    sendToHealthyRenderer(window, PROJECTION_SNAPSHOT_PUSH.name, snapshot);
  }
}

/** Does nothing if the page has crashed. It requests a snapshot itself when it is back. */
export function sendToHealthyRenderer(window: ShellWindow, name: string, payload?: unknown): void {
  if (window.isDestroyed || window.page.isDestroyed || window.page.isCrashed) return;
  try {
    window.page.push(name, payload);
  } catch {
    // The page has just crashed or closed.
  }
}

/**
 * The model of an output that is black. It keeps the cue's index, so that reports about an earlier picture can be
 * recognised.
 */
export function blackened(model: ProjectionModel): ProjectionModel {
  return {
    ...model,
    mode: "blackout",
    safeAreaGuideActive: false,
    text: "",
    roleLabel: null,
    previousLine: null,
  };
}

/** If a snapshot can't be built, the other windows and the operator's action must not fail as well. */
function guarded<Result>(target: string, push: () => Result): Result | null {
  try {
    return push();
  } catch (error) {
    console.error(`[dodazezev-show] snapshot-failed target=${target} error=${errorKind(error)}`);
    return null;
  }
}
