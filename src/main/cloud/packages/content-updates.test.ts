/*
 * Follows corrections of a script from the cloud to the stage, with a station whose phones and
 * control session are simulated. A test usually corrects a show in the cloud, announces the
 * correction, stages it with stageContentUpdate and then applies it with activatePending.
 * Corrections that the phones show already go through retainContentCandidate and
 * installActivatedContentUpdate instead. The results are read from the snapshot, from the second
 * line of the open show and from the list of requests to the phones. Each test gets a new station,
 * with one show downloaded and open and the phones not live.
 */
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { SyncingStation } from "../../../../tests/builders/syncing-station";
import { restoreCachedPackage } from "../../show/activation/cached-show";
import type { ContentUpdateNotice } from "../../show/services/phone-script";
import type { CloudPackageSync } from "./cloud-package-sync";

const ok = { ok: true, code: "ok" };
const HOUR_MS = 3_600_000;

let station: SyncingStation;
let sync: CloudPackageSync;
let jobId: string;

beforeEach(async () => {
  // Failures are logged with console.warn, and many tests cause them deliberately.
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
  station = await SyncingStation.start();
  sync = station.sync;
  jobId = station.earnest.newest.source.jobId;
  // With the phones off and the show not live, a correction may be applied without an
  // intermission.
  station.control.cloudLive = false;
  await sync.refresh();
  // This download opens the show, and it is counted too, so tests compare the number of downloads
  // with an earlier one.
  expect(await sync.download(jobId)).toEqual(ok);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await station.cloud.close();
});

/** Corrects a line in the cloud, and lets the control session report the correction. */
function announceCorrection(text = "Corrected", show = station.earnest): ContentUpdateNotice {
  // Index 1 is the line that shownText reads. The first correction makes revision 2, the next one
  // revision 3.
  show.correct({ cueIndex: 1, texts: { en: text } });
  return announce(show);
}

/**
 * The default is evaluated at each call, so a revision made just before is the one announced.
 */
function announce({ newest, contentRevision, deploymentGeneration } = station.earnest): ContentUpdateNotice {
  const { jobId } = newest.source;
  const update = { jobId, updatedAt: new Date().toISOString(), contentRevision, deploymentGeneration };
  // Without this, the correction would count as withdrawn, and staging it would be refused.
  station.phoneScript.announced = update;
  return update;
}

const shownText = () => station.run.show.activePackage?.verified.cues.cues[1]?.texts.en;
const downloads = () =>
  station.cloud.requests.filter(({ endpoint }) => endpoint === "package_download").length;

test("a correction is downloaded automatically, and applied when the operator asks for it", async () => {
  const update = announceCorrection();
  const before = downloads();
  // The two calls overlap and the third comes later, yet all three must share one download.
  expect(await Promise.all([sync.stageContentUpdate(update), sync.stageContentUpdate(update)])).toEqual([
    ok,
    ok,
  ]);
  expect(await sync.stageContentUpdate(update)).toEqual(ok);
  expect(downloads()).toBe(before + 1);
  expect(sync.snapshot()).toMatchObject({
    pendingJobIds: [],
    contentUpdate: { status: "ready", contentRevision: 2, changedLineCount: 1, canApply: true },
  });
  // Staging alone must leave the stage as it is.
  expect(shownText()).not.toBe("Corrected");

  expect(await sync.activatePending(jobId)).toEqual(ok);
  expect(shownText()).toBe("Corrected");
  expect(sync.snapshot().contentUpdate).toBeNull();
  // The phones are prepared before the switch and get the new revision after it.
  expect(station.phoneScript.asked).toEqual(["prepare", "apply 2"]);
});

test("after a show, a correction that arrived during it can be opened without the phones", async () => {
  await station.goLive();
  await station.run.act({ type: "jump", sequence: 5 });
  await sync.stageContentUpdate(announceCorrection());
  await station.run.act({ type: "end_show" });
  // A disconnected session can't pass canApplyContentUpdateNow, so the success below shows that
  // the package is opened without that gate.
  Object.assign(station.control, { status: "disconnected", cloudLive: null });
  expect(await sync.activatePending(jobId)).toEqual(ok);
  expect(shownText()).toBe("Corrected");
  expect(sync.snapshot().contentUpdate).toBeNull();
  // The corrected show must still be able to go live.
  await station.goLive();
});

