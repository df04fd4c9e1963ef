import { QlabAuthoringActionCodeSchema } from "@lanternquill/projection-core/support/support-codes";
import { DodazezevActionCodeSchema } from "../../common/contract/action-result";
import { DodazezevSnapshotSchema, PhoneControlSchema } from "../../common/contract/controller-snapshot";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { PROJECTION_WINDOW_REQUESTS } from "../../common/contract/requests/projection-window-requests";
import type { WindowRequest } from "../../common/contract/requests/window-request";
import { QLAB_IPC } from "../../common/qlab/qlab-requests";
import { QlabInputResultCodeSchema } from "../../common/qlab/window-contract";

// The log only contains words from these lists. So no record can contain a name, a password or a line of the show.

/** The console areas of the main process whose warnings and errors are recorded. */
const CONSOLE_AREAS = [
  "cloud",
  "cloud-auth",
  "control",
  "package",
  "cache",
  "phone",
  "show",
  "qlab",
  "browser",
  "startup",
];

const { cloudStatus, localStatus, phase } = DodazezevSnapshotSchema.shape;

/** The main states of the application and their possible values. */
export const STATE_LANES = {
  cloud: cloudStatus.options,
  phone: PhoneControlSchema.shape.status.options,
  local: localStatus.options,
  performance: phase.options,
} as const;

export type StateLane = keyof typeof STATE_LANES;

export const WINDOW_REQUESTS: readonly WindowRequest[] = [
  ...Object.values(DODAZEZEV_IPC),
  ...Object.values(PROJECTION_WINDOW_REQUESTS),
  ...Object.values(QLAB_IPC),
];

export const OPERATIONS: ReadonlySet<string> = new Set([
  ...WINDOW_REQUESTS.map(({ name }) => name),
  "startup",
  "quit",
  "quit_request",
  "uncaught_exception",
  "unhandled_rejection",
  "renderer_gone",
  "child_gone",
  "diagnostics_open",
  "renderer_console",
  "window_unresponsive",
  "window_responsive",
  "renderer_loaded",
  ...Object.keys(STATE_LANES).map((lane) => `state:${lane}`),
  ...CONSOLE_AREAS.map((area) => `console:${area}`),
]);

/** Requests whose start, cancellation and success are recorded, too. */
export const CRITICAL_OPERATIONS: ReadonlySet<string> = new Set(
  [
    DODAZEZEV_IPC.signIn,
    DODAZEZEV_IPC.signOut,
    DODAZEZEV_IPC.unlockShow,
    DODAZEZEV_IPC.downloadCloudPackage,
    DODAZEZEV_IPC.openCachedPackage,
    DODAZEZEV_IPC.activatePendingCloudPackage,
    QLAB_IPC.execute,
    QLAB_IPC.updatePlaced,
  ].map(({ name }) => name),
);

/** Results that report progress. They are recorded every time, even in quick succession. */
export const PROGRESS_RESULTS: ReadonlySet<string> = new Set([
  "started",
  "completed",
  "recovered",
  "changed",
]);

export const RESULTS: ReadonlySet<string> = new Set([
  ...DodazezevActionCodeSchema.options,
  ...QlabAuthoringActionCodeSchema.options,
  ...QlabInputResultCodeSchema.options,
  ...PROGRESS_RESULTS,
  "thrown",
  "unverified",
  "unavailable",
  "qlab_not_running",
]);
