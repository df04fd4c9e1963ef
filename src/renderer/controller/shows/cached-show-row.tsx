/*
 * Renders one list item for a show stored on this computer. From the snapshot it works out whether
 * the copy is ready, and if it has expired, which action leads to a newer one. That result selects
 * both the warning text and the button: a recovery button that reports its action to the parent,
 * or the button that opens the console. The component keeps no state, so each render follows from
 * its props and the current time.
 */
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { type DodazezevCopy, dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import {
  type ExpiredCopyAction,
  expiredCacheRecoveryMessage,
  offlinePasswordSyncMessage,
  packageAdmissionMessage,
} from "../../../common/texts/failure-messages";
import { showEntryCopy } from "../../../common/texts/show-list-copy";
import { formatExpiry } from "../format-expiry";
import { cachedPackageReady, expiredCacheRecovery, isExpired } from "./cached-shows";

/** The cloud service: a name, the same in every language. */
const SITE_NAME = "Orrivane Cue";

type CachedShowRowProps = {
  readonly cached: CachedPackageSummary;
  readonly snapshot: DodazezevSnapshot;
  /** Why no other show can be opened now, or null. */
  readonly switchLock: string | null;
  readonly onOpen: () => void;
  /**
   * Receives the action that was worked out during the render, so the parent doesn't have to
   * derive it again.
   */
  readonly onRecover: (action: ExpiredCopyAction) => void;
};

/** A show on this computer, with the way into its console or, when the copy has expired, to a newer copy. */
export function CachedShowRow({ cached, snapshot, switchLock, onOpen, onRecover }: CachedShowRowProps) {
  const { locale, phase, cloudEnd, cloudPackages, cacheRestoreStatus } = snapshot;
  const copy = dodazezevCopy(locale);
  const title = cached.showName ?? copy.shows;
  // With no open package the right side is undefined, so no row counts as active.
  const isActive = cached.packageId === snapshot.package?.packageId;
  const isReady = cachedPackageReady(cached, snapshot);
  const isUnavailable = cached.cacheStatus === "unavailable";
  // Null for a ready copy and for one that failed for a reason other than expiry. The warning, the
  // button and its click handler all depend on this one value.
  const recovery = !isReady && isExpired(cached) ? expiredCacheRecovery(cached, snapshot) : null;

  // Applies to other shows only: the active one must stay reachable while it is live or projected.
  const isLocked = !isActive && (phase === "live" || snapshot.projection.open);
  // An `unavailable` copy stays enabled although it isn't ready, because its button retries. For
  // example, during a download the active ready show can be opened, but a second ready show can't.
  const isOpeningDisabled =
    cloudEnd.retryAvailable ||
    (cloudPackages.status === "downloading" && !isActive) ||
    cacheRestoreStatus === "restoring" ||
    (!isReady && !isUnavailable) ||
    isLocked;

  // This text remains when no case below matches, for instance for the active package whose copy
  // is marked `ready` but which is neither admitted nor validated. Recovery comes first, since its
  // message must fit the button beside it.
  let warning = packageAdmissionMessage(locale);
  if (recovery) warning = expiredCacheRecoveryMessage(locale, recovery);
  else if (cached.cacheStatus === "invalid") warning = copy.localCacheInvalid;
  else if (isUnavailable) warning = copy.localCacheRecovery;

  return (
    <li
      className="cloud-package-item cloud-package-cached"
      data-cached-active={isActive || undefined}
      data-job-id={cached.jobId}
      data-package-id={cached.packageId}
      data-cache-status={isReady ? "ready" : cached.cacheStatus}
      data-offline-password-ready={cached.offlinePasswordReady}
    >
      <div className="cloud-package-summary">
        <h3>
          <bdi>{title}</bdi>
        </h3>
        <p className="cloud-package-status">
          {isReady ? (
            <span className="badge badge--ready">
              {isActive && phase === "live" ? copy.live : copy.readyOnMac}
            </span>
          ) : (
            <span className="badge badge--warning">{warning}</span>
          )}
          {isReady && !cached.offlinePasswordReady && (
            <span className="badge badge--warning">{offlinePasswordSyncMessage(locale)}</span>
          )}
        </p>
        <p className="muted">
          {cached.cueCount} {copy.cuesLabel} · {cached.languages.join(", ")} · {copy.expiresAt}{" "}
          {formatExpiry(cached.notAfter, locale)}
        </p>
      </div>
      {recovery ? (
        <button
          type="button"
          className="button button--primary"
          data-cloud-action={recovery}
          disabled={isRecoveryDisabled(snapshot)}
          onClick={() => onRecover(recovery)}
        >
          {recoveryLabel(recovery, copy)}
        </button>
      ) : (
        <OpenButton
          title={title}
          label={openLabel({ isUnavailable, isLive: isActive && phase === "live", locale, copy })}
          sign={isUnavailable ? "⟳" : "→"}
          disabled={isOpeningDisabled}
          reason={isOpeningDisabled ? switchLock : null}
          onOpen={onOpen}
        />
      )}
    </li>
  );
}

type OpenButtonProps = {
  readonly title: string;
  readonly label: string;
  readonly sign: string;
  readonly disabled: boolean;
  /**
   * Null while the button is enabled, so an explanation never appears on a button that works.
   */
  readonly reason: string | null;
  readonly onOpen: () => void;
};

/**
 * The accessible name replaces the visible content and adds the title, because several rows can
 * carry the same label. The sign is hidden from screen readers as mere decoration.
 */
function OpenButton({ title, label, sign, disabled, reason, onOpen }: OpenButtonProps) {
  return (
    <button
      type="button"
      className="button button--primary"
      data-cloud-action="console"
      aria-label={`${label} ${title}`}
      aria-describedby={reason ? "cloud-active-show-reason" : undefined}
      title={reason ?? undefined}
      disabled={disabled}
      onClick={onOpen}
    >
      {label}{" "}
      <span className="button__sign" aria-hidden="true">
        {sign}
      </span>
    </button>
  );
}

/**
 * Unavailability is tested before the live state, so an active show whose copy is unavailable
 * offers a retry instead of "continue".
 */
function openLabel({
  isUnavailable,
  isLive,
  locale,
  copy,
}: {
  readonly isUnavailable: boolean;
  readonly isLive: boolean;
  readonly locale: string;
  readonly copy: DodazezevCopy;
}): string {
  if (isUnavailable) return copy.tryAgain;
  const { continueShow, openLiveConsole } = showEntryCopy(locale);
  return isLive ? continueShow : openLiveConsole;
}

/**
 * The key is the same action that is passed to `onRecover`, so a new kind of action needs an entry
 * here as well.
 */
function recoveryLabel(recovery: ExpiredCopyAction, copy: DodazezevCopy): string {
  return {
    deployment: copy.openDeployment,
    dashboard: SITE_NAME,
    signin: copy.signIn,
    refresh: copy.refreshCloud,
  }[recovery];
}

/**
 * Recovery leaves the current show or changes the list, so it waits until nothing is live or
 * projected, the list is idle and no sign-in is running.
 */
function isRecoveryDisabled({ phase, projection, cloudPackages, cloudStatus }: DodazezevSnapshot): boolean {
  const isListBusy = cloudPackages.status === "loading" || cloudPackages.status === "downloading";
  return phase === "live" || projection.open || isListBusy || cloudStatus === "signing_in";
}
