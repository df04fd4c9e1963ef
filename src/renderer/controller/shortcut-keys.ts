import {
  type ProjectionOperatorShortcutAction,
  type ProjectionOperatorShortcutBindings,
  resolveProjectionOperatorShortcut,
} from "@lanternquill/projection-core/operator/shortcuts";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { buttonById } from "./page-elements";
import type { PreviewLane } from "./preview-lane";
import type { Surface } from "./surfaces";

type ShortcutPage = {
  readonly latest: DodazezevSnapshot | null;
  readonly selectedSurface: Surface;
  readonly shortcutBindings: ProjectionOperatorShortcutBindings;
  readonly lane: Pick<PreviewLane, "previewCueIndex" | "stepPreviewSequence" | "togglePreviewBlackout">;
  /** Sends a step that the console's own control refuses. */
  readonly stepShow: (direction: "previous" | "next") => void;
};

const TRANSPORT_CONTROLS = { previous: "previous-cue", next: "next-cue", blackout: "blackout" } as const;

/** What a key that is pressed now does to the cues; null when it is none of the show's keys. */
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
    // At the last cue, "next" may follow "previous" before the page has drawn that. The show knows where it is.
    const isAtEnd = control.getAttribute("aria-disabled") === "true";
    if (isAtEnd && action !== "blackout") page.stepShow(action);
    else control.click();
  } else if (action === "blackout") lane.togglePreviewBlackout();
  else if (lane.previewCueIndex !== null) {
    void lane.stepPreviewSequence(lane.previewCueIndex, action === "next" ? 1 : -1);
  }
}

/** Whether a dialog takes the keys. A countdown or a progress message must not silence the blackout key. */
function isDialogOpen(): boolean {
  const dialogs = document.querySelectorAll(
    ':is(dialog[open], [role="dialog"]):not([data-operator-shortcut-pass="true"])',
  );
  return [...dialogs].some((dialog) => !dialog.closest("[hidden]"));
}

/** A button that has refused the key leaves it to the show. */
function pressesFocusedButton({ key, defaultPrevented }: KeyboardEvent): boolean {
  if (defaultPrevented || (key !== " " && key !== "Enter")) return false;
  return !!document.activeElement?.closest('button, [role="button"]');
}

function isEditable(target: EventTarget | null): boolean {
  // A list that was used by mouse has just given up the focus.
  if (!(target instanceof HTMLElement) || target !== document.activeElement) return false;
  return (
    target.isContentEditable ||
    target.matches("input, textarea, select") ||
    target.closest('[data-operator-shortcut-ignore="true"]') !== null
  );
}
