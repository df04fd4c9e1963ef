import {
  type QlabAuthoringPrepareRequest,
  QlabAuthoringPrepareRequestSchema,
} from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "../placement/authoring-failure";
import type { AuthoringContext } from "./authoring-context";
import type { QlabLocalExport } from "./local-export";

/** Validates a request of the window. Returns a failure if nothing can be prepared now. */
export function admitRequest(
  { options }: AuthoringContext,
  requested: unknown,
): { readonly request: QlabAuthoringPrepareRequest; readonly active: ImportedPackage } | AuthoringFailure {
  const { success, data: request } = QlabAuthoringPrepareRequestSchema.safeParse(requested);
  if (!success)
    return new AuthoringFailure("invalid_request", "The selected QLab export request is invalid.");
  if (!options.canAuthor()) {
    return new AuthoringFailure(
      "not_ready",
      "QLab authoring is unavailable while the show is live or package admission is inactive.",
    );
  }
  const active = options.activePackage();
  return isPackageReady(active) ? { request, active } : packageNotReady();
}

/** Only a show that is cached and has a known revision is written into QLab. */
export function isPackageReady(active: ImportedPackage | null): active is ImportedPackage {
  return active?.cacheReady === true && active.verified.manifest.source.revisionId !== "";
}

export function packageNotReady(): AuthoringFailure {
  return new AuthoringFailure("not_ready", "The signed show package is not ready.");
}

/** Builds the export of the selected captions. Throws if another show or revision is open now. */
export function exportSelection(
  { exports, source }: AuthoringContext,
  { packageId, expectedSourceRevisionId, options, selectedStableCueKeys }: QlabAuthoringPrepareRequest,
  active: ImportedPackage,
): QlabLocalExport {
  const { manifest } = active.verified;
  if (packageId !== manifest.packageId || expectedSourceRevisionId !== manifest.source.revisionId) {
    throw new AuthoringFailure("source_changed", "The selected package is no longer the active signed show.");
  }
  const localExport = exports.buildLocalExport(active, options, selectedStableCueKeys);
  source.remember(active, localExport.manifest);
  return localExport;
}
