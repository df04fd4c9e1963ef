/*
 * Shows which workspace is used and how the show's captions stand in it, and offers to refresh,
 * update or skip stage directions. All values come from the view, and the controls only change the
 * page's state or start a check or an update. While no placement is known, for example during a
 * check, the pills and the update button are absent and the notes explain what can be explained.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { qlabDiscoveryMessage } from "../../../../common/texts/qlab-messages";
import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";
import type { QlabPage } from "../qlab-page";
import { updatePlaced } from "../transfer/update-captions";
import { checkPlacement } from "./check-placement";
import { copiedCuesNotice } from "./copied-cues-notice";
import { Pill } from "./pill";
import { isUpToDate, needsUpdate, type Placement } from "./placement";

type StatusSectionProps = { readonly page: QlabPage; readonly view: QlabView };

/** Shows the workspace to which captions are sent, and the show's captions in it. */
export function StatusSection({ page, view }: StatusSectionProps) {
  const { locale, show, discovery, workspaces, chosenWorkspace, placement, checking, qlab } = view;
  const copy = qlabPageCopy(locale);
  // Before the first discovery there is nothing to report, so no problem is shown.
  const problem = discovery && qlabDiscoveryMessage(locale, discovery);
  const copies = qlab && copiedCuesNotice(qlab, locale);
  // A due check counts as not yet asked. Otherwise the note that nothing can be checked would
  // flash up during the pause before each delayed check.
  const hasAsked = !checking && !view.isCheckDue;
  // A check has ended without a result although a workspace is chosen. During a live show or while
  // QLab's input is armed, a missing result isn't reported.
  const isUnknown = chosenWorkspace && !placement && hasAsked && !view.isLive && !qlab?.input.armed;
  // The hint waits until the setting is known and the phone control is connected, so it doesn't
  // appear too early during startup.
  const isLinkOff =
    qlab?.qlabEnabledKnown && !qlab.qlabConfigured && view.snapshot?.phoneControl.status === "connected";

  // The region is live, so screen readers announce changed counts and notes without interrupting.
  // The button for updating and the tick for being up to date exclude each other, but both can be
  // absent: with 5 current and 3 missing captions that can lead, nothing is outdated, yet the show
  // isn't complete either. The empty workspace entry exists only until one is chosen, so a choice
  // can be changed but not withdrawn.
  return (
    <section className="qlab-box" aria-live="polite">
      <div className="qlab-row">
        <strong>{show?.showName}</strong>
        {workspaces.length > 0 && (
          <select
            aria-label={copy.workspace}
            value={chosenWorkspace?.id ?? ""}
            disabled={view.contextLocked}
            onChange={({ currentTarget }) => page.change({ workspaceId: currentTarget.value })}
          >
            {!chosenWorkspace && <option value="">—</option>}
            {workspaces.map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </select>
        )}
        <button
          type="button"
          id="qlab-refresh"
          className="button qlab-row__end"
          disabled={checking || view.contextLocked}
          onClick={() => void checkPlacement(page, { rereadStages: true })}
        >
          {checking ? copy.checking : copy.refresh}
        </button>
      </div>
      {problem && <p className="qlab-note">{problem}</p>}
      {!problem && workspaces.length > 0 && <p className="muted">{copy.workspaceHint}</p>}
      <div className="qlab-row">
        {placement && <PlacementPills locale={locale} placement={placement} />}
        <label className="qlab-check">
          <input
            type="checkbox"
            checked={view.choices.stageMode === "skip"}
            disabled={view.contextLocked}
            onChange={({ currentTarget }) =>
              page.choose({ stageMode: currentTarget.checked ? "skip" : "text" })
            }
          />
          {getDozCopy(locale).projectionV1.operatorShell.controlChannelBar.skipStageDirections}
        </label>
        {placement && needsUpdate(placement) && (
          <button
            type="button"
            id="qlab-update-all"
            className="button qlab-row__end"
            disabled={view.locked || !chosenWorkspace}
            onClick={() => void updatePlaced(page, null)}
          >
            {copy.updateAll}
          </button>
        )}
        {placement && !view.contextLocked && isUpToDate(placement) && (
          <span className="muted qlab-row__end">✓ {copy.upToDate}</span>
        )}
      </div>
      {copies && <p className="qlab-note">{copies}</p>}
      {isUnknown && <p className="qlab-note">{copy.cannotCheck}</p>}
      {placement && !placement.editable && <p className="qlab-note">{copy.notEditable}</p>}
      {isLinkOff && <p className="muted">{copy.enableHint}</p>}
    </section>
  );
}

/**
 * Outdated captions are counted twice on purpose: they are in QLab, but also need an update. With
 * 5 current and 2 outdated ones, the first pill says 7 and the second 2. Duplicates are not part
 * of the first number. The first and last pills also appear with 0, the warnings only when there
 * is something to warn about.
 */
function PlacementPills({ locale, placement }: { readonly locale: string; readonly placement: Placement }) {
  const copy = qlabPageCopy(locale);
  // `outdated` also includes cues whose captions were removed from the show, so the sum can exceed
  // the number of captions.
  const { current, outdated, duplicate, missing } = placement.counts;
  return (
    <>
      <Pill tone="ok">{formatQlabCopy(copy.inQlab, { n: current + outdated })}</Pill>
      {outdated > 0 && <Pill tone="warn">{formatQlabCopy(copy.outdated, { n: outdated })}</Pill>}
      {duplicate > 0 && <Pill tone="warn">{formatQlabCopy(copy.duplicate, { n: duplicate })}</Pill>}
      <Pill tone="new">{formatQlabCopy(copy.missing, { n: missing })}</Pill>
    </>
  );
}
