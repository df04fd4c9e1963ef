/*
 * Builds the text for a failed cloud request from the snapshot. The first line is a message chosen
 * by operation, kind and HTTP status, followed by a note if the open show is still ready. The
 * second line joins the technical details, which aren't translated.
 */
import { isolate } from "@lanternquill/texts/text-direction";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import {
  cacheWriteFailureMessage,
  cloudFailureMessage,
  offlineAdmissionFailureMessage,
  offlineAdmissionSetupMessage,
} from "../../../common/texts/failure-messages";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";

type CloudFailure = NonNullable<DodazezevSnapshot["cloudPackages"]["failure"]>;

/** Describes a failed refresh or download. The second line contains the details for support. */
export function presentCloudPackageFailure(snapshot: DodazezevSnapshot): string {
  const { locale, localStatus, package: activePackage, cloudPackages } = snapshot;
  const { failure } = cloudPackages;
  const copy = dodazezevCopy(locale);
  // The package alone isn't enough: without `ready` as local status, the text must not promise a
  // usable show.
  const readyShow = localStatus === "ready" ? activePackage : null;
  // Without details of the failure there is only one line, and no support code.
  if (!failure) return readyShow ? copy.cloudSyncFailed : copy.cloudRefreshFailed;

  const { operation, kind, httpStatus, invalidFields } = failure;
  const message = failureMessage(failure, locale);
  // The HTTP status takes the place of the kind if there is one. A list request with status 503
  // and no invalid fields gives `DODAZEZEV_LIST · HTTP 503`, because the filter drops the empty
  // last entry.
  const details = [
    `DODAZEZEV_${operation.toUpperCase()}`,
    httpStatus === null ? kind : `HTTP ${httpStatus}`,
    invalidFields.join(", "),
  ].filter(Boolean);
  // The failure is often about another show, so say that this one is ready.
  const readyNote = readyShow
    ? ` ${isolate(readyShow.showName ?? copy.untitledShow)} — ${copy.readyOnMac}.`
    : "";
  return `${message}${readyNote}\n${details.join(" · ")}`;
}

/**
 * The first matching rule wins, so the specific causes stand before the general ones.
 */
function failureMessage({ operation, kind, httpStatus }: CloudFailure, locale: string): string {
  const copy = dodazezevCopy(locale);
  if (kind === "invalid_credential") return `${copy.expired}. ${copy.signIn}.`;
  if (kind === "wrong_date") return cloudFailureMessage(locale, "wrongDate");
  if (httpStatus === 403) return cloudFailureMessage(locale, "access");
  if (operation === "offline_admission") {
    return httpStatus === 400 ? offlineAdmissionSetupMessage(locale) : offlineAdmissionFailureMessage(locale);
  }
  // Before the new show is stored, the settings of the open one are saved.
  if (kind === "local_storage" && operation === "verify")
    return projectionToolbarCopy(locale).saveSettingsFailed;
  if (kind === "local_storage" || operation === "cache") return cacheWriteFailureMessage(locale);
  // A verification that did get an HTTP status goes on to the service message below.
  if (operation === "verify" && httpStatus === null) return cloudFailureMessage(locale, "verification");
  if (operation === "activate") return copy.actionFailed;
  // Tested before the kind, so an unreadable answer with status 503 is reported as a service
  // problem.
  if (httpStatus !== null) return cloudFailureMessage(locale, "service");
  if (kind === "invalid_response") return cloudFailureMessage(locale, "contract");
  return cloudFailureMessage(locale, kind === "verification" ? "verification" : "network");
}
