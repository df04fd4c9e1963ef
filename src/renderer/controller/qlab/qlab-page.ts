import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";
import { type DisplaySettings, readDisplaySettings, storeDisplaySettings } from "./display/display-settings";
import { PageDrag } from "./drag/page-drag";
import { loadLibraryPage } from "./library/load-library-page";
import type { PageAccess } from "./page-access";
import { FIRST_STATE, NOTHING_SELECTED, type QlabPageState } from "./page-state";
import { type QlabView, viewOf } from "./page-view";
import { checkPlacement } from "./placement/check-placement";
import { readKeptChoices, storeKeptChoices } from "./placement/kept-choices";
import { withDisplay } from "./placement/placement-choices";
import { followQlab } from "./use-qlab-snapshot";

/** A name that is being typed is not asked about letter by letter. */
const PAUSE_BEFORE_CHECK_MS = 400;

/**
 * The page on which captions are chosen and sent to QLab. It holds the choices, and sees to it that no answer of
 * QLab is shown for anything but what it was asked about.
 */
export class QlabPage implements PageAccess {
  readonly qlab: QlabBridge;
  #view = viewOf(FIRST_STATE);
  readonly #listeners = new Set<() => void>();
  readonly #drag = new PageDrag(this);
  #turn = 0;
  #checkTurn = 0;
  #nextCheck: ReturnType<typeof setTimeout> | undefined;

  constructor(qlab: QlabBridge) {
    this.qlab = qlab;
    followQlab(qlab, (snapshot) => this.change({ qlab: snapshot }));
  }

  get view(): QlabView {
    return this.#view;
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /** To be called with every snapshot. `active` is true while the page is shown. */
  sync(snapshot: DodazezevSnapshot, active: boolean): void {
    const isFirst = this.#view.snapshot === null;
    const [language] = snapshot.package?.languages ?? [];
    // Later shows keep the language that was chosen, as long as they have it.
    if (isFirst && language) this.choose({ language });
    this.change({ snapshot, active });
  }

  choose(choices: Partial<QlabPageState["choices"]>): void {
    this.change({ choices: { ...this.#view.choices, ...choices } });
    this.#keepChoices();
  }

  openDisplaySettings(): void {
    this.beginTurn();
    this.change({ dialog: "display" });
  }

  applyDisplaySettings(styles: DisplaySettings, chosen: readonly string[]): void {
    const { choices, extras, show } = this.#view;
    this.change({
      choices: withDisplay({ ...choices, extraLanguages: extras }, chosen, styles),
      dialog: null,
    });
    if (show) storeDisplaySettings(show.projectId, styles);
    this.#keepChoices();
  }

  #keepChoices(): void {
    const { show, choices } = this.#view;
    if (show) storeKeptChoices(show.projectId, choices);
  }

  /** May be called again by the steps at its end. They start from the settled view, so each change is seen once. */
  change(change: Partial<QlabPageState>): void {
    const before = this.#view;
    const view = settle(before, viewOf({ ...before, ...change }));
    this.#view = view;
    for (const listener of this.#listeners) listener();

    const isSeen = before.active || view.active;
    if (isSeen && view.selectionContext !== before.selectionContext) this.beginTurn();
    if (view.checkContext !== before.checkContext) this.#checkSoon();
    if (view.libraryContext !== before.libraryContext) void loadLibraryPage(this);
    const isOtherProject = view.show && view.show.projectId !== before.show?.projectId;
    // The captions of a new project are placed by the choices at hand, chosen for it or not.
    if (isOtherProject && !readKeptChoices(view.show.projectId)) this.#keepChoices();
    this.#drag.follow(before);
  }

  beginTurn(): () => boolean {
    this.#turn += 1;
    void this.qlab.clearDrag();
    const { drag } = this.#view;
    // The same captions may be chosen again, and need another preparation then.
    if (drag.attempted !== null) this.change({ drag: { ...drag, prepared: null, attempted: null } });
    return this.currentTurn();
  }

  currentTurn(): () => boolean {
    const turn = this.#turn;
    return () => turn === this.#turn;
  }

  beginCheck(): () => boolean {
    this.#checkTurn += 1;
    const turn = this.#checkTurn;
    this.beginTurn();
    this.change({ checking: true, placement: null });
    return () => turn === this.#checkTurn;
  }

  async run(operation: () => Promise<string>): Promise<void> {
    this.change({ busy: true, cancelling: false, message: "" });
    const message = await operation().catch(() => qlabPageCopy(this.#view.locale).failed);
    this.change({ busy: false, message });
  }

  /** What is under way ends at the next moment at which QLab is in order. */
  cancel(): void {
    this.change({ cancelling: true });
    this.qlab.cancel().catch(() => this.change({ message: qlabPageCopy(this.#view.locale).failed }));
  }

  #checkSoon(): void {
    clearTimeout(this.#nextCheck);
    this.#checkTurn += 1;
    if (!this.#view.isCheckDue) return;
    this.#nextCheck = setTimeout(() => {
      this.change({ isCheckDue: false });
      void checkPlacement(this);
    }, PAUSE_BEFORE_CHECK_MS);
  }
}

/** What a change of one thing means for the others. */
function settle(before: QlabView, changed: QlabView): QlabView {
  let view = changed;
  const { show } = view;
  if (show && show.projectId !== before.show?.projectId) {
    const displaySettings = readDisplaySettings(show.projectId);
    const choices = { ...view.choices, ...readKeptChoices(show.projectId), displaySettings };
    view = viewOf({ ...view, choices, dialog: null });
  }
  const [firstLanguage] = show?.languages ?? [];
  if (firstLanguage && !show?.languages.includes(view.language)) {
    view = viewOf({ ...view, choices: { ...view.choices, language: firstLanguage } });
  }
  // A dialog on a hidden page would keep the operator from the console.
  if (!view.active || !show) view = { ...view, page: null, dialog: null };
  if (view.selectionContext !== before.selectionContext) view = viewOf({ ...view, ...NOTHING_SELECTED });
  if (view.checkContext !== before.checkContext) {
    const dialog = view.dialog === "overwrite" ? null : view.dialog;
    const isCheckDue = view.active && view.show !== null;
    view = viewOf({ ...view, checking: false, isCheckDue, placement: null, dialog });
  }
  return view;
}
