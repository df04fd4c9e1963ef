/*
 * Shows the operator why navigation is locked, that a blackout is on, or that the local projection
 * is ahead of the cloud, with a button to resync. Everything comes from props, and the lock reason
 * can appear together with either of the other two notices.
 */
import type { OperatorControlBarActions, OperatorControlBarModel } from "../console-records";

type StatusNoticesProps = Pick<
  OperatorControlBarModel,
  "copy" | "navigationState" | "blackoutActive" | "localProjectionCloudBehind"
> &
  Pick<OperatorControlBarActions, "onResyncLocalProjectionToCloud">;

export function StatusNotices({
  copy,
  navigationState,
  blackoutActive,
  localProjectionCloudBehind,
  onResyncLocalProjectionToCloud,
}: StatusNoticesProps) {
  // The status element is rendered even with no notice in it, so that screen readers can announce
  // notices added later. The blackout notice takes precedence over the cloud notice, which returns
  // once the blackout ends if it still applies.
  return (
    <div className="lnq-operator-status" role="status">
      {navigationState.disabled && navigationState.reason && (
        <p
          className="lnq-operator-status__reason"
          title={navigationState.reason}
          data-disabled-reason={navigationState.reasonKey ?? undefined}
        >
          {navigationState.reason}
        </p>
      )}
      {blackoutActive && (
        <p className="lnq-operator-status__blackout" title={copy.blackoutActiveNotice}>
          {copy.blackoutActiveNotice}
        </p>
      )}
      {!blackoutActive && localProjectionCloudBehind && (
        <p className="lnq-operator-status__behind">
          {copy.cloudBehindNotice}{" "}
          <button type="button" onClick={() => void onResyncLocalProjectionToCloud()}>
            {copy.resync}
          </button>
        </p>
      )}
    </div>
  );
}
