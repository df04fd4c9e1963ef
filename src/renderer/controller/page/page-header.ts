import { getDozTextDirection } from "@lanternquill/shared-ui/operator-console/copy/doz-locale";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { showPickerCopy } from "../../../common/texts/show-list-copy";
import { resolveDodazezevUiLocale } from "../../../common/ui-locale";
import { presentCloudAccountStatus } from "./cloud-account";
import { byId, setText } from "./page-elements";

/** Renders the page's header: the program, the open show, the cloud account and the choice of language. */
export function renderPageHeader(snapshot: DodazezevSnapshot): void {
  const { locale, package: activePackage, cloudStatus, cloudAccountEmail } = snapshot;
  const copy = dodazezevCopy(locale);
  setLanguage(locale);
  document.title = copy.title;

  setText("title", copy.title);
  setText("version", `${copy.version} ${snapshot.appVersion}`);
  byId("version").title = snapshot.appBuildLabel;
  setText("show-name", activePackage ? activePackage.showName?.trim() || copy.title : copy.noPackageHint);
  setText("show-length", activePackage ? ` · ${activePackage.cueCount} ${copy.cuesLabel}` : "");

  const isSignedOut = cloudStatus === "signed_out" || cloudStatus === "signing_in";
  const account = presentCloudAccountStatus({
    locale,
    accountEmail: cloudAccountEmail,
    status: cloudStatus,
  });
  const status = byId("workspace-status");
  status.hidden = !snapshot.cloudIntegrationAvailable || isSignedOut;
  status.dataset.cloudStatus = cloudStatus;
  setText("cloud-label", account.label);
  setText("cloud-value", account.value);

  const signOut = byId("sign-out");
  // If the keyring can't be read, the saved account is unusable but blocks every other one. Let the operator sign it
  // out.
  const isOutOfReach =
    cloudStatus === "signed_out" && snapshot.cloudAuthRestoreFailure === "secure_storage_unavailable";
  signOut.hidden = isSignedOut && !isOutOfReach;
  signOut.ariaLabel = copy.signOut;
  signOut.title = copy.signOut;

  const languages = byId("locale-select") as HTMLSelectElement;
  const { languageLabel } = showPickerCopy(locale);
  languages.value = resolveDodazezevUiLocale(locale);
  languages.ariaLabel = languageLabel;
  languages.title = languageLabel;
}

/** Setting `lang` or `dir` restyles the whole page, even if the value is the same. */
function setLanguage(locale: string): void {
  const page = document.documentElement;
  const direction = getDozTextDirection(locale);
  if (page.lang !== locale) page.lang = locale;
  if (page.dir !== direction) page.dir = direction;
}