test("a correction reaches the phones even if an interrupted approval is being cancelled meanwhile", async () => {
  await sync.stageContentUpdate(announceCorrection());
  const { services } = station.run.show;
  // Replaces the whole method, so "prepare" is missing from the list below. The subtitle updates
  // become busy between the preparation and the switch.
  vi.spyOn(station.phoneScript, "prepareContentUpdateApply").mockImplementation(async () => {
    Object.assign(services, { subtitleUpdates: { ...services.subtitleUpdates, busy: true } });
    return true;
  });
  expect(await sync.activatePending(jobId)).toEqual(ok);
  // Being busy only excuses the request to the phones when they have the new script already. Here
  // they don't, so leaving it out would keep the old text on them.
  expect(station.phoneScript.asked).toEqual(["apply 2"]);
});

test("a live show is only corrected in an intermission, and continues at the same line", async () => {
  await station.goLive();
  await station.run.act({ type: "jump", sequence: 5 });
  await sync.stageContentUpdate(announceCorrection());
  expect(sync.snapshot().contentUpdate).toMatchObject({ canApply: false, reasonKey: "safe_state_required" });
  // Refused at the first gate, so the phones hear nothing of it.
  expect(await sync.activatePending(jobId)).toMatchObject({ code: "live_locked" });

  station.control.intermissionUntil = Date.now() + HOUR_MS;
  const ended = sync.activatePending(jobId);
  // The intermission ends while the archive is being verified. The code below is
  // "cloud_sync_failed" and not "live_locked", because the first gate had already let the
  // correction through.
  station.control.intermissionUntil = null;
  expect(await ended).toMatchObject({ code: "cloud_sync_failed" });
  expect(shownText()).not.toBe("Corrected");

  // The operator continues while the phones go dark.
  station.control.intermissionUntil = Date.now() + HOUR_MS;
  // Now the intermission ends one step later, during the preparation, which only the second safety
  // check in prepareContentUpdateApply can notice.
  vi.spyOn(station.phoneScript, "prepareContentUpdateApply").mockImplementationOnce(async () => {
    station.control.intermissionUntil = null;
    return true;
  });
  expect(await sync.activatePending(jobId)).toMatchObject({ code: "cloud_sync_failed" });
  // The earlier attempt stopped before asking the phones, and the mocked preparation records
  // nothing, so the cancelling stands alone.
  expect(station.phoneScript.asked).toEqual(["cancel"]);
  expect(shownText()).not.toBe("Corrected");

  station.control.intermissionUntil = Date.now() + HOUR_MS;
  expect(await sync.activatePending(jobId)).toEqual(ok);
  // The show stays live at index 5, the line it had jumped to before the correction.
  expect(station.run.show).toMatchObject({ showLive: true, projectionState: { localProjectionIndex: 5 } });
  expect(shownText()).toBe("Corrected");
});

test("after lines were added and removed, the show is at the same line, with the same caption positions", async () => {
  const { run, earnest } = station;
  await station.goLive();
  await run.act({ type: "jump", sequence: 5 });
  const settings = run.show.projectionSettings.resolve("main");
  if (!settings) throw new Error("The show has no main output.");
  // A position set by hand, which would be lost if the correction treated the show as a new one.
  const byHand = { ...settings, setup: { ...settings.setup, offsetYPercent: 17 } };
  run.show.projectionSettings.update("main", byHand);
  const [first, second, ...others] = earnest.newest.lines;
  if (!first || !second) throw new Error("The show has no lines.");
  const added = ["a", "b", "c"].map((id) => ({ ...second, lineId: id, cueNumber: `1${id}` }));
  // One line goes and three come, so later lines move by two. The current line, others[3], was at
  // index 5 (first, second, then three others) and is now at 7.
  earnest.revise([first, ...added, ...others]);

  await sync.stageContentUpdate(announce());
  station.control.intermissionUntil = Date.now() + HOUR_MS;
  expect(await sync.activatePending(jobId)).toEqual(ok);
  const standing = (show = run.show) => {
    const { localProjectionIndex } = show.projectionState;
    return show.activePackage?.verified.cues.cues[localProjectionIndex ?? -1];
  };
  expect(standing()).toMatchObject({
    lineId: others[3]?.lineId,
    cueNumber: others[3]?.cueNumber,
    sequence: 7,
  });

  // Both writers must finish before the restart, which can only restore what is on the disk.
  await run.show.projectionAutoSave.flush();
  await run.show.recoveryWriter.flush();
  const { show } = (await station.restart()).run;
  expect(standing(show)).toMatchObject({ lineId: others[3]?.lineId });
  expect(show.projectionSettings.resolve("main")?.setup.offsetYPercent).toBe(17);
});

