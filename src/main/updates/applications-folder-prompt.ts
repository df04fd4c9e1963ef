import { lstat } from "node:fs/promises";
import path from "node:path";
import type { CloudPackages } from "../../common/contract/cloud-packages";
import type { DiagnosticsLog } from "../show/show-parts";
import type { UpdateState } from "./release-offer";

export type ApplicationsFolderOutcome =
  "not_needed" | "blocked" | "declined" | "conflict" | "manual_required" | "failed" | "moved";

/** Why the operator has to move the program by hand: another copy exists, or the program can't do it. */
export type MoveObstacle = "exists" | "manual";

export type ApplicationsFolderMove = {
  /** Whether this build may be moved at all. */
  readonly enabled: boolean;
  /** Path of the running program's bundle. */
  readonly bundlePath: string;
  readonly applicationsDirectory: string;
  readonly isInApplicationsFolder: () => boolean;
  readonly busy: () => boolean;
  readonly confirm: () => Promise<boolean>;
  readonly exists: (place: string) => Promise<boolean>;
  readonly writable: (folder: string) => Promise<boolean>;
  /** Saves the state of the show. Rejects if that fails. */
  readonly flush: () => Promise<void>;
  readonly move: (mayReplace: () => boolean) => boolean;
  /** Resolves when the operator has closed the message. */
  readonly explain: (obstacle: MoveObstacle) => Promise<void>;
};

/**
 * Offers to move the program to the Applications folder, where it can update itself. Stops if a show or other work
 * has begun meanwhile. Never replaces an existing copy.
 */
export async function offerApplicationsFolderMove(
  offer: ApplicationsFolderMove,
): Promise<ApplicationsFolderOutcome> {
  if (!offer.enabled || offer.isInApplicationsFolder()) return "not_needed";
  if (offer.busy()) return "blocked";
  if (!(await offer.confirm())) return "declined";

  const obstacle = await findObstacle(offer);
  if (obstacle) return stopFor(obstacle, offer);
  try {
    await offer.flush();
  } catch {
    // The show isn't saved, so the program must keep running where it is.
    return "blocked";
  }
  const newObstacle = await findObstacle(offer);
  if (newObstacle) return stopFor(newObstacle, offer);
  if (isMoved(offer)) return "moved";
  await offer.explain("manual");
  return "failed";
}

async function findObstacle(offer: ApplicationsFolderMove): Promise<"blocked" | MoveObstacle | null> {
  const { applicationsDirectory, bundlePath } = offer;
  const isTaken = await offer.exists(path.join(applicationsDirectory, path.basename(bundlePath)));
  const isWritable = await offer.writable(applicationsDirectory);
  // Check this last, directly before the move, so that nothing can begin in between.
  if (offer.busy()) return "blocked";
  if (isTaken) return "exists";
  return isWritable ? null : "manual";
}

async function stopFor(
  obstacle: "blocked" | MoveObstacle,
  { explain }: ApplicationsFolderMove,
): Promise<ApplicationsFolderOutcome> {
  if (obstacle === "blocked") return "blocked";
  await explain(obstacle);
  return obstacle === "exists" ? "conflict" : "manual_required";
}

function isMoved({ move }: ApplicationsFolderMove): boolean {
  try {
    return move(() => false);
  } catch {
    return false;
  }
}

/** Whether anything has this path, including a broken link. An entry that can't be read counts as existing. */
export async function pathEntryExists(place: string): Promise<boolean> {
  try {
    await lstat(place);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== "ENOENT";
  }
}

export const BUSY_UPDATE_STATUSES: ReadonlySet<UpdateState["status"]> = new Set([
  "checking",
  "downloading",
  "installing",
  "restart_required",
]);

export const BUSY_SYNC_STATUSES: ReadonlySet<CloudPackages["status"]> = new Set(["loading", "downloading"]);

export type RunningWork = {
  readonly maintenanceBlocked: boolean;
  readonly updateInstalling: boolean;
  readonly update: Pick<UpdateState, "status">;
  readonly sync: Pick<CloudPackages, "status" | "downloadingJobId" | "contentUpdate">;
};

/** Whether moving the program now could disturb a show or interrupt a download. */
export function applicationsMoveBlocked({
  maintenanceBlocked,
  updateInstalling,
  update,
  sync,
}: RunningWork): boolean {
  return (
    maintenanceBlocked ||
    updateInstalling ||
    BUSY_UPDATE_STATUSES.has(update.status) ||
    BUSY_SYNC_STATUSES.has(sync.status) ||
    sync.downloadingJobId !== null ||
    sync.contentUpdate?.status === "downloading"
  );
}

/** The log ignores cancelled steps of a start, so a declined offer is recorded as completed. */
const RECORDS = {
  blocked: ["changed", "DODAZEZEV_ACTION_PENDING"],
  declined: ["completed", "DODAZEZEV_CANCELLED"],
  conflict: ["conflict", "DODAZEZEV_CONFLICT"],
  manual_required: ["not_ready", "DODAZEZEV_NOT_READY"],
  failed: ["failed", "DODAZEZEV_FAILED"],
  moved: ["completed", "DODAZEZEV_COMPLETED"],
} as const satisfies Record<Exclude<ApplicationsFolderOutcome, "not_needed">, readonly [string, string]>;

export function recordApplicationsFolderOutcome(
  diagnostics: Pick<DiagnosticsLog, "record">,
  outcome: ApplicationsFolderOutcome,
): void {
  if (outcome === "not_needed") return;
  const [result, supportCode] = RECORDS[outcome];
  diagnostics.record("startup", result, supportCode);
}

/** A moved program restarts and then checks for updates by itself. */
export async function offerMoveThenCheckForUpdates(
  offerMove: () => Promise<ApplicationsFolderOutcome>,
  checkForUpdates: () => Promise<unknown>,
  record: (outcome: ApplicationsFolderOutcome) => void,
): Promise<void> {
  const outcome = await offerMove().catch(() => "failed" as const);
  record(outcome);
  if (outcome !== "moved") await checkForUpdates();
}
