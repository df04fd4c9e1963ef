import { expect, test } from "vitest";
import { cachedPackage, cloudPackage, uuid } from "../../../../tests/builders/snapshots";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { liveAt, preparedShow, type SnapshotChange } from "../prepared-show.test-data";
import type { CloudPackageRow } from "./cloud-shows";
import { listMoment } from "./list-moment";
import { resolveShowRows } from "./resolve-show-rows";
import type { ShowButton, ShowRow } from "./show-row";

const revision = "a".repeat(64);
const offer = (change: Partial<CloudPackageRow> = {}) => ({ ...cloudPackage(), ...change });
/** A copy of exactly what the cloud offers, unless changed. */
const copy = (change: Partial<CachedPackageSummary> = {}) => ({
  ...cachedPackage(),
  revisionId: revision,
  ...change,
});
const jobId = uuid(201);
const otherShow = {
  packageId: uuid(9),
  projectId: uuid(109),
  jobId: uuid(209),
  showName: "Macbeth",
};

/** Writes the buttons of a row as "[Main button] (disabled button) {menu entry} …". */
function write({ badges, update, buttons, menu }: ShowRow): string {
  const name = ({ label, disabled }: ShowButton) => (disabled ? `(${label})` : `[${label}]`);
  return [
    ...badges.map(({ text }) => text),
    ...(update ? [name(update)] : []),
    "|",
    ...buttons.map(name),
    ...(menu.length > 0 ? ["▾", ...menu.map(name)] : []),
  ].join(" ");
}

function firstRow(change: SnapshotChange, isLive = false): string {
  const connected = preparedShow({
    cloudStatus: "connected",
    cachedPackages: [copy()],
    cloudPackages: { packages: [offer()] },
    projection: { open: false },
  });
  const snapshot = preparedShow({ ...connected, ...change });
  const { rows } = resolveShowRows(listMoment(isLive ? liveAt(3, snapshot) : snapshot, false));
  const [row] = rows;
  if (!row) throw new Error("The list is empty.");
  return write(row);
}

const cloud = (change: SnapshotChange["cloudPackages"]): SnapshotChange => ({
  cloudPackages: { ...preparedShow().cloudPackages, packages: [offer()], ...change },
});
const newerRevision = { packages: [offer({ sourceRevisionId: "b".repeat(64) })] };
const downloadedCorrection = {
  jobId,
  contentRevision: 2,
  deploymentGeneration: 1,
  updatedAt: "2030-01-01T12:00:00.000Z",
  status: "ready",
  changedLineCount: 1,
  failureCode: null,
  canApply: false,
} as const;

test("two copies of one project are listed with their dates, the newest first", () => {
  const old = copy({ createdAt: "2030-01-01T12:00:00.000Z" });
  const successor = copy({ ...otherShow, projectId: old.projectId, showName: old.showName });
  const newest = { ...successor, createdAt: "2030-02-01T12:00:00.000Z" };
  const offline = preparedShow({ ...cloud({ packages: [] }), cachedPackages: [old, newest] });
  const { rows } = resolveShowRows(listMoment(offline, false));
  expect(rows.map(({ cached }) => cached)).toEqual([newest, old]);
  expect(rows.map(({ notes }) => notes.at(-1))).toEqual([
    expect.stringMatching(/^Version: Feb 1, 2030/),
    expect.stringMatching(/^Version: Jan 1, 2030/),
  ]);
});