test("if the phones refuse or the disk fails, stage and phones keep the old script", async () => {
  await sync.stageContentUpdate(announceCorrection());
  station.phoneScript.mayApply = false;
  expect(await sync.activatePending(jobId)).toMatchObject({ code: "cloud_sync_failed" });
  // A refusal by the phones leaves the correction ready, with no failure shown.
  expect(sync.snapshot().contentUpdate).toMatchObject({ status: "ready", failureCode: null });

  station.phoneScript.mayApply = true;
  const persist = vi.spyOn(station.run.store, "persist").mockRejectedValue(new Error("The disk is full."));
  expect(await sync.activatePending(jobId)).toMatchObject({ code: "cloud_sync_failed" });
  // The first "prepare" was refused and needs no cancelling. The second was granted, so the phones
  // had to be released when saving failed.
  expect(station.phoneScript.asked).toEqual(["prepare", "prepare", "cancel"]);
  expect(sync.snapshot()).toMatchObject({
    contentUpdate: { status: "error", failureCode: "apply_failed", changedLineCount: 1 },
    failure: { operation: "cache", kind: "local_storage" },
  });
  expect(shownText()).not.toBe("Corrected");
  persist.mockRestore();
  // The download was kept despite the error, so the same correction can be applied without another
  // one.
  expect(await sync.activatePending(jobId)).toEqual(ok);
});

test("while the computer's clock is an hour behind, the date is reported as the reason for refusing corrections", async () => {
  const update = announceCorrection();
  await sync.stageContentUpdate(update);
  // Only the date is simulated. Real timers keep running, so the requests to the station still
  // finish.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() - HOUR_MS });
  onTestFinished(() => void vi.useRealTimers());
  await expect(sync.retainContentCandidate(update)).rejects.toThrow("System clock");
  expect(sync.snapshot().failure).toMatchObject({ kind: "wrong_date" });

  // The wrong date must also be named when a new correction arrives, where the failure comes from
  // staging instead of saving.
  expect(await sync.stageContentUpdate(announceCorrection("Second"))).toMatchObject({ ok: false });
  expect(sync.snapshot()).toMatchObject({ status: "error", failure: { kind: "wrong_date" } });
});

test("of several corrections that arrive during a download, the newest is downloaded", async () => {
  // Not awaited, so both corrections arrive while the sync is busy.
  const refresh = sync.refresh();
  const first = announceCorrection("First");
  expect(await sync.stageContentUpdate(first)).toEqual(ok);
  const second = announceCorrection("Second");
  // The phones still report revision 2 while revision 3 is staged. That is accepted, since a
  // pending revision may be lower than the one on offer.
  station.phoneScript.announced = first;
  expect(await sync.stageContentUpdate(second)).toEqual(ok);
  const before = downloads();
  await refresh;
  await expect
    .poll(() => sync.snapshot().contentUpdate)
    .toMatchObject({ status: "ready", contentRevision: 3 });
  // Revision 2 was never fetched, only the newest one.
  expect(downloads()).toBe(before + 1);
});

