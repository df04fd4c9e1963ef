import { colon } from "@lanternquill/texts/colon";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { type DodazezevCopy, dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { packageAdmissionMessage } from "../../../common/texts/failure-messages";
import { showPickerCopy } from "../../../common/texts/show-list-copy";
import { restoreFailureMessage, rollbackFailureMessage } from "../../../common/texts/sign-in-messages";
import { formatExpiry } from "../page/format-expiry";
import { buttonById, byId, setText } from "../page/page-elements";
import { isShowBrowserVisible } from "../page/surfaces";

/** Renders the card around the show list: its heading, the cloud account, and a copy that couldn't be opened. */
export function renderShowLibraryCard(snapshot: DodazezevSnapshot): void {
  const copy = dodazezevCopy(snapshot.locale);
  const picker = showPickerCopy(snapshot.locale);
  const isBrowserVisible = isShowBrowserVisible(snapshot);
  setText("shows-label", isBrowserVisible ? copy.title : copy.shows);
  setText("package-state", isBrowserVisible ? picker.title : packageState(snapshot, copy));
  setText("package-hint", isBrowserVisible ? picker.hint : packageHint(snapshot, copy));
  renderCacheRecovery(snapshot, copy);
  renderSignIn(snapshot, copy);
}

function packageState(snapshot: DodazezevSnapshot, copy: DodazezevCopy): string {
  const { package: activePackage, cloudIntegrationAvailable, cloudStatus } = snapshot;
  if (activePackage) return `${copy.localPackageReady} · ${activePackage.cueCount} ${copy.cuesLabel}`;
  if (cloudIntegrationAvailable && cloudStatus === "signed_out") return copy.signIn;
  return cloudStatus === "signing_in" ? copy.signingIn : copy.noPackage;
}

function packageHint(snapshot: DodazezevSnapshot, copy: DodazezevCopy): string {
  const { package: activePackage, cloudIntegrationAvailable, locale } = snapshot;
  if (activePackage)
    return `${copy.expiresAt}${colon(locale)} ${formatExpiry(activePackage.notAfter, locale)}`;
  return cloudIntegrationAvailable ? copy.noPackageHint : copy.cloudIntegrationUnavailable;
}

function renderCacheRecovery(snapshot: DodazezevSnapshot, copy: DodazezevCopy): void {
  const { package: activePackage, cacheRestoreStatus, cloudPackages, locale } = snapshot;
  byId("cache-recovery").hidden = activePackage !== null || cacheRestoreStatus === "idle";
  const finalMessages = {
    expired: packageAdmissionMessage(locale),
    app_update_required: copy.localCacheUpdateRequired,
    invalid: copy.localCacheInvalid,
    wrong_date: copy.localCacheWrongDate,
  };
  const isFinal = Object.hasOwn(finalMessages, cacheRestoreStatus);
  setText(
    "cache-recovery-message",
    isFinal ? finalMessages[cacheRestoreStatus as keyof typeof finalMessages] : copy.localCacheRecovery,
  );
  const retry = buttonById("retry-local-cache");
  setText(retry.id, copy.tryAgain);
  retry.hidden = isFinal;
  retry.disabled = cacheRestoreStatus === "restoring" || cloudPackages.status === "downloading";
}

function renderSignIn(snapshot: DodazezevSnapshot, copy: DodazezevCopy): void {
  const { cloudIntegrationAvailable, cloudStatus, cloudAuthRestoreFailure, cloudPersistence } = snapshot;
  const isSigningIn = cloudStatus === "signing_in";
  const isAnotherTry =
    cloudAuthRestoreFailure === "secure_storage_unavailable" ||
    cloudStatus === "offline" ||
    cloudStatus === "expired";

  byId("workspace-primary-actions").hidden = !cloudIntegrationAvailable || cloudStatus === "connected";
  const signIn = buttonById("sign-in");
  setText(signIn.id, isAnotherTry ? copy.tryAgain : copy.signIn);
  signIn.hidden = !cloudIntegrationAvailable || cloudStatus === "connected";
  signIn.disabled = !cloudIntegrationAvailable || isSigningIn;
  const cancel = buttonById("cancel-sign-in");
  setText(cancel.id, copy.cancelSignIn);
  cancel.hidden = !isSigningIn;
  cancel.disabled = !isSigningIn;

  setText("cloud-persistence", cloudPersistence === "memory_only" ? copy.memoryOnly : "");
  setText("cloud-restore-error", signInRestoreFailure(snapshot, copy));
}

function signInRestoreFailure(
  { cloudAuthRestoreFailure, locale }: DodazezevSnapshot,
  copy: DodazezevCopy,
): string {
  switch (cloudAuthRestoreFailure) {
    case "secure_storage_unavailable":
      return `${restoreFailureMessage(locale)}\nDODAZEZEV_LOGIN_RESTORE_SECURE_STORAGE_UNAVAILABLE`;
    case "credential_invalid":
      return `${copy.expired}. ${copy.signIn}.\nDODAZEZEV_LOGIN_RESTORE_CREDENTIAL_INVALID`;
    case "rollback_failed":
      return `${rollbackFailureMessage(locale)}\nDODAZEZEV_LOGIN_CANCEL_ROLLBACK_FAILED`;
    case null:
      return "";
  }
}
