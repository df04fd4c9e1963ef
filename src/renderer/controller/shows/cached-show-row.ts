/*
 * Turns a copy stored on this computer into plain row data for the show list, without drawing
 * anything. Whether the copy is ready is settled first, then whether an expired one has a recovery
 * action. These two results decide the badges, the main button and the menu, so the parts of a row
 * agree with each other. The two badge functions are exported because the rows of cloud shows use
 * them for their local copies.
 */
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import {
  type ExpiredCopyAction,
  expiredCacheRecoveryMessage,
  offlinePasswordSyncMessage,
  packageAdmissionMessage,
} from "../../../common/texts/failure-messages";
import { isClockSetBack } from "../page/package-refusal";
import { cachedPackageReady, expiredCacheRecovery, isExpired } from "./cached-shows";
import type { ListMoment } from "./list-moment";
import { copyEntries, describeShow, type ShowBadge, type ShowButton, type ShowRow } from "./show-row";
import { SITE_NAME } from "./site-name";

/** Row of a show that is on this computer but not in the cloud's list. */
export function cachedShowRow(cached: CachedPackageSummary, moment: ListMoment): ShowRow {
  const { snapshot, copy } = moment;
  const { jobId, projectId, packageId, cacheStatus, offlinePasswordReady, showName } = cached;
  const isReady = cachedPackageReady(cached, snapshot);
  // An expired copy whose show is open and unlocked still counts as ready, so it gets no recovery
  // action. An `invalid` or `unavailable` copy gets none either and falls through to the open
  // button.
  const recovery = !isReady && isExpired(cached) ? expiredCacheRecovery(cached, snapshot) : null;
  const main = recovery ? recoveryButton(recovery, moment) : openButton(cached, isReady, moment);
  return {
    kind: "cached",
    jobId,
    projectId,
    cached,
    title: showName ?? copy.shows,
    badges: isReady ? readyBadges(cached, moment) : [copyWarning(cached, moment, recovery)],
    update: null,
    notes: [describeShow(cached, moment)],
    buttons: [main],
    menu: recovery ? [] : copyEntries(cached, main, moment),
    marks: {
      "data-cached-active": moment.isActive(cached) || undefined,
      "data-job-id": jobId,
      "data-package-id": packageId,
      "data-cache-status": isReady ? "ready" : cacheStatus,
      "data-offline-password-ready": offlinePasswordReady,
    },
  };
}

export function readyBadges(cached: CachedPackageSummary, moment: ListMoment): readonly ShowBadge[] {
  const { copy, isLive, isActive, snapshot } = moment;
  const ready = { kind: "ready", text: isLive && isActive(cached) ? copy.live : copy.readyOnMac } as const;
  // A missing offline password adds a second badge but doesn't take the ready one away, because
  // the copy can still be opened.
  if (cached.offlinePasswordReady) return [ready];
  return [ready, { kind: "warning", text: offlinePasswordSyncMessage(snapshot.locale) }];
}

/** Badge that explains why the copy can't be opened. */
export function copyWarning(
  cached: CachedPackageSummary,
  { copy, snapshot }: ListMoment,
  recovery: ExpiredCopyAction | null = null,
): ShowBadge {
  const { locale, cacheRestoreStatus } = snapshot;
  // The first match wins. A caller that passes no recovery gets the general admission message for
  // an expired copy, and the date is only considered when the copy is neither unavailable nor
  // expired.
  const text = () => {
    if (recovery) return expiredCacheRecoveryMessage(locale, recovery);
    if (cached.cacheStatus === "unavailable") return copy.localCacheRecovery;
    if (isExpired(cached)) return packageAdmissionMessage(locale);
    const isDateWrong = cacheRestoreStatus === "wrong_date" || isClockSetBack(snapshot);
    return isDateWrong ? copy.localCacheWrongDate : copy.localCacheInvalid;
  };
  return { kind: "warning", text: text() };
}

function openButton(cached: CachedPackageSummary, isReady: boolean, moment: ListMoment): ShowButton {
  const isUnavailable = cached.cacheStatus === "unavailable";
  const isOther = !moment.isActive(cached);
  // A running download or a show on view blocks other shows but not the active one. An
  // `unavailable` copy isn't ready, yet its button stays usable as a retry, while an `invalid` one
  // is disabled by the last condition.
  const disabled =
    moment.isEndUnfinished ||
    moment.isRestoring ||
    (isOther && (moment.isDownloading || moment.isOnView)) ||
    (!isReady && !isUnavailable);
  return {
    action: "console",
    label: isUnavailable ? moment.copy.tryAgain : moment.openLabel(cached),
    sign: isUnavailable ? "⟳" : "→",
    disabled,
  };
}

/** Button that leads from an expired copy to a valid one. */
function recoveryButton(action: ExpiredCopyAction, moment: ListMoment): ShowButton {
  const { copy, isOnView, isListBusy, snapshot } = moment;
  const labels = {
    deployment: copy.openDeployment,
    dashboard: SITE_NAME,
    signin: copy.signIn,
    refresh: copy.refreshCloud,
  };
  const disabled = isOnView || isListBusy || snapshot.cloudStatus === "signing_in";
  return { action, label: labels[action], disabled };
}
