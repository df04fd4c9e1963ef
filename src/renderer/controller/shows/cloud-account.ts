import { colon } from "@lanternquill/texts/colon";
import type { DodazezevActionCode } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { type DodazezevCopy, dodazezevCopy } from "../../../common/texts/dodazezev-copy";

/** Which request to the cloud the operator made. It decides on the message of a failure. */
export type CloudOperation = "login" | "cancel_login" | "logout" | "list" | "download" | "workspace";

/** The message of a failed request to the cloud. Empty when the operator cancelled it. */
export function presentCloudActionFailure(
  code: DodazezevActionCode,
  copy: DodazezevCopy,
  hasVerifiedCache = true,
  operation: CloudOperation = "download",
): string {
  if (code === "cancelled") return "";
  if (code === "live_locked") return `${copy.closeOutput} / ${copy.endShow}`;
  if (code === "cloud_package_changed") return `${copy.updateAvailableRevision}. ${copy.refreshCloud}.`;
  if (code === "auth_in_progress") return copy.signingIn;
  if (code === "auth_unavailable") return copy.cloudIntegrationUnavailable;
  if (operation === "workspace" || operation === "logout") return copy.actionFailed;
  return hasVerifiedCache ? copy.cloudSyncFailed : copy.cloudRefreshFailed;
}

/** Whose account it is, and how the connection to the cloud stands. */
export function presentCloudAccountStatus({
  locale,
  accountEmail,
  status,
}: {
  readonly locale: string;
  readonly accountEmail: string | null;
  readonly status: DodazezevSnapshot["cloudStatus"];
}): { readonly label: string; readonly value: string } {
  const copy = dodazezevCopy(locale);
  const statusText = {
    connected: copy.connected,
    signing_in: copy.signingIn,
    offline: copy.offline,
    expired: copy.expired,
    signed_out: copy.signedOut,
  }[status];
  const email = accountEmail?.trim();
  if (!email) return { label: copy.cloudStatus, value: statusText };
  return {
    label: `${copy.cloudStatus} ${copy.accountLabel}${colon(locale)}`,
    value: `${email} | ${statusText}`,
  };
}
