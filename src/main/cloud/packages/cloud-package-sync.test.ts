import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { SyncingStation } from "../../../../tests/builders/syncing-station";
import type { PublishedShow } from "../../../../tools/practice-cloud/published-show";
import type { CloudPackageSync } from "./cloud-package-sync";

const ok = { ok: true, code: "ok" };
const DAY_MS = 24 * 60 * 60_000;

let station: SyncingStation;
let sync: CloudPackageSync;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
  station = await SyncingStation.start();
  sync = station.sync;
});
afterEach(async () => {
  vi.restoreAllMocks();
  await station.cloud.close();
});

const jobOf = ({ newest }: PublishedShow) => newest.source.jobId;
const openTitle = () => station.run.show.activePackage?.showName;

async function openEarnest(): Promise<void> {
  await sync.refresh();
  expect(await sync.download(jobOf(station.earnest))).toEqual(ok);
}

/** Runs until half of the package is here, and hangs. */
async function beginHangingDownload() {
  await sync.refresh();
  station.cloud.faults.break("package_download", { hangsInBody: true, times: 1 });
  const download = sync.download(jobOf(station.earnest));
  await expect.poll(() => sync.snapshot().downloadedShare).toBeGreaterThan(0.4);
  return { download };
}

test("a listed show is downloaded, opened, and there without a network", async () => {
  await openEarnest();
  expect(openTitle()).toBe("The Importance of Being Earnest");
  expect(station.run.show.cachedPackages).toMatchObject([
    { cacheStatus: "ready", offlinePasswordReady: true },
  ]);
  expect(sync.snapshot()).toMatchObject({ status: "ready", downloadingJobId: null, cancelAvailable: false });
  expect(JSON.stringify(sync.snapshot())).not.toContain("lnqshow");
});

test.each([
  { name: "a wrong date of an earlier evening is forgotten", isRightToday: true },
  { name: "a clock that is set back today opens no show", isRightToday: false },
])("$name once the cloud service tells its time", async ({ isRightToday }) => {
  await openEarnest();
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 3 * DAY_MS });
  onTestFinished(() => void vi.useRealTimers());
  await station.goLive();
  await station.run.show.recoveryWriter.flush();
  const serviceTimeMs = isRightToday ? Date.now() - 3 * DAY_MS : Date.now();
  vi.setSystemTime(Date.now() - 3 * DAY_MS);

  station = await station.restart();
  expect(station.run.show).toMatchObject({ activePackage: null, cacheRestoreStatus: "wrong_date" });
  station.cloud.faults.break("package_list", {
    json: (list: object) => ({ ...list, generatedAt: new Date(serviceTimeMs).toISOString() }),
  });
  expect(await station.sync.refresh()).toEqual(ok);
  if (isRightToday) await expect.poll(openTitle).toBe("The Importance of Being Earnest");
  else expect(await station.run.store.listCached()).toMatchObject([{ status: "invalid" }]);
});

test("a download while live waits, and opens when the show is over", async () => {
  await openEarnest();
  await station.goLive();
  expect(await sync.download(jobOf(station.macbeth))).toEqual(ok);
  expect(sync.snapshot().pendingJobIds).toEqual([jobOf(station.macbeth)]);
  expect(await sync.activatePending(jobOf(station.macbeth))).toMatchObject({ code: "live_locked" });
  expect(openTitle()).not.toBe("Macbeth");
  await station.run.act({ type: "end_show" });
  expect(await sync.activatePending(jobOf(station.macbeth))).toEqual(ok);
  expect(openTitle()).toBe("Macbeth");
  expect(sync.snapshot().pendingJobIds).toEqual([]);
});

test("a show that is downloaded while another one is live is there after a restart, too", async () => {
  await openEarnest();
  await station.goLive();
  expect(await sync.download(jobOf(station.macbeth))).toEqual(ok);
  const { show, store } = (await station.restart()).run;
  expect(show.activePackage?.showName).toBe("The Importance of Being Earnest");
  expect(show.cachedPackages).toMatchObject([{}, { showName: "Macbeth", cacheStatus: "ready" }]);
  // The next revision waits in memory, as long as the operator has not seen it.
  const [, { revisionId } = { revisionId: "" }] = show.cachedPackages;
  station.macbeth.correct({ cueIndex: 0, texts: { en: "Corrected" } });
  await sync.refresh();
  expect(await sync.download(jobOf(station.macbeth))).toEqual(ok);
  expect((await store.listCached())[1]?.metadata.package.revisionId).toBe(revisionId);
});

test("a download that waits outlasts a sign-in of the same account, but not of another one", async () => {
  await openEarnest();
  await station.goLive();
  await sync.download(jobOf(station.macbeth));
  const signIn = async (userId: string | null) => {
    await sync.beginSignIn();
    station.account.userId = userId;
    await sync.endSignIn();
  };
  const { userId } = station.account;
  for (const identity of [null, userId]) {
    await signIn(identity);
    expect(sync.snapshot()).toMatchObject({ pendingJobIds: [jobOf(station.macbeth)], packages: [{}, {}] });
  }
  await signIn("somebody else");
  expect(sync.snapshot()).toMatchObject({ pendingJobIds: [], packages: [] });
});

