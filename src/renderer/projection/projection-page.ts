/*
 * Builds the projection window's page and keeps it in step with the main process. Every snapshot
 * goes through `render`, which stores it in the shared `DrawnSnapshot`, draws the canvas, marks
 * the root element, updates the toolbar and acknowledges after painting. Operator input goes the
 * other way, through the bridge, and shows only when a new snapshot comes back. Failures to get or
 * acknowledge a snapshot appear in the failure line.
 */
import { calculateProjectionSourceCanvasLayout } from "@lanternquill/projection-core/display/surface-geometry";
import { projectionOperatorSharedCopy } from "@lanternquill/projection-core/operator/shared-copy";
import { keepFocusAtHome } from "@lanternquill/shared-ui/operator-console/focus-home";
import { drawProjection } from "@lanternquill/shared-ui/projection-canvas/draw-projection";
import { createProjectionCanvas } from "@lanternquill/shared-ui/projection-canvas/projection-canvas";
import { viewportFit } from "@lanternquill/shared-ui/projection-canvas/viewport-fit";
import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import { outputLetter } from "../../common/output-letter";
import { enableCaptionDrag } from "./caption-drag";
import { DrawnSnapshot } from "./drawn-snapshot";
import { FailureLine } from "./failure-line";
import { pageElement } from "./page-elements";
import { passShowKeys } from "./show-keys";
import { TextColorMenu } from "./text-color-menu";
import { Toolbar } from "./toolbar";
import { ToolbarMenus } from "./toolbar-menus";
import { ToolbarVisibility } from "./toolbar-visibility";
import { WindowRequests } from "./window-requests";

/**
 * The two failures have separate codes so that recovering from one doesn't hide the message of the
 * other.
 */
const SNAPSHOT_FAILED = "DODAZEZEV_PROJECTION_SNAPSHOT_IPC_FAILED";
const ACKNOWLEDGEMENT_FAILED = "DODAZEZEV_PROJECTION_RENDER_ACK_FAILED";

/** Draws the snapshots of the main process, acknowledges each one once painted, and sends the operator's requests. */
export function startProjectionPage(bridge: ProjectionBridge): void {
  const toolbarElement = document.querySelector<HTMLElement>(".projection-window-controls");
  if (!toolbarElement) throw new Error("Projection renderer is missing element: projection-window-controls");
  const canvas = createProjectionCanvas({ withIds: true });
  // The audience reads the captions. A screen reader would announce each new one and interrupt the operator.
  canvas.canvas.ariaHidden = "true";
  document.body.prepend(canvas.canvas);

  // The parts below share this one object, so `render` updates what they all read with a single
  // assignment.
  const drawn = new DrawnSnapshot();
  const failures = new FailureLine(drawn);
  const requests = new WindowRequests(bridge, failures);
  const visibility = new ToolbarVisibility(toolbarElement, drawn, bridge);
  passShowKeys(bridge, drawn, visibility);
  keepFocusAtHome(pageElement("focus-home"));
  const menus = new ToolbarMenus(bridge, visibility);
  const textColor = new TextColorMenu(drawn, requests, menus);
  const toolbar = new Toolbar(toolbarElement, drawn, requests, visibility);
  enableCaptionDrag(canvas.content, drawn, requests, visibility);

  const render = (snapshot: ProjectionOutputSnapshot) => {
    // Read before the next line stores the snapshot, or no snapshot would ever count as the first.
    const isFirst = drawn.latestSnapshot === null;
    drawn.latestSnapshot = snapshot;
    // A snapshot that arrives, even by a push, settles an earlier failure to fetch one.
    failures.clear(SNAPSHOT_FAILED);
    drawCanvas(snapshot);
    markRoot(snapshot);
    if (!drawn.quickControlsAvailable) visibility.hideWindowControls();
    toolbar.show(snapshot);
    textColor.show(snapshot);
    const { coversConsole, liveLocked } = snapshot.quickControls;
    // Only the first snapshot can introduce the controls, so neither a resize nor a later push
    // repeats it.
    if (isFirst && coversConsole && !liveLocked) visibility.introduce();
    afterPainting(() => acknowledge(snapshot));
  };

  const drawCanvas = ({ model, locale, outputId, sourceWidth, sourceHeight }: ProjectionOutputSnapshot) => {
    const source = { width: sourceWidth, height: sourceHeight };
    applySourceCanvasLayout(canvas.canvas, source);
    canvas.canvas.dataset.safeAreaGuide = String(model.safeAreaGuideActive);
    // Stays pending until `acknowledge` has measured the painted canvas, so an old result isn't
    // taken for this drawing.
    canvas.canvas.dataset.viewportFit = "pending";
    canvas.safeAreaGuide.hidden = !model.safeAreaGuideActive;
    const { projectionWindow } = projectionOperatorSharedCopy(locale);
    drawProjection(canvas, model, source, { ...projectionWindow, outputLabel: outputLetter(outputId) });
  };

  const acknowledge = async ({ revision, model }: ProjectionOutputSnapshot) => {
    // Measured only after painting, because the fit depends on the finished layout. The same value
    // goes to the page and to the main process.
    const fit = viewportFit(canvas, model);
    canvas.canvas.dataset.viewportFit = fit;
    const { mode, debug } = model;
    // Both outcomes are handled here, so a failed acknowledgement shows a message and doesn't
    // become an unhandled rejection.
    await bridge.acknowledgeRender({ revision, mode, cueIndex: debug.cueIndex, viewportFit: fit }).then(
      () => failures.clear(ACKNOWLEDGEMENT_FAILED),
      () => failures.reportWindowFailure(ACKNOWLEDGEMENT_FAILED),
    );
  };

  let resizeFrame = 0;
  addEventListener("resize", () => {
    // Several resize events before a frame lead to one drawing. It also acknowledges the snapshot
    // again, since the fit may differ at the new size.
    cancelAnimationFrame(resizeFrame);
    resizeFrame = requestAnimationFrame(() => {
      if (drawn.latestSnapshot) render(drawn.latestSnapshot);
    });
  });
  // Subscribed before the first snapshot is requested, so that a push in between isn't missed.
  bridge.onSnapshot(render);
  bridge.getSnapshot().then(
    (first) => {
      // A snapshot that was pushed in the meantime is newer, so don't replace it with this one.
      if (!drawn.latestSnapshot) render(first);
    },
    () => failures.reportWindowFailure(SNAPSHOT_FAILED),
  );
}