test.each<{ name: string; change: SnapshotChange; isLive?: boolean; row: string }>([
  {
    name: "is only in the cloud",
    change: { cachedPackages: [], package: otherShow },
    row: "Sync captions before the first use | [Sync to this PC] ▾ [Sync to this PC]",
  },
  {
    name: "is only in the cloud, which can't be reached",
    change: { cachedPackages: [], package: otherShow, cloudStatus: "offline" },
    row: "Sync captions before the first use | (Sync to this PC) ▾ (Sync to this PC)",
  },
  {
    name: "is on this computer in its newest revision",
    change: {},
    row: "Ready on this PC | [Open Live Console] ▾ [Open Live Console] [Sync to this PC]",
  },
  {
    name: "is live",
    change: {},
    isLive: true,
    row: "Live | [Continue show] ▾ [Continue show] [Sync to this PC]",
  },
  {
    name: "is on this computer while another one is live",
    change: { package: otherShow },
    isLive: true,
    row: "Ready on this PC | (Open Live Console) ▾ (Open Live Console) [Sync to this PC]",
  },
  {
    name: "can be edited",
    change: { ...cloud({ packages: [offer({ scriptId: uuid(5) })] }), projection: { open: true } },
    row: "Ready on this PC | [Open Live Console] ▾ [Open Live Console] [Sync to this PC] (Edit in Orrivane Cue)",
  },
  {
    name: "has no offline password",
    change: { cachedPackages: [copy({ offlinePasswordReady: false })] },
    row: "Ready on this PC Sync for offline password unlock | [Open Live Console] ▾ [Open Live Console] [Sync to this PC]",
  },
  {
    name: "has a newer revision in the cloud",
    change: cloud(newerRevision),
    row: "New finalized revision [Review update] | [Open Live Console] ▾ [Open Live Console]",
  },
  {
    name: "has a newer revision while another show is downloaded",
    change: {
      ...cloud({ ...newerRevision, status: "downloading", downloadingJobId: uuid(299) }),
      package: otherShow,
    },
    row: "New finalized revision | (Review update) ▾ (Open Live Console)",
  },
  {
    name: "is being downloaded again",
    change: cloud({
      ...newerRevision,
      status: "downloading",
      downloadingJobId: jobId,
      cancelAvailable: true,
    }),
    row: "New finalized revision (Syncing and verifying…) | [Open Live Console] [Keep current] ▾ [Open Live Console]",
  },
  {
    name: "is being downloaded for the first time",
    change: {
      ...cloud({ status: "downloading", downloadingJobId: jobId, cancelAvailable: true }),
      cachedPackages: [],
      package: otherShow,
    },
    row: "Sync captions before the first use | (Syncing and verifying…) [Cancel] ▾ (Sync to this PC)",
  },
  {
    name: "was downloaded during another one",
    change: { ...cloud({ pendingJobIds: [jobId] }), cachedPackages: [], package: otherShow },
    row: "Sync captions before the first use | [Open new version] ▾ [Sync to this PC]",
  },
  {
    name: "was downloaded during another one that is still live",
    change: { ...cloud({ pendingJobIds: [jobId] }), cachedPackages: [], package: otherShow },
    isLive: true,
    row: "Sync captions before the first use | (Open new version) ▾ [Sync to this PC]",
  },
  {
    name: "was corrected while it is live",
    change: cloud({ ...newerRevision, contentUpdate: downloadedCorrection }),
    isLive: true,
    row: "New finalized revision | [Continue show] (Open new version) ▾ [Continue show]",
  },
  {
    name: "was corrected and has an intermission",
    change: cloud({ ...newerRevision, contentUpdate: { ...downloadedCorrection, canApply: true } }),
    isLive: true,
    row: "New finalized revision [Review update] | [Continue show] ▾ [Continue show]",
  },
  {
    name: "has an unreadable copy",
    change: {
      cachedPackages: [copy({ cacheStatus: "unavailable" })],
      package: otherShow,
      cloudStatus: "signed_out",
      ...cloud({ packages: [] }),
    },
    row: "The local show could not be opened. Retry, or sync again when online. Your saved copy has not been deleted. | [Try again] ▾ [Open Live Console]",
  },
  {
    name: "is refused because the computer's date has gone back",
    change: {
      cachedPackages: [copy({ cacheStatus: "invalid" })],
      cacheRestoreStatus: "wrong_date",
      package: null,
      cloudStatus: "signed_out",
      ...cloud({ packages: [] }),
    },
    row: "Saved shows stay closed because this computer's date has gone back. If today's date is right, go online and sign in: they open again. | (Open Live Console) ▾ (Open Live Console)",
  },
  {
    name: "was already open when the computer's date went back",
    change: {
      dozAccess: "locked",
      showReadiness: { checks: { ...preparedShow().showReadiness.checks, packageValidated: false } },
      cloudStatus: "signed_out",
      ...cloud({ packages: [] }),
    },
    row: "Saved shows stay closed because this computer's date has gone back. If today's date is right, go online and sign in: they open again. | (Open Live Console) ▾ (Open Live Console)",
  },
])("a show that $name", ({ change, isLive = false, row }) => {
  expect(firstRow(change, isLive)).toBe(row);
});

test("each project has one row, with its newest package or its copy on this computer", () => {
  const archived = offer({ projectId: uuid(110), jobId: uuid(210), projectStatus: "archived" });
  const older = offer({ jobId: uuid(211), readyAt: "2029-01-01T00:00:00.000Z" });
  const undated = offer({ jobId: uuid(299), readyAt: null, updatedAt: null });
  const twin = offer({ jobId: uuid(202) });
  const project = { projectName: "Othello", updatedAt: "2030-01-01T00:00:00.000Z" };
  const snapshot = preparedShow({
    ...cloud({
      packages: [older, offer(), undated, twin, archived],
      unavailableProjects: [
        { ...project, projectId: uuid(109) },
        { ...project, projectId: uuid(112) },
        { ...project, projectId: uuid(113), projectStatus: "archived" },
      ],
    }),
    cachedPackages: [copy(), { ...cachedPackage(9), showName: "Macbeth" }],
  });
  const { rows, undeployed } = resolveShowRows(listMoment(snapshot, false));
  expect(rows.map((row) => [row.kind, row.jobId, row.cached?.packageId])).toEqual([
    ["cloud", uuid(202), uuid(1)],
    ["cached", uuid(209), uuid(9)],
  ]);
  expect(undeployed.map(({ projectId }) => projectId)).toEqual([uuid(112)]);
});
