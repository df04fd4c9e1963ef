import {
  type ProjectionOperatorShortcutAction,
  type ProjectionOperatorShortcutBindings,
  resolveProjectionOperatorShortcut,
} from "@lanternquill/projection-core/operator/shortcuts";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { buttonById } from "../page/page-elements";
import type { Surface } from "../page/surfaces";
import type { PreviewLane } from "../preview-lane";

type ShortcutPage = {
  readonly latest: DodazezevSnapshot | null;
  readonly selectedSurface: Surface;
  readonly shortcutBindings: ProjectionOperatorShortcutBindings;
  readonly lane: Pick<PreviewLane, "previewCueIndex" | "stepPreviewSequence" | "togglePreviewBlackout">;
  /** Sends a step directly to the main process, for when the console's button is disabled. */
  readonly stepShow: (direction: "previous" | "next") => void;
};

const TRANSPORT_CONTROLS = { previous: "previous-cue", next: "next-cue", blackout: "blackout" } as const;
const PREVIEW_STEPS = { previous: -1, next: 1 } as const;

/** Returns the action of a pressed key, or null if it isn't a shortcut at the moment. */
export function takeShortcut(
  event: KeyboardEvent,
  { latest, selectedSurface, shortcutBindings }: ShortcutPage,
): ProjectionOperatorShortcutAction | null {
  const isUsable = latest?.phase === "live" || latest?.localStatus === "ready";
  if (selectedSurface !== "console" || !isUsable) return null;
  if (isDialogOpen() || pressesFocusedButton(event)) return null;

  const action = resolveProjectionOperatorShortcut({
    bindings: shortcutBindings,
    code: event.code,
    key: event.key,
    repeat: event.repeat,
    metaKey: event.metaKey,
    ctrlKey: event.ctrlKey,
    altKey: event.altKey,
    shiftKey: event.shiftKey,
    editableTarget: isEditable(event.target),
  });
  if (action) event.preventDefault();
  return action;
}

export function runShortcut(action: ProjectionOperatorShortcutAction, page: ShortcutPage): void {
  const { latest, lane } = page;
  if (latest?.phase === "live") {
    const control = buttonById(TRANSPORT_CONTROLS[action]);
    // The button may still be disabled from before the previous step. The main process knows the current cue, so ask
    // it.
    const isAtEnd = control.getAttribute("aria-disabled") === "true";
    if (isAtEnd && action !== "blackout") page.stepShow(action);
    else control.click();
  } else if (action === "blackout") lane.togglePreviewBlackout();
  else if (lane.previewCueIndex !== null) {
    void lane.stepPreviewSequence(lane.previewCueIndex, PREVIEW_STEPS[action]);
  }
}

/** Whether an open dialog takes the keys. A countdown or a progress message must not disable the blackout key. */
function isDialogOpen(): boolean {
  const dialogs = document.querySelectorAll(
    ':is(dialog[open], [role="dialog"]):not([data-operator-shortcut-pass="true"])',
  );
  return [...dialogs].some((dialog) => !dialog.closest("[hidden]"));
}

/** Whether the key presses the focused button. If the button has prevented that, the key is free for the show. */
function pressesFocusedButton({ key, defaultPrevented }: KeyboardEvent): boolean {
  if (defaultPrevented || (key !== " " && key !== "Enter")) return false;
  return !!document.activeElement?.closest('button, [role="button"]');
}

function isEditable(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  return (
    target.isContentEditable ||
    target.matches("input, textarea, select") ||
    target.closest('[data-operator-shortcut-ignore="true"]') !== null
  );
}
