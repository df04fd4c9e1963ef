/*
 * Shows one failure at a time, with its code, and remembers that code so that a later success can
 * clear it. A page failure is cleared by its own code, and a successful toolbar action clears
 * whatever is shown.
 */
import { textsFor } from "@lanternquill/texts/texts";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import type { DrawnSnapshot } from "./drawn-snapshot";
import { pageElement } from "./page-elements";

export type WindowOperation = "quick" | "fullscreen" | "close";

/** Message at the window's edge that shows the operator the code of a failure. */
export class FailureLine {
  readonly #line = pageElement("window-action-status");
  readonly #drawn: DrawnSnapshot;
  #shownCode: string | null = null;

  constructor(drawn: DrawnSnapshot) {
    this.#drawn = drawn;
  }

  reportWindowFailure(code: string): void {
    this.#shownCode = code;
    delete this.#line.dataset.belongsTo;
    document.documentElement.classList.add("projection-window-action-failed");
    this.#line.hidden = false;
    this.#line.textContent = `${textsFor(this.#drawn.locale).common.actionFailed} · ${code}`;
  }

  reportActionResult(result: DodazezevActionResult, operation: WindowOperation): void {
    if (result.ok) this.clear();
    else {
      // The operation `close` with a code `abc` would give `DODAZEZEV_PROJECTION_CLOSE_ABC`. A
      // diagnostic code in the result takes precedence.
      const ownCode = `DODAZEZEV_PROJECTION_${operation}_${result.code}`.toUpperCase();
      this.reportWindowFailure(result.diagnosticCode ?? ownCode);
      // Set after `reportWindowFailure`, which removes this mark from the line.
      this.#line.dataset.belongsTo = "toolbar";
    }
  }

  /** Hides the message if it shows this code. Without a code, hides any message. */
  clear(code = this.#shownCode): void {
    // Another code means that a different failure is on the screen, and that one has to stay.
    if (code === null || code !== this.#shownCode) return;
    this.#shownCode = null;
    document.documentElement.classList.remove("projection-window-action-failed");
    this.#line.hidden = true;
    this.#line.textContent = "";
  }
}
