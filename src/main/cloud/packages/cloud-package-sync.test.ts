import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PASSWORD, type ProgramRun, TheatreComputer } from "../../../../tests/builders/theatre-computer";
import { type PracticeCloud, startPracticeCloud } from "../../../../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../../../../tools/practice-cloud/published-show";
import { sampleShow } from "../../../../tools/sample-show/sample-show";
import { createSigningKey } from "../../../../tools/sample-show/signing-key";
import { CloudAuthClient } from "../client/cloud-auth-client";
import { CloudPackageSync } from "./cloud-package-sync";

const ok = { ok: true, code: "ok" };

let folder: string;
let cloud: PracticeCloud;
let run: ProgramRun;
let sync: CloudPackageSync;
let earnest: PublishedShow;
let macbeth: PublishedShow;
let account: AccountDouble;

class AccountDouble {
  userId: string | null = "operator";
  readonly refused: string[] = [];

  snapshot = () => ({ status: this.userId ? "connected" : "signed_out", persistence: "none" }) as const;
  accountIdentity = () => this.userId;
  getValidIdToken = async () => (this.userId ? cloud.account.issueIdToken() : null);
  rejectApiCredential = (idToken: string) => void this.refused.push(idToken);
}

beforeEach(async () => {
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
  const signingKey = createSigningKey();
  const show = sampleShow();
  const other = sampleShow({ revision: 2 });
  const ids = {
    showId: "macbeth",
    projectId: "1c5f6a70-6f5b-4a5e-9a2e-3d1f0b7c8e92",
    jobId: "2d6a7b81-7a6c-4b6f-8b3f-4e2a1c8d9fa3",
  };
  const shows = [show, { ...other, title: "Macbeth", source: { ...other.source, ...ids } }];
  cloud = await startPracticeCloud({ signingKey, shows, password: PASSWORD });
  [earnest, macbeth] = cloud.shows as [PublishedShow, PublishedShow];
  folder = await mkdtemp(path.join(tmpdir(), "cloud-package-sync-"));
  run = await new TheatreComputer(folder, signingKey).start();
  account = new AccountDouble();
  sync = new CloudPackageSync({
    auth: account,
    client: new CloudAuthClient({ origins: cloud }),
    shows: run.synced,
    verifyArchive: (archive, context) => run.importer.verifyArchive(archive, context),
    onChanged: () => undefined,
  });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await cloud.close();
  await rm(folder, { recursive: true, force: true });
});

const jobOf = ({ newest }: PublishedShow) => newest.source.jobId;
const openTitle = () => run.show.activePackage?.showName;

async function openEarnest(): Promise<void> {
  await sync.refresh();
  expect(await sync.download(jobOf(earnest))).toEqual(ok);
}

async function goLive(): Promise<void> {
  await run.access.unlock(PASSWORD);
  expect(await run.act({ type: "go_live", audience: "local" })).toMatchObject(ok);
}

/** Runs until half of the package is here, and hangs. */
async function beginHangingDownload() {
  await sync.refresh();
  cloud.faults.break("package_download", { hangsInBody: true, times: 1 });
  const download = sync.download(jobOf(earnest));
  await expect.poll(() => sync.snapshot().downloadedShare).toBeGreaterThan(0.4);
  return { download };
}

test("a listed show is downloaded, opened, and there without a network", async () => {
  await openEarnest();
  expect(openTitle()).toBe("The Importance of Being Earnest");
  expect(run.show.cachedPackages).toMatchObject([{ cacheStatus: "ready", offlinePasswordReady: true }]);
  expect(sync.snapshot()).toMatchObject({ status: "ready", downloadingJobId: null, cancelAvailable: false });
  expect(JSON.stringify(sync.snapshot())).not.toContain("lnqshow");
});

test("a download while live waits, and opens when the show is over", async () => {
  await openEarnest();
  await goLive();
  expect(await sync.download(jobOf(macbeth))).toEqual(ok);
  expect(sync.snapshot().pendingJobIds).toEqual([jobOf(macbeth)]);
  expect(await sync.activatePending(jobOf(macbeth))).toMatchObject({ code: "live_locked" });
  expect(openTitle()).not.toBe("Macbeth");
  await run.act({ type: "end_show" });
  expect(await sync.activatePending(jobOf(macbeth))).toEqual(ok);
  expect(openTitle()).toBe("Macbeth");
  expect(sync.snapshot().pendingJobIds).toEqual([]);
});

