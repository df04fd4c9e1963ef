import {
  type ProjectionOperatorShortcutBindings,
  resolveProjectionOperatorShortcut,
} from "@lanternquill/projection-core/operator/shortcuts";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { byId } from "./page-elements";
import type { PreviewLane } from "./preview-lane";
import type { Surface } from "./surfaces";

type ShortcutPage = {
  readonly latest: DodazezevSnapshot | null;
  readonly selectedSurface: Surface;
  readonly shortcutBindings: ProjectionOperatorShortcutBindings;
  readonly lane: Pick<PreviewLane, "previewCueIndex" | "stepPreviewSequence" | "togglePreviewBlackout">;
};

const TRANSPORT_CONTROLS = { previous: "previous-cue", next: "next-cue", blackout: "blackout" } as const;

/** Runs the cues from the keyboard while the console is shown. */
export function handleShortcutKey(event: KeyboardEvent, page: ShortcutPage): void {
  const { latest, lane } = page;
  const isUsable = latest?.phase === "live" || latest?.localStatus === "ready";
  if (page.selectedSurface !== "console" || !isUsable) return;
  if (isDialogOpen() || pressesFocusedButton(event)) return;

  const action = resolveProjectionOperatorShortcut({
    bindings: page.shortcutBindings,
    code: event.code,
    key: event.key,
    repeat: event.repeat,
    metaKey: event.metaKey,
    ctrlKey: event.ctrlKey,
    altKey: event.altKey,
    shiftKey: event.shiftKey,
    editableTarget: isEditable(event.target),
  });
  if (!action) return;
  event.preventDefault();

  if (latest.phase === "live") {
    // The console's own control obeys every rule that locks it.
    byId(TRANSPORT_CONTROLS[action]).click();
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

function pressesFocusedButton({ key }: KeyboardEvent): boolean {
  return (key === " " || key === "Enter") && !!document.activeElement?.closest('button, [role="button"]');
}

function isEditable(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  return (
    target.isContentEditable ||
    target.matches("input, textarea, select") ||
    target.closest('[data-operator-shortcut-ignore="true"]') !== null
  );
}