/** Calls back in the second animation frame, when the first one has been painted. */
function afterPainting(callback: () => void): void {
  // One frame isn't enough: its callback runs before that frame is painted.
  requestAnimationFrame(() => requestAnimationFrame(callback));
}

/**
 * Puts the state of the window on the root element as attributes. The flags are written as the
 * strings "true" and "false", so a selector has to compare the value and not just look for the
 * attribute.
 */
function markRoot({ locale, model, quickControls }: ProjectionOutputSnapshot): void {
  const root = document.documentElement;
  // Setting `lang` restyles every element, even if the language is the same.
  if (root.lang !== locale) root.lang = locale;
  // Right to left applies to locales such as `ar` or `ar-EG`; the others run left to right.
  const direction = locale.startsWith("ar") ? "rtl" : "ltr";
  if (root.dir !== direction) root.dir = direction;
  root.dataset.quickControls = String(quickControls.enabled);
  root.dataset.projectionFullscreen = String(quickControls.fullscreen);
  root.dataset.transparent = String(quickControls.transparent);
  // A transparent window doesn't count as black, whatever its background colour is.
  const isBlack = !quickControls.transparent && model.visual.backgroundColor === "#000000";
  root.dataset.blackBackground = String(isBlack);
}

/** Centres the canvas at its full source size, and scales it to fit the window. */
function applySourceCanvasLayout(
  { style, dataset }: HTMLElement,
  source: { readonly width: number; readonly height: number },
): void {
  const layout = calculateProjectionSourceCanvasLayout({
    viewportWidth: innerWidth,
    viewportHeight: innerHeight,
    sourceWidth: source.width,
    sourceHeight: source.height,
  });
  // Without a usable layout, the canvas keeps the position and size that it had.
  if (!layout) return;
  style.left = `${layout.left}px`;
  style.top = `${layout.top}px`;
  style.right = "auto";
  style.bottom = "auto";
  style.width = `${layout.width}px`;
  style.height = `${layout.height}px`;
  // The translation stands before the scale, so it moves by half of the full size. In the other
  // order it would be scaled too, and the canvas would miss the centre.
  style.transform = `translate(-50%, -50%) scale(${layout.scale})`;
  dataset.sourceWidth = String(layout.width);
  dataset.sourceHeight = String(layout.height);
  dataset.sourceScale = String(layout.scale);
}