test("a cancelled download leaves no trace, and the next one succeeds", async () => {
  const { download } = await beginHangingDownload();
  expect(await sync.refresh()).toMatchObject({ code: "cloud_sync_failed" });
  expect(sync.cancelDownload()).toBe(true);
  expect(sync.snapshot()).toMatchObject({ status: "ready", failure: null, downloadedShare: null });
  const next = sync.download(jobOf(macbeth));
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
  account.userId = "somebody else";
  expect(await refresh).toMatchObject({ code: "cloud_not_connected" });
  expect(sync.snapshot()).toMatchObject({ status: "idle", packages: [] });
});

test("a revision that the operator has not seen is shown first", async () => {
  await sync.refresh();
  earnest.correct({ cueIndex: 0, texts: { en: "Corrected" } });
  expect(await sync.download(jobOf(earnest))).toMatchObject({ code: "cloud_package_changed" });
  const { revisionId } = earnest.newest.source;
  expect(sync.snapshot()).toMatchObject({
    status: "ready",
    packages: [{ sourceRevisionId: revisionId }, {}],
  });
  expect(await sync.download(jobOf(earnest))).toEqual(ok);
});

test.each<{ readonly name: string; readonly spoil: () => void; readonly failure: object }>([
  {
    name: "was changed on its way",
    spoil: () => cloud.faults.break("package_download", { damagesBody: true }),
    failure: { operation: "verify", kind: "verification", httpStatus: null },
  },
  {
    name: "is another than the one in the list",
    spoil: () => cloud.faults.break("package_list", { json: withForeignProject }),
    failure: { operation: "verify", kind: "verification", httpStatus: null },
  },
  {
    name: "has no password",
    spoil: () => {
      macbeth.password = null;
    },
    failure: { operation: "offline_admission", kind: "transient", httpStatus: 400 },
  },
  {
    name: "cannot be had",
    spoil: () => cloud.faults.break("package_download", { status: 503 }),
    failure: { operation: "download", kind: "transient", httpStatus: 503 },
  },
])("a show that $name is refused, and the open one stays", async ({ spoil, failure }) => {
  await openEarnest();
  spoil();
  await sync.refresh();
  expect(await sync.download(jobOf(macbeth))).toMatchObject({ code: "cloud_sync_failed" });
  expect(sync.snapshot()).toMatchObject({ status: "error", downloadingJobId: null, failure });
  expect(openTitle()).toBe("The Importance of Being Earnest");
  expect(run.show.cachedPackages).toHaveLength(1);
});

function withForeignProject(list: { readonly packages: readonly object[] }) {
  const projectId = "00000000-0000-4000-8000-000000000000";
  return { ...list, packages: list.packages.map((row) => ({ ...row, projectId })) };
}

test("a token that is refused even when it is fresh asks for a new sign-in", async () => {
  cloud.faults.break("package_list", { status: 401 });
  expect(await sync.refresh()).toMatchObject({ code: "cloud_sync_failed" });
  expect(cloud.requests.filter(({ endpoint }) => endpoint === "package_list")).toHaveLength(2);
  expect(account.refused).toHaveLength(1);
});

test("the list of nobody says that somebody has to sign in", async () => {
  account.userId = null;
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
  const jobId = jobOf(earnest);
  const both = await Promise.all([sync.refreshAudienceUrl(jobId), sync.refresh()]);
  expect(both).toEqual([true, ok]);
  expect(cloud.requests.filter(({ endpoint }) => endpoint === "package_list")).toHaveLength(1);
  expect(sync.snapshot().audienceLink).toEqual({ jobId, status: "verified" });

  for (const [address, status] of [
    ["https://captions.example.com/earnest?seat=4", "unverified"],
    ["http://captions.example.com/earnest", "unverified"],
    ["https://captions.example.com/another", "verified"],
    [null, "unavailable"],
  ] as const) {
    cloud.faults.break("package_list", withAddress(address));
    await sync.refresh();
    expect(sync.snapshot().audienceLink, `${address}`).toEqual({ jobId, status });
    expect(await sync.refreshAudienceUrl(jobId)).toBe(status === "verified");
  }
});
