import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";
import type { QlabDragState } from "../../../../common/qlab/window-contract";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { PageAccess } from "../page-access";
import type { QlabView } from "../page-view";
import { prepareRequest } from "../transfer/send-captions";
import { updateFailure } from "../transfer/update-captions";
import { dragChoiceOf } from "./drag-choice";
import type { DragState } from "./drag-state";
import { finishDrop, reportUnverifiedDrop } from "./finish-drop";

/** Wait before preparing, because it takes a while and the user may still be selecting captions. */
const PAUSE_BEFORE_PREPARING_MS = 350;

/** Prepares the selected captions for a drag, and completes the work after the drop. */
export class PageDrag {
  readonly #page: PageAccess;
  /** Cue list and captions of the preparation that was scheduled last. Empty for none. */
  #scheduled = "";
  #nextPreparation: ReturnType<typeof setTimeout> | undefined;

  constructor(page: PageAccess) {
    this.#page = page;
  }

  /** Call this after every change of the page. */
  follow(before: QlabView): void {
    const { qlab, active, dialog } = this.#page.view;
    const isCovered = !active || dialog === "display";
    // Prepared captions would prevent the show from going live.
    if (isCovered && qlab?.drag.status === "ready" && before.qlab?.drag !== qlab.drag) {
      void this.#page.qlab.clearDrag();
    }
    this.#prepareSoon();
    const { status, transferId } = qlab?.drag ?? {};
    const hasChanged = status !== before.qlab?.drag.status || transferId !== before.qlab?.drag.transferId;
    if (qlab && hasChanged) this.#receive(qlab.drag);
  }

  #prepareSoon(): void {
    const { drag } = this.#page.view;
    const { key, target } = dragChoiceOf(this.#page.view);
    const isDue = target !== null && !drag.isPreparing && drag.attempted !== key;
    const scheduled = isDue ? `${target.cueListUniqueId} ${key}` : "";
    if (scheduled === this.#scheduled) return;
    this.#scheduled = scheduled;
    clearTimeout(this.#nextPreparation);
    if (!isDue) return;
    this.#nextPreparation = setTimeout(() => void this.#prepare(key, target), PAUSE_BEFORE_PREPARING_MS);
  }

  async #prepare(attempted: string, target: QlabAuthoringTargetSummary): Promise<void> {
    const { view, qlab } = this.#page;
    const { newKeys, placedKeys, checkContext, locale } = view;
    const isCurrent = this.#page.currentTurn();
    this.#change({ attempted, isPreparing: true });
    // Captions go where they are dropped, so the cue that is selected in QLab doesn't matter.
    const place = { ...target, selectedAnchorUniqueId: null };
    const answer = await qlab.prepareDrag(prepareRequest(view, newKeys, place)).catch(() => null);
    if (!isCurrent()) return this.#change({ isPreparing: false });
    if (answer?.status === "ready" && answer.transferId !== null) {
      const { transferId } = answer;
      const prepared = { transferId, newCount: newKeys.length, placedKeys, checkContext };
      return this.#change({ isPreparing: false, prepared });
    }
    this.#change({ isPreparing: false, isUnsupported: answer?.code === "drag_unsupported" });
    const message = answer ? refusalText(locale, answer) : qlabPageCopy(locale).failed;
    if (message) this.#page.change({ message });
  }

  /** Handles the end of a drag and the result of a drop. */
  #receive({ status, transferId, code, diagnosticCode }: QlabDragState): void {
    const { drag, checkContext } = this.#page.view;
    if (status === "verifying") this.#page.change({ cancelling: false });
    const { prepared } = drag;
    if (prepared?.transferId !== transferId || prepared?.checkContext !== checkContext) return;
    if (status === "cancelled") this.#change({ prepared: null, attempted: null });
    if (status === "confirmed") {
      this.#change({ prepared: null });
      void finishDrop(this.#page, prepared);
    }
    if (status === "unverified" || status === "failed") {
      this.#change({ prepared: null });
      void reportUnverifiedDrop(this.#page, diagnosticCode ?? code);
    }
  }

  #change(change: Partial<DragState>): void {
    this.#page.change({ drag: { ...this.#page.view.drag, ...change } });
  }
}

/** Returns an empty text if the page shows the reason elsewhere. */
function refusalText(locale: string, { code, diagnosticCode }: QlabDragState): string {
  if (code === null || code === "drag_unsupported") return "";
  if (code === "stage_needs_save") return qlabPageCopy(locale).stageSaveToDrag;
  return updateFailure(locale, { code, diagnosticCode }, "prepare");
}
