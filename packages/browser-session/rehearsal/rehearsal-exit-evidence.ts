/*
 * Joins a rehearsal session report with nine recorded evidence flags and works out one status from
 * both. The table of definitions drives the code: the types of the flags and ids are derived from
 * it, and the results are mapped from it in its order. Missing evidence blocks the outcome, and
 * otherwise the status of the session carries over. The flags are taken as supplied, so nothing
 * here examines how the evidence was gathered.
 */
import type { ProjectionRehearsalSessionReport, RehearsalStatus } from "./rehearsal-session";

/**
 * Each entry ties an id in the report to a flag in the input and to a message for either outcome.
 * `as const` keeps the ids and flags as literal types; without it they would widen to `string`,
 * and a misspelled flag would compile. An entry added here becomes a new required flag for callers
 * and blocks until it is true.
 */
const REQUIRED_EXIT_EVIDENCE_DEFINITIONS = [
  {
    id: "preview_route_gate_covered",
    flag: "previewRouteGateCovered",
    label: "Preview Route Gate Coverage",
    recorded: "Hidden preview-route gate coverage is recorded.",
    missing: "Hidden preview-route gate coverage is missing.",
  },
  {
    id: "projection_shell_smoke_covered",
    flag: "projectionShellSmokeCovered",
    label: "Projection Shell Smoke Coverage",
    recorded: "Projection shell smoke coverage is recorded.",
    missing: "Projection shell smoke coverage is missing.",
  },
  {
    id: "catalog_route_smoke_covered",
    flag: "catalogRouteSmokeCovered",
    label: "Catalog Route Smoke Coverage",
    recorded: "Projection preview mode catalog route smoke coverage is recorded.",
    missing: "Projection preview mode catalog route smoke coverage is missing.",
  },
  {
    id: "local_transport_preview_covered",
    flag: "localTransportPreviewCovered",
    label: "Local Transport Preview Coverage",
    recorded: "Local transport preview coverage is recorded.",
    missing: "Local transport preview coverage is missing.",
  },
  {
    id: "offline_continuity_preview_covered",
    flag: "offlineContinuityPreviewCovered",
    label: "Offline Continuity Preview Coverage",
    recorded: "Offline continuity preview coverage is recorded.",
    missing: "Offline continuity preview coverage is missing.",
  },
  {
    id: "storage_cache_round_trip_preview_covered",
    flag: "storageCacheRoundTripPreviewCovered",
    label: "Storage/Cache Round-Trip Preview Coverage",
    recorded: "Storage/cache round-trip preview coverage is recorded.",
    missing: "Storage/cache round-trip preview coverage is missing.",
  },
  {
    id: "viewport_matrix_covered",
    flag: "viewportMatrixCovered",
    label: "Viewport Matrix Coverage",
    recorded: "Viewport matrix coverage is recorded.",
    missing: "Viewport matrix coverage is missing.",
  },
  {
    id: "manual_cloud_resync_covered",
    flag: "manualCloudResyncCovered",
    label: "Manual Cloud Resync Coverage",
    recorded: "Manual cloud resync preview coverage is recorded.",
    missing: "Manual cloud resync preview coverage is missing.",
  },
  {
    id: "production_import_guard_clean",
    flag: "productionImportGuardClean",
    label: "Production Import Guard Clean",
    recorded: "Production import guard is clean for this incubator scope.",
    missing: "Production import guard is not clean.",
  },
] as const;

type EvidenceDefinition = (typeof REQUIRED_EXIT_EVIDENCE_DEFINITIONS)[number];

/**
 * All flags are required keys, so a caller that forgets one gets a compile error.
 */
export type ProjectionRehearsalExitEvidence = Readonly<Record<EvidenceDefinition["flag"], boolean>>;

export type ProjectionRehearsalExitEvidenceReport = {
  readonly status: RehearsalStatus;
  readonly rehearsalSession: ProjectionRehearsalSessionReport;
  readonly evidence: ProjectionRehearsalExitEvidence;
  readonly requiredEvidence: readonly {
    readonly id: EvidenceDefinition["id"];
    readonly label: string;
    readonly message: string;
    readonly passed: boolean;
  }[];
  /**
   * Follows the order of the definitions and is empty if all flags are true.
   */
  readonly missingEvidenceIds: readonly EvidenceDefinition["id"][];
  readonly warnings: readonly string[];
  /**
   * Holds the errors of the session first, then one message for each missing piece of evidence.
   */
  readonly errors: readonly string[];
  /**
   * Also true if the status is a warning, since only a blocked status prevents the request.
   */
  readonly canRequestIntegrationReview: boolean;
  readonly evidenceScope: "projection_v1_tabs_stay_open_preview";
  readonly integrationReviewScope: "incubator_only";
  /**
   * The literal type `false`, here and in the two fields below, makes it a compile error to report
   * these claims as true, however well the rehearsal went.
   */
  readonly isProductionReady: false;
  readonly provesOfflineReload: false;
  readonly provesCloudDelivery: false;
};

/** Decides whether a rehearsal and its recorded evidence can be submitted for review. */
export function evaluateProjectionRehearsalExitEvidence({
  rehearsalSession,
  evidence,
}: {
  readonly rehearsalSession: ProjectionRehearsalSessionReport;
  readonly evidence: ProjectionRehearsalExitEvidence;
}): ProjectionRehearsalExitEvidenceReport {
  const requiredEvidence = REQUIRED_EXIT_EVIDENCE_DEFINITIONS.map(
    ({ id, flag, label, recorded, missing }) => {
      const passed = evidence[flag];
      return { id, label, message: passed ? recorded : missing, passed };
    },
  );
  const missingEvidence = requiredEvidence.filter(({ passed }) => !passed);
  // Missing evidence overrides the session: a ready session with one false flag gives blocked. If
  // all nine flags are true, a session with warnings gives warning, and a blocked one stays
  // blocked.
  const status = missingEvidence.length > 0 ? "blocked" : rehearsalSession.overallStatus;
  // The session report is passed on unchanged, so its own status can be ready or warning while the
  // status here is blocked.
  return {
    status,
    rehearsalSession,
    evidence,
    requiredEvidence,
    missingEvidenceIds: missingEvidence.map(({ id }) => id),
    warnings: [...new Set(rehearsalSession.warnings)],
    errors: [...new Set(rehearsalSession.errors), ...missingEvidence.map(({ message }) => message)],
    canRequestIntegrationReview: status !== "blocked",
    evidenceScope: "projection_v1_tabs_stay_open_preview",
    integrationReviewScope: "incubator_only",
    isProductionReady: false,
    provesOfflineReload: false,
    provesCloudDelivery: false,
  };
}