test("a cancelled download leaves no trace, and the next one succeeds", async () => {
  const { download } = await beginHangingDownload();
  expect(await sync.refresh()).toMatchObject({ code: "cloud_sync_failed" });
  expect(sync.cancelDownload()).toBe(true);
  expect(sync.snapshot()).toMatchObject({ status: "ready", failure: null, downloadedShare: null });
  const next = sync.download(jobOf(station.macbeth));
  expect(await download).toMatchObject({ code: "cancelled" });
  expect(sync.snapshot()).toMatchObject({ status: "downloading", cancelAvailable: true });
  expect(await next).toEqual(ok);
  expect(sync.cancelDownload()).toBe(false);
});

test("nothing of an account comes back after its sign-out", async () => {
  const { download } = await beginHangingDownload();
  await sync.clear();
  expect(await download).toMatchObject({ code: "cloud_not_connected" });
  expect(sync.snapshot()).toMatchObject({ status: "idle", packages: [], failure: null });

  const refresh = sync.refresh();
  station.account.userId = "somebody else";
  expect(await refresh).toMatchObject({ code: "cloud_not_connected" });
  expect(sync.snapshot()).toMatchObject({ status: "idle", packages: [] });
});

test("a revision that the operator has not seen is shown first", async () => {
  await sync.refresh();
  station.earnest.correct({ cueIndex: 0, texts: { en: "Corrected" } });
  expect(await sync.download(jobOf(station.earnest))).toMatchObject({ code: "cloud_package_changed" });
  const { revisionId } = station.earnest.newest.source;
  expect(sync.snapshot()).toMatchObject({
    status: "ready",
    packages: [{ sourceRevisionId: revisionId }, {}],
  });
  expect(await sync.download(jobOf(station.earnest))).toEqual(ok);
});

test.each<{ readonly name: string; readonly spoil: () => void; readonly failure: object }>([
  {
    name: "was changed on its way",
    spoil: () => station.cloud.faults.break("package_download", { damagesBody: true }),
    failure: { operation: "verify", kind: "verification", httpStatus: null },
  },
  {
    name: "is another than the one in the list",
    spoil: () => station.cloud.faults.break("package_list", { json: withForeignProject }),
    failure: { operation: "verify", kind: "verification", httpStatus: null },
  },
  {
    name: "has no password",
    spoil: () => {
      station.macbeth.password = null;
    },
    failure: { operation: "offline_admission", kind: "transient", httpStatus: 400 },
  },
  {
    name: "cannot be had",
    spoil: () => station.cloud.faults.break("package_download", { status: 503 }),
    failure: { operation: "download", kind: "transient", httpStatus: 503 },
  },
])("a show that $name is refused, and the open one stays", async ({ spoil, failure }) => {
  await openEarnest();
  spoil();
  await sync.refresh();
  expect(await sync.download(jobOf(station.macbeth))).toMatchObject({ code: "cloud_sync_failed" });
  expect(sync.snapshot()).toMatchObject({ status: "error", downloadingJobId: null, failure });
  expect(openTitle()).toBe("The Importance of Being Earnest");
  expect(station.run.show.cachedPackages).toHaveLength(1);
});

function withForeignProject(list: { readonly packages: readonly object[] }) {
  const projectId = "00000000-0000-4000-8000-000000000000";
  return { ...list, packages: list.packages.map((row) => ({ ...row, projectId })) };
}

test("a token that is refused even when it is fresh asks for a new sign-in", async () => {
  station.cloud.faults.break("package_list", { status: 401 });
  expect(await sync.refresh()).toMatchObject({ code: "cloud_sync_failed" });
  expect(station.cloud.requests.filter(({ endpoint }) => endpoint === "package_list")).toHaveLength(2);
  expect(station.account.refused).toHaveLength(1);
});

test("the list of nobody says that somebody has to sign in", async () => {
  station.account.userId = null;
  expect(await sync.refresh()).toMatchObject({ code: "cloud_not_connected" });
  expect(sync.snapshot()).toMatchObject({ status: "error", failure: { kind: "invalid_credential" } });
});

const withAddress = (audienceUrl: string | null) => ({
  json: (list: { readonly packages: readonly object[] }) => ({
    ...list,
    packages: list.packages.map((row) => ({ ...row, audienceUrl })),
  }),
});

test("an address for the audience counts as checked only as long as it is the same good one", async () => {
  const jobId = jobOf(station.earnest);
  const both = await Promise.all([sync.refreshAudienceUrl(jobId), sync.refresh()]);
  expect(both).toEqual([true, ok]);
  expect(station.cloud.requests.filter(({ endpoint }) => endpoint === "package_list")).toHaveLength(1);
  expect(sync.snapshot().audienceLink).toEqual({ jobId, status: "verified" });

  for (const [address, status] of [
    ["https://captions.example.com/earnest?seat=4", "unverified"],
    ["http://captions.example.com/earnest", "unverified"],
    ["https://captions.example.com/another", "verified"],
    [null, "unavailable"],
  ] as const) {
    station.cloud.faults.break("package_list", withAddress(address));
    await sync.refresh();
    expect(sync.snapshot().audienceLink, `${address}`).toEqual({ jobId, status });
    expect(await sync.refreshAudienceUrl(jobId)).toBe(status === "verified");
  }
});

test("the audience is not sent to a show that the cloud has withdrawn", async () => {
  const jobId = jobOf(station.earnest);
  await sync.refresh();
  expect(await sync.refreshAudienceUrl(jobId)).toBe(true);
  station.cloud.faults.break("package_list", { json: (list: object) => ({ ...list, packages: [] }) });
  expect(await sync.refreshAudienceUrl(jobId)).toBe(false);
  expect(sync.snapshot()).toMatchObject({
    audienceLink: { jobId, status: "unavailable" },
    packages: [{ jobId, audienceUrl: null }, {}],
  });
});
