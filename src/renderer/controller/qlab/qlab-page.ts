import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { Runs } from "../../../common/runs";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";
import { type DisplaySettings, readDisplaySettings, storeDisplaySettings } from "./display/display-settings";
import { PageDrag } from "./drag/page-drag";
import { loadLibraryPage } from "./library/load-library-page";
import type { PageAccess } from "./page-access";
import { FIRST_STATE, NOTHING_SELECTED, type QlabPageState } from "./page-state";
import { type QlabView, viewOf } from "./page-view";
import { checkPlacement } from "./placement/check-placement";
import { withDisplay } from "./placement/placement-choices";
import { readStoredChoices, storeChoices } from "./placement/stored-choices";
import { followQlab } from "./use-qlab-snapshot";

/** Wait before a check, so that QLab isn't asked for every letter that is typed. */
const PAUSE_BEFORE_CHECK_MS = 400;

/**
 * State of the page on which captions are selected and sent to QLab. It discards every answer of QLab whose question
 * no longer matches the current choices.
 */
export class QlabPage implements PageAccess {
  readonly qlab: QlabBridge;
  stagesRead: Promise<unknown> = Promise.resolve();
  #view = viewOf(FIRST_STATE);
  readonly #listeners = new Set<() => void>();
  readonly #drag = new PageDrag(this);
  readonly #turns = new Runs();
  #isCurrentTurn = this.#turns.begin();
  readonly #checks = new Runs();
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

  /** Call this with every snapshot. `active` is true while the page is visible. */
  sync(snapshot: DodazezevSnapshot, active: boolean): void {
    const isFirst = this.#view.snapshot === null;
    const [language] = snapshot.package?.languages ?? [];
    // Later shows keep the chosen language if they have it.
    if (isFirst && language) this.choose({ language });
    this.change({ snapshot, active });
  }

  choose(choices: Partial<QlabPageState["choices"]>): void {
    this.change({ choices: { ...this.#view.choices, ...choices } });
    this.#saveChoices();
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
    this.#saveChoices();
  }

  #saveChoices(): void {
    const { show, choices } = this.#view;
    if (show) storeChoices(show.projectId, choices);
  }

  /** The last steps may call `change` again. The view is complete by then, so each change is handled only once. */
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
    // Store the current choices for a new project, because its captions are sent with them.
    if (isOtherProject && !readStoredChoices(view.show.projectId)) this.#saveChoices();
    this.#drag.follow(before);
  }

  beginTurn(): () => boolean {
    this.#isCurrentTurn = this.#turns.begin();
    void this.qlab.clearDrag();
    const { drag } = this.#view;
    // If the same captions are selected again, they must be prepared again.
    if (drag.attempted !== null) this.change({ drag: { ...drag, prepared: null, attempted: null } });
    return this.currentTurn();
  }

  currentTurn(): () => boolean {
    return this.#isCurrentTurn;
  }

  beginCheck(): () => boolean {
    const isCurrent = this.#checks.begin();
    this.beginTurn();
    this.change({ checking: true, placement: null });
    return isCurrent;
  }

  async run(operation: () => Promise<string>): Promise<void> {
    this.change({ busy: true, cancelling: false, message: "" });
    const message = await operation().catch(() => qlabPageCopy(this.#view.locale).failed);
    this.change({ busy: false, message });
  }

  /** Cancels the operation in progress. It stops at the next safe point. */
  cancel(): void {
    this.change({ cancelling: true });
    this.qlab.cancel().catch(() => this.change({ message: qlabPageCopy(this.#view.locale).failed }));
  }

  #checkSoon(): void {
    clearTimeout(this.#nextCheck);
    this.#checks.end();
    if (!this.#view.isCheckDue) return;
    this.#nextCheck = setTimeout(() => {
      this.change({ isCheckDue: false });
      void checkPlacement(this);
    }, PAUSE_BEFORE_CHECK_MS);
  }
}

/** Adapts the rest of the state to a change. */
function settle(before: QlabView, changed: QlabView): QlabView {
  let view = changed;
  const { show } = view;
  if (show && show.projectId !== before.show?.projectId) {
    const displaySettings = readDisplaySettings(show.projectId);
    const choices = { ...view.choices, ...readStoredChoices(show.projectId), displaySettings };
    view = viewOf({ ...view, choices, dialog: null });
  }
  const [firstLanguage] = show?.languages ?? [];
  if (firstLanguage && !show?.languages.includes(view.language)) {
    view = viewOf({ ...view, choices: { ...view.choices, language: firstLanguage } });
  }
  // An open dialog on a hidden page would block the console.
  if (!view.active || !show) view = { ...view, page: null, dialog: null };
  if (view.selectionContext !== before.selectionContext) view = viewOf({ ...view, ...NOTHING_SELECTED });
  if (view.checkContext !== before.checkContext) {
    const dialog = view.dialog === "overwrite" ? null : view.dialog;
    const isCheckDue = view.active && view.show !== null;
    view = viewOf({ ...view, checking: false, isCheckDue, placement: null, dialog });
  }
  return view;
}
