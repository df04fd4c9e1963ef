/*
 * Connects the subtitle updates to the open show, the phones and the package store. The updater
 * sees these only through the callbacks built here, which read the current state whenever they are
 * called, so a show opened later needs no new updater. Callbacks that announce or withdraw a
 * correction tell the phone script first and the package store second.
 */
import path from "node:path";
import type { CloudPackageSync } from "../../cloud/packages/cloud-package-sync";
import { resolveDodazezevRuntimeCloudOrigins } from "../../cloud/runtime-cloud-origins";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import type { Program } from "../../show/program";
import type { ConnectedPhoneScript } from "../session/connected-phone-script";
import { NativeSubtitleUpdates } from "./native-subtitle-updates";
import { ReceiptFile } from "./receipt-file";
import { SUBTITLE_RECEIPT_FILE } from "./subtitle-receipt";
import { createNativeSubtitleTransport } from "./subtitle-transport";

interface SubtitleServices {
  readonly packages: CloudPackageSync;
  readonly phoneScript: ConnectedPhoneScript;
}

/** Sends no request before `start` is called. */
export function startSubtitleUpdates(
  { shell: { facts, application }, show }: Program,
  { packages, phoneScript }: SubtitleServices,
): NativeSubtitleUpdates {
  // `isPackaged` decides twice: it selects the API address here, and below it adds the list of
  // allowed control origins. In an unpackaged run that option is absent, not an empty list.
  const { apiBaseUrl } = resolveDodazezevRuntimeCloudOrigins(facts.isPackaged);
  const source = () => show.activePackage?.verified.manifest.source;
  return new NativeSubtitleUpdates({
    receipt: new ReceiptFile(path.join(application.userDataFolder, SUBTITLE_RECEIPT_FILE)),
    access: () => phoneScript.subtitleAccess(),
    safe: () => packages.contentApplyAllowed(),
    activeRevision: () => source()?.revisionId ?? null,
    activeScope: () => {
      // Has the same form as a lease's scope, because the updater compares the two as strings
      // before it applies a correction. If either id is missing, the result is null, which equals
      // no scope.
      const { tenantId, jobId } = source() ?? {};
      return tenantId && jobId ? `${tenantId}:${jobId}` : null;
    },
    request: createNativeSubtitleTransport({
      apiBaseUrl,
      ...(facts.isPackaged && {
        allowedControlOrigins: BUILT_IN_DODAZEZEV_BUILD_PROFILE.controlChannelOrigins,
      }),
    }),
    stage: (update) => {
      phoneScript.stageSubtitleRevision(update);
      return packages.stageContentUpdate(update);
    },
    candidateRevision: (update) => packages.retainContentCandidate(update),
    whenActivated: () => packages.whenActivated(),
    install: (update, packageRevision) => packages.installActivatedContentUpdate(update, packageRevision),
    withdraw: (update) => {
      phoneScript.withdrawSubtitleRevision(update);
      packages.withdrawContentUpdate(update);
    },
    withdrawNewer: (update) => packages.withdrawNewerScripts(update),
    offerAgain: (update) => {
      // The attempt has taken the place of this revision, which the stage may not have yet.
      phoneScript.stageSubtitleRevision(update);
      // Asks the phone script what it announces now instead of downloading `update` itself, since
      // a newer revision may have been published. The download isn't awaited, so its result
      // doesn't hold up the attempt.
      const announced = phoneScript.pendingContentUpdate();
      if (announced) void packages.stageContentUpdate(announced);
    },
    // An attempt read from the receipt after a restart may not have gone through `stage` in this
    // run, so the phone script is told of the revision again before it applies it.
    finish: (update) => {
      phoneScript.stageSubtitleRevision(update);
      return phoneScript.applyPendingContentRevision(update);
    },
    // Runs on each `change` of the core, which doesn't compare values. A poll that finds nothing
    // new therefore gets here too, and both calls must bear repetition.
    changed: () => {
      show.services.qlabWorkspace.reconcile();
      show.windows.broadcastControllerSnapshot();
    },
  });
}