test.each<{
  name: string;
  spoil: (update: ContentUpdateNotice) => ContentUpdateNotice;
  code: string;
  failureCode?: string;
}>([
  {
    name: "is outdated",
    spoil: (update) => {
      // Withdraws the notice before it is staged.
      station.phoneScript.announced = null;
      return update;
    },
    code: "cloud_package_changed",
  },
  {
    name: "has an invalid revision",
    spoil: (update) => ({ ...update, contentRevision: 2_147_483_648 }),
    code: "cloud_sync_failed",
  },
  {
    name: "is newer than the service's package",
    // The service has revision 2 after one correction, so it can't deliver what this notice
    // promises.
    spoil: (update) => ({ ...update, contentRevision: 3 }),
    code: "cloud_sync_failed",
    failureCode: "package_changed",
  },
  {
    name: "can't be downloaded",
    spoil: (update) => {
      station.cloud.faults.break("package_download", { status: 503 });
      return update;
    },
    code: "cloud_sync_failed",
    failureCode: "download_failed",
  },
  {
    name: "belongs to another show",
    spoil: (update) => {
      // With no show open, the correction belongs to none on the stage. It is put aside and not
      // treated as an error.
      station.run.show.activePackage = null;
      return update;
    },
    code: "ok",
  },
])("a correction that $name is refused", async ({ spoil, code, failureCode }) => {
  expect(await sync.stageContentUpdate(spoil(announceCorrection()))).toMatchObject({ code });
  const { contentUpdate } = sync.snapshot();
  // A case without a failureCode expects no content update in the snapshot at all, since an
  // existing one without an error would have null here.
  expect(contentUpdate?.failureCode).toBe(failureCode);
});

test("a correction that is no longer pending is dropped without an error", async () => {
  // The delay leaves time to withdraw the correction while its download is running.
  station.cloud.faults.break("package_download", { delayMs: 300 });
  const staged = sync.stageContentUpdate(announceCorrection());
  await vi.waitFor(() => expect(sync.snapshot().status).toBe("downloading"));
  station.phoneScript.announced = null;
  expect(await staged).toEqual(ok);
  // The dropped correction leaves neither a failure nor a notice behind.
  expect(sync.snapshot()).toMatchObject({ status: "ready", failure: null, contentUpdate: null });
});

test("downloading the corrected show from the list uses the correction that is already here", async () => {
  await sync.stageContentUpdate(announceCorrection());
  await station.goLive();
  // During the live show this succeeds but changes nothing on the stage. The same call after the
  // show applies the correction.
  expect(await sync.download(jobId)).toEqual(ok);
  expect(shownText()).not.toBe("Corrected");
  await station.run.act({ type: "end_show" });
  expect(await sync.download(jobId)).toEqual(ok);
  expect(shownText()).toBe("Corrected");
});

test("the show's download button repeats a failed correction, and replaces an outdated one", async () => {
  // Fails once, so the repeated download below gets through.
  station.cloud.faults.break("package_download", { status: 503, times: 1 });
  await sync.stageContentUpdate(announceCorrection());
  expect(await sync.download(jobId, true)).toMatchObject({ code: "not_ready" });
  expect(await sync.download(jobId)).toEqual(ok);
  expect(sync.snapshot().contentUpdate?.status).toBe("ready");

  // The held correction is now outdated, so the button has to bring the show's current package
  // instead of applying the held one.
  station.phoneScript.announced = null;
  expect(await sync.download(jobId)).toEqual(ok);
  expect(sync.snapshot().contentUpdate).toBeNull();
  expect(shownText()).toBe("Corrected");
});

test("a correction is also saved if the show's name in the cloud is blank", async () => {
  const update = announceCorrection();
  // A blank title must not keep the correction from being saved or read back.
  Object.assign(station.earnest.newest, { title: " " });
  await sync.stageContentUpdate(update);
  expect(await sync.retainContentCandidate(update)).toBe(station.earnest.newest.source.revisionId);
});

test("a correction that the phones show already is saved, and applied to a live show at once", async () => {
  await station.goLive();
  const update = announceCorrection();
  await sync.stageContentUpdate(update);
  // Only revision 2 was downloaded, so nothing may be saved under the name of revision 3.
  expect(await sync.retainContentCandidate({ ...update, contentRevision: 3 })).toBeNull();
  const revision = await sync.retainContentCandidate(update);
  expect(revision).toBe(station.earnest.newest.source.revisionId);
  // What is installed below has to come from the saved copy.
  await sync.clear();
  expect(await sync.installActivatedContentUpdate(update, "0".repeat(64))).toMatchObject({
    code: "cloud_package_changed",
  });
  const { store, act } = station.run;
  // Kept before the spy replaces it, so that the mock can still save for real.
  const save = store.persist.bind(store);
  let textAfterStep: Promise<string | undefined> | null = null;
  vi.spyOn(store, "persist").mockImplementationOnce((...asked) => {
    // The operator steps on while the package is being saved. The promise is kept and not awaited
    // here: the step waits for the replacement, which waits for this save, so awaiting it would
    // block both.
    textAfterStep = act({ type: "next" }).then(shownText);
    return save(...asked);
  });
  expect(await sync.installActivatedContentUpdate(update, revision ?? "")).toEqual(ok);
  // The step finished after the switch, so the audience never saw the old text.
  expect(await textAfterStep).toBe("Corrected");
  // The phones have the new script already, so they must not go dark for it.
  expect(station.phoneScript.asked).not.toContain("prepare");
});

