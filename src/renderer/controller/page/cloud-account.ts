import { colon } from "@lanternquill/texts/colon";
import type { DodazezevActionCode } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { type DodazezevCopy, dodazezevCopy } from "../../../common/texts/dodazezev-copy";

/** The operator's request to the cloud. The message of a failure depends on it. */
export type CloudOperation = "login" | "cancel_login" | "logout" | "list" | "download" | "workspace";

/** Message of a failed request to the cloud. Empty if the operator cancelled it. */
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

/** Describes the signed-in account and the state of the connection to the cloud. */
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
