/*
 * Turns the results of QLab discovery and of preparing or executing a transfer into one line for
 * the operator. Most lines join localized guidance to a support code with " · ". A diagnostic code
 * is shown only if its schema recognises it; otherwise a code is built from the status, or from
 * the operation and outcome, so unknown text never reaches the screen.
 */
import {
  QlabActionDiagnosticCodeSchema,
  type QlabAuthoringActionCode,
  QlabDiscoveryDiagnosticCodeSchema,
} from "@lanternquill/projection-core/support/support-codes";
import type { QlabStopReason } from "../qlab/authoring-records";
import { QLAB_LINK_FOLDER_REQUIRED } from "../qlab/link-folder";
import { qlabLinkFolderMessage, qlabPageCopy } from "./qlab-page-copy";

type Discovery = {
  readonly status: "available" | "qlab_not_running" | "automation_denied" | "failed";
  /** Cue lists and groups to which cues can be added. */
  readonly targets: readonly unknown[];
  readonly message: string | null;
  readonly diagnosticCode?: string | undefined;
};

/** Message about the connection to QLab. Empty if there is a cue list to which cues can be added. */
export function qlabDiscoveryMessage(locale: string, discovery: Discovery): string {
  const { status, targets, message, diagnosticCode } = discovery;
  const copy = qlabPageCopy(locale);
  // Comes before the status checks, because this message has its own text whatever the status is.
  if (message === QLAB_LINK_FOLDER_REQUIRED) return qlabLinkFolderMessage(locale);
  if (status === "available") return targets.length > 0 ? "" : copy.noQlab;
  if (status === "qlab_not_running") return copy.noQlab;

  // Only "automation_denied" and "failed" get this far, so these are the only statuses that can
  // appear in a built code.
  const guidance = status === "automation_denied" ? copy.automationDenied : copy.cannotCheck;
  // safeParse reports an unknown or absent code as a failure instead of throwing.
  const known = QlabDiscoveryDiagnosticCodeSchema.safeParse(diagnosticCode);
  return `${guidance} · ${known.success ? known.data : `DODAZEZEV_QLAB_DISCOVER_${status.toUpperCase()}`}`;
}

/**
 * Message for a transfer step that didn't complete. The reason, if given, selects the guidance in
 * place of the outcome code, while the support code still comes from the diagnostic code or the
 * outcome.
 */
export function qlabActionFailureMessage(
  locale: string,
  operation: "prepare" | "execute",
  code: QlabAuthoringActionCode,
  diagnosticCode?: string,
  reason?: QlabStopReason,
): string {
  const known = QlabActionDiagnosticCodeSchema.safeParse(diagnosticCode);
  // The code is "ok" if a step succeeded but didn't complete its work.
  const outcome = code === "ok" ? "incomplete" : code;
  // For example, "execute" with "ok" gives DODAZEZEV_QLAB_EXECUTE_INCOMPLETE.
  const built = `DODAZEZEV_QLAB_${operation}_${outcome}`.toUpperCase();
  const guidance = reason ? qlabPageCopy(locale)[STOP_TEXTS[reason]] : guidanceFor(locale, code);
  return `${guidance} · ${known.success ? known.data : built}`;
}

/**
 * Maps each stop reason to its key in the QLab page's texts. The satisfies clause makes a new
 * reason without an entry a compile error, and "as const" keeps the keys literal so that they can
 * index those texts.
 */
const STOP_TEXTS = {
  not_editable: "notEditable",
  stage_missing: "stageUnknown",
  cues_selected: "cuesSelected",
  number_taken: "numberTaken",
  languages_overlap: "languagesOverlap",
} as const satisfies Readonly<Record<QlabStopReason, string>>;

function guidanceFor(locale: string, code: QlabAuthoringActionCode): string {
  const copy = qlabPageCopy(locale);
  switch (code) {
    case "cancelled":
      return copy.cancelled;
    case "sync_required":
      return copy.syncRequired;
    case "automation_denied":
      return copy.automationDenied;
    case "target_unavailable":
      return copy.noQlab;
    case "conflict":
      return copy.cueConflict;
    // Both changes share the advice to refresh; the support code after it still tells them apart.
    case "target_changed":
    case "source_changed":
      return copy.cannotCheck;
    // Also covers "ok", which arrives here when a step succeeded without finishing its work.
    default:
      return copy.failed;
  }
}