test("a correction that the phones require isn't downloaded over and over while it can't be saved", async () => {
  await station.goLive();
  announceCorrection();
  station.phoneScript.isRequired = true;
  vi.spyOn(station.run.store, "persist").mockRejectedValue(new Error("The disk is full."));
  const before = downloads();
  // Not awaited, because the test watches what happens while the phones still require the
  // correction.
  void sync.followPhones();
  await expect.poll(() => sync.snapshot().contentUpdate?.status).toBe("error");
  // Real time, in which repeated attempts would show up as further downloads.
  await pause(2000);
  expect(downloads()).toBe(before + 1);
  // Takes the requirement back before the station is closed.
  station.phoneScript.isRequired = false;
});

test("a show that was opened without a network is corrected as soon as there is one", async () => {
  const update = announceCorrection();
  // The restarted station opens the show from the disk, and no refresh is made before the
  // correction arrives.
  const later = await station.restart();
  later.phoneScript.announced = update;
  expect(await later.sync.stageContentUpdate(update)).toEqual(ok);
  expect(later.sync.snapshot().contentUpdate).toMatchObject({ status: "ready", changedLineCount: 1 });
});

test("a correction that was not applied does not block the download of its show after another one was open", async () => {
  const { show } = station.run;
  const macbeth = station.macbeth.newest.source.jobId;
  await sync.download(macbeth);
  const other = show.activePackage?.verified.manifest.packageId;
  await sync.download(jobId);
  await sync.stageContentUpdate(announceCorrection());
  // Opening another show takes the correction of the first one off the screen.
  expect(await restoreCachedPackage(show, { packageId: other })).toEqual(ok);
  expect(sync.snapshot().contentUpdate).toBeNull();

  await station.goLive();
  expect(await sync.download(jobId)).toEqual(ok);
  // The live show can't be replaced, so its download has to wait. An old correction left behind
  // must not take its place.
  expect(sync.snapshot().pendingJobIds).toEqual([jobId]);
  await station.run.act({ type: "end_show" });
  expect(await sync.activatePending(jobId)).toEqual(ok);
  expect(shownText()).toBe("Corrected");
});

test("a correction that was replaced by one of another show does not block the download of its own show", async () => {
  const { show } = station.run;
  const openId = () => show.activePackage?.verified.manifest.packageId;
  await sync.download(station.macbeth.newest.source.jobId);
  const macbeth = openId();
  await sync.download(jobId);
  const earnest = openId();
  await sync.stageContentUpdate(announceCorrection());
  await restoreCachedPackage(show, { packageId: macbeth });
  // This correction takes the place of the one held for the first show.
  expect(await sync.stageContentUpdate(announceCorrection("Another", station.macbeth))).toEqual(ok);

  await restoreCachedPackage(show, { packageId: earnest });
  // With its notice gone too, the first show can only get the corrected text from a normal
  // download.
  station.phoneScript.announced = null;
  expect(await sync.download(jobId)).toEqual(ok);
  expect(shownText()).toBe("Corrected");
});

test("a correction doesn't reopen a show that is being replaced by another one", async () => {
  const { show } = station.run;
  await sync.download(station.macbeth.newest.source.jobId);
  const macbeth = show.activePackage?.verified.manifest.packageId;
  await sync.download(jobId);
  const update = announceCorrection();
  await sync.stageContentUpdate(update);
  const revision = (await sync.retainContentCandidate(update)) ?? "";

  // Not awaited, so the installation starts while the other show is being opened.
  const opened = restoreCachedPackage(show, { packageId: macbeth });
  expect(await sync.installActivatedContentUpdate(update, revision)).toMatchObject({ ok: false });
  expect(await opened).toEqual(ok);
  // The operator's choice wins: the late correction must not bring the earlier show back.
  expect(show.activePackage?.verified.manifest.packageId).toBe(macbeth);
});
