/*
 * Tests subtitle corrections from the operator's approval to the stage and the phones, using the
 * practice cloud with three regions. `Run` wires `NativeSubtitleUpdates`, the receipt file and the
 * transport to a `SyncingStation`, and can cut off one region; `CrashingReceipt` halts an attempt
 * right after a receipt is written. Before each test a show is open, its phones are connected and
 * a correction is ready to apply. To simulate a crash, a test stops the updates, restarts the
 * station and builds a new `Run`, which has no access until `takePhones` is called. The receipt
 * file is what tells the new `Run` about the unfinished attempt.
 */
import { writeFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { admissionTo } from "../../../../tests/builders/practice-station";
import { SyncingStation } from "../../../../tests/builders/syncing-station";
import { PASSWORD } from "../../../../tests/builders/theatre-computer";
import type { PendingEdit } from "../../../../tools/practice-cloud/published-show";
import { cachedShowLocked } from "../../show/locks";
import { activateConnectedControlTargets } from "../client/activate-targets";
import { ConnectedControlClient } from "../client/connected-control-client";
import type { SubtitleAccess } from "../protocol/subtitle-access";
import { NativeSubtitleUpdates } from "./native-subtitle-updates";
import { ReceiptFile } from "./receipt-file";
import { SUBTITLE_RECEIPT_FILE } from "./subtitle-receipt";
import { createNativeSubtitleTransport, type SubtitleRequest } from "./subtitle-transport";

const NEW = "Corrected";

/** One run of the program, connected to the phones of the open show. */
class Run {
  /**
   * Null until `takePhones` is done. Tests set it back to null to simulate lost phones, which
   * works at any moment because the updates read it through a callback.
   */
  access: SubtitleAccess | null = null;
  /** Called when the phones are requested to show the corrected script. */
  onActivation = () => {};
  /**
   * Short, so that repeated checks fit into a test. It is read through a callback too, so a test
   * can change it after construction.
   */
  checkDelayMs = 20;
  /** One region can't be reached from the first request of this kind. */
  #lostAt: string | null = null;
  /**
   * Stays set once the first request of the chosen kind was made, so later requests of other kinds
   * fail for that region as well, until `findTarget` is called.
   */
  #isTargetLost = false;
  readonly updates: NativeSubtitleUpdates;
  readonly receipt: CrashingReceipt;
  readonly #send: SubtitleRequest;

  constructor(readonly station: SyncingStation) {
    const { run, sync, phoneScript, cloud, folder } = station;
    const source = () => run.show.activePackage?.verified.manifest.source;
    // `CrashingReceipt` is declared further down. That works because no `Run` is constructed
    // before the whole module has been evaluated.
    this.receipt = new CrashingReceipt(path.join(folder, SUBTITLE_RECEIPT_FILE));
    this.#send = createNativeSubtitleTransport({ apiBaseUrl: cloud.apiBaseUrl });
    this.updates = new NativeSubtitleUpdates({
      receipt: this.receipt,
      access: () => this.access,
      safe: () => sync.contentApplyAllowed(),
      activeRevision: () => source()?.revisionId ?? null,
      // Combines tenant and job, so the same job id under another tenant is a different scope.
      // Without an open show this is the text "undefined:undefined", not null.
      activeScope: () => `${source()?.tenantId}:${source()?.jobId}`,
      request: async (lease, body, target) => {
        // Must come before the target is chosen, so that the very request that triggers the loss
        // can already fail. With "activate", for example, earlier requests still reach all
        // regions, but from the first activation on, everything sent to the region at index 1
        // fails, a later "cancel" included.
        this.#isTargetLost ||= body.action === this.#lostAt;
        // Runs before the request is sent, so whatever a test does here synchronously has happened
        // before the cloud sees the activation. It runs again for each further activation request,
        // so handlers have to cope with repeated calls.
        if (body.action === "activate") this.onActivation();
        const isLost = this.#isTargetLost && target === cloud.targetUrls[1];
        // Only the address is swapped. The failure then arises in the real transport, as it would
        // with an unreachable region.
        return this.#send(lease, body, isLost ? "http://127.0.0.1:9/control-channel" : target);
      },
      // The phone script learns of the revision before the sync starts to stage it; `withdraw`
      // takes it back from both.
      stage: (update) => {
        phoneScript.stageSubtitleRevision(update);
        return sync.stageContentUpdate(update);
      },
      candidateRevision: (update) => sync.retainContentCandidate(update),
      whenActivated: () => sync.whenActivated(),
      install: (update, revision) => sync.installActivatedContentUpdate(update, revision),
      withdraw: (update) => {
        phoneScript.withdrawSubtitleRevision();
        sync.withdrawContentUpdate(update);
      },
      withdrawNewer: (update) => sync.withdrawNewerScripts(update),
      offerAgain: () => undefined,
      finish: (update) => phoneScript.applyPendingContentRevision(update),
      changed: () => undefined,
      checkDelayMs: () => this.checkDelayMs,
    });
    // Puts the updates among the services of the show, so that the rest of the program, such as
    // the show lock and the password check, deals with this instance. The other services are kept.
    run.show.services = { ...run.show.services, subtitleUpdates: this.updates };
  }

  /** Connects the phones with the password. */
  async takePhones(): Promise<void> {
    const { cloud, run } = this.station;
    await run.access.unlock(PASSWORD);
    // The admission is made for the package that is open right now, so a show must have been
    // downloaded before.
    const { packageId = "", source } = run.show.activePackage?.verified.manifest ?? {};
    const client = new ConnectedControlClient({ apiBaseUrl: cloud.apiBaseUrl });
    const sourceRevisionId = source?.revisionId ?? "";
    const admission = admissionTo(cloud, { packageId, sourceRevisionId, password: PASSWORD });
    const lease = await client.acquireLease(admission);
    await activateConnectedControlTargets(client, lease, () => true);
    const { contentRevision } = lease.lease;
    // Set last, after all targets were activated, so that the updates never see a half-finished
    // connection. The content revision is the one the lease was granted with.
    this.access = { lease, jobId: source?.jobId ?? "", contentRevision, arePhonesDark: false };
  }

  /**
   * The English text of the second cue, the one that `edit` changes.
   */
  get stageText(): string | undefined {
    return this.station.run.show.activePackage?.verified.cues.cues[1]?.texts.en;
  }

  loseTargetAt(action: "activate" | "cancel"): void {
    this.#lostAt = action;
  }

  /**
   * Clears both fields: with `#lostAt` left in place, the next request of that kind would cut the
   * region off again.
   */
  findTarget(): void {
    this.#lostAt = null;
    this.#isTargetLost = false;
  }

  /** Text on the phones of each region. */
  get phoneTexts(): readonly (string | undefined)[] {
    const { cloud, earnest } = this.station;
    return cloud.targets.map(
      ([channel]) => earnest.contentOf(channel?.contentRevision ?? 0).lines[1]?.texts.en,
    );
  }

  /**
   * An arrow function, so that it can be handed to `expect.poll` without losing `this`. A poll
   * keeps watching the `Run` it was given, even if `run` is replaced.
   */
  state = () => this.updates.snapshot();

  /**
   * Waits until no attempt is in progress, then compares the stage and the three regions at once,
   * hence four texts. The receipt must be gone too, as a leftover one would be taken up again
   * after a restart.
   */
  async expectAllToRead(text: string | undefined): Promise<void> {
    await expect
      .poll(() => this.state(), { timeout: 10_000 })
      .toMatchObject({ applying: false, error: null });
    expect([this.stageText, ...this.phoneTexts]).toEqual([text, text, text, text]);
    expect(await this.receipt.load()).toBeNull();
  }
}

/** Simulates a crash after this number of receipts. */
class CrashingReceipt extends ReceiptFile {
  /**
   * Infinity minus one is still Infinity, so by default no save ever blocks.
   */
  left = Number.POSITIVE_INFINITY;

  override async save(...attempt: Parameters<ReceiptFile["save"]>): Promise<void> {
    // The file is written before the halt, so the next `Run` finds this receipt on disk.
    await super.save(...attempt);
    this.left -= 1;
    // A promise that never settles: the attempt stops at this point without any error handling or
    // cleanup being run, just as in a crash. With `left` at 2, the first save returns and the
    // second one hangs, leaving `left` at 0, which is what the tests wait for.
    if (this.left <= 0) await new Promise(() => undefined);
  }
}

/**
 * Replaced by tests that restart, so callbacks should read the variable when they run instead of
 * keeping an old `Run`.
 */
let run: Run;
let edit: PendingEdit;
let jobId: string;
let oldText: string | undefined;

beforeEach(async () => {
  // Keeps the output quiet and lets a test check the logged reason of a failure.
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
  const station = await SyncingStation.start();
  station.control.cloudLive = false;
  jobId = station.earnest.newest.source.jobId;
  await station.sync.refresh();
  await station.sync.download(jobId);
  run = new Run(station);
  // Read before the correction is proposed, for comparison with what remains after a failed
  // attempt.
  oldText = run.stageText;
  await run.takePhones();
  edit = station.earnest.propose({ cueIndex: 1, texts: { en: NEW } });
  run.updates.start();
  // Each test may call `apply` immediately, because the proposal has been noticed by then.
  await expect.poll(run.state).toMatchObject({ pending: { id: edit.id }, canApply: true });
});
afterEach(async () => {
  // Stopped before the cloud closes, so that no scheduled check runs into a closed server. This is
  // the current `run`, which may not be the one from `beforeEach`.
  run.updates.stop();
  vi.restoreAllMocks();
  await run.station.cloud.close();
});

test("a correction reaches the stage and the phones of all regions", async () => {
  expect(await run.updates.apply(jobId, edit.id)).toBe(true);
  await run.expectAllToRead(NEW);
  expect(run.state()).toMatchObject({ pending: null, outcome: { status: "applied" } });
});

test.each([1, 2, 3])(
  "after a crash following receipt %i, stage and phones still get the same script",
  async (receipts) => {
    run.receipt.left = receipts;
    // Not awaited, since this promise can't settle once the receipt hangs.
    void run.updates.apply(jobId, edit.id);
    await expect.poll(() => run.receipt.left, { timeout: 10_000 }).toBe(0);
    run.updates.stop();

    run = new Run(await run.station.restart());
    run.station.control.cloudLive = false;
    run.updates.start();
    // Waits until the restarted updates have dealt with the receipt without any phones. A pending
    // attempt has to be marked for cancelling first; only then are the phones connected.
    await expect
      .poll(() => run.receipt.load())
      .not.toMatchObject({ phase: "pending", cancelRequired: false });
    await run.takePhones();
    await expect.poll(() => run.receipt.load(), { timeout: 10_000 }).toBeNull();
    // The third receipt is the turning point: after one or two the attempt is rolled back to the
    // old text, after three it is carried through.
    await run.expectAllToRead(receipts < 3 ? oldText : NEW);
  },
);

test.each([
  { name: "downloaded", receipts: 2 },
  { name: "only staged in the cloud", receipts: 1 },
  { name: "left unfinished by another computer", receipts: 2, isOthers: true },
])(
  "a correction that was $name, and is then synced from the show list, reaches the phones",
  async (crash) => {
    run.receipt.left = crash.receipts;
    void run.updates.apply(jobId, edit.id);
    await expect.poll(() => run.receipt.left, { timeout: 10_000 }).toBe(0);
    run.updates.stop();
    run.station.earnest.stageEdit();
    // Without a receipt, the restarted program knows nothing of an attempt of its own, as if
    // another computer had staged the edit.
    if (crash.isOthers) await run.receipt.clear();

    const station = await run.station.restart();
    run = new Run(station);
    station.control.cloudLive = false;
    run.updates.start();
    await expect
      .poll(() => run.receipt.load())
      .not.toMatchObject({ phase: "pending", cancelRequired: false });
    await station.sync.refresh();
    expect(await station.sync.download(jobId)).toMatchObject({ ok: true });
    // The stage already has the correction from the download, before any phones are connected.
    // Cancelling the old attempt must therefore not leave the phones behind with the old text.
    expect(run.stageText).toBe(NEW);
    await run.takePhones();
    await expect.poll(() => run.phoneTexts, { timeout: 10_000 }).toEqual([NEW, NEW, NEW]);
    await expect.poll(() => run.receipt.load(), { timeout: 10_000 }).toBeNull();
    await run.expectAllToRead(NEW);
  },
);

test("an attempt whose script is outdated by now is dropped", async () => {
  run.receipt.left = 1;
  void run.updates.apply(jobId, edit.id);
  await expect.poll(() => run.receipt.left, { timeout: 10_000 }).toBe(0);
  run.updates.stop();
  // Published between crash and restart, so the receipt refers to a script that is no longer the
  // newest.
  run.station.cloud.publish(run.station.earnest, { cueIndex: 1, texts: { en: "Corrected elsewhere" } });

  run = new Run(await run.station.restart());
  run.updates.start();
  await run.takePhones();
  await expect.poll(() => run.receipt.load(), { timeout: 10_000 }).toBeNull();
  await expect.poll(() => run.updates.busy).toBe(false);
});

test("a damaged receipt does not stop corrections", async () => {
  // Stopped first because the new `Run` uses the same station and therefore the same receipt file.
  run.updates.stop();
  await writeFile(path.join(run.station.folder, SUBTITLE_RECEIPT_FILE), '{"version":2,');
  run = new Run(run.station);
  await run.takePhones();
  run.updates.start();
  // Repeats the call until it succeeds, as the updates may not be ready to apply right after the
  // start.
  await expect.poll(() => run.updates.apply(jobId, edit.id), { timeout: 10_000 }).toBe(true);
  await run.expectAllToRead(NEW);
});

test("a correction that was replaced by another one is dropped", async () => {
  const { cloud, earnest } = run.station;
  run.onActivation = () => {
    // Resets itself first, so that only one newer script is published however many regions are
    // asked. The publication precedes the activation request, which is therefore outdated when it
    // arrives.
    run.onActivation = () => {};
    cloud.publish(earnest, { cueIndex: 2, texts: { en: "Newer" } });
  };
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  expect(run.updates.busy).toBe(false);
  expect(run.state()).toMatchObject({ applying: false, pending: null, outcome: { status: "retained" } });
  expect(run.stageText).toBe(oldText);
});

test("the show continues although the phones don't get in step with the corrected script", async () => {
  // Makes the phones report that they aren't in step, however often they are asked.
  const finish = vi.spyOn(run.station.phoneScript, "applyPendingContentRevision").mockResolvedValue(false);
  expect(await run.updates.apply(jobId, edit.id)).toBe(true);
  expect(run.stageText).toBe(NEW);
  // `apply` has already returned, so these calls are retries in the background. They must not
  // count as busy, or the show would be held up.
  await expect.poll(() => finish.mock.calls.length).toBeGreaterThan(3);
  expect(run.updates.busy).toBe(false);
  finish.mockRestore();
  await expect.poll(() => run.receipt.load()).toBeNull();
  await run.expectAllToRead(NEW);
});

test("a newer correction stays on the stage although the phones weren't in step with the approved one", async () => {
  const { cloud, earnest, phoneScript, sync } = run.station;
  const finish = vi.spyOn(phoneScript, "applyPendingContentRevision").mockResolvedValue(false);
  expect(await run.updates.apply(jobId, edit.id)).toBe(true);
  cloud.publish(earnest, { cueIndex: 1, texts: { en: "Newer" } });
  // Read after publishing, so that the update describes the newer script.
  const { contentRevision, deploymentGeneration } = earnest;
  const update = { jobId, updatedAt: new Date().toISOString(), contentRevision, deploymentGeneration };
  phoneScript.announced = update;
  await sync.stageContentUpdate(update);
  expect(await sync.activatePending(jobId)).toMatchObject({ ok: true });
  const { access } = run;
  run.access = null;
  // Resets only the count; the mocked result stays false. The calls awaited next are thus made
  // without access to the phones.
  finish.mockClear();
  await expect.poll(() => finish.mock.calls.length).toBeGreaterThan(1);
  // The phones come back with the newer revision, so the approved correction is no longer the one
  // to wait for.
  if (access) run.access = { ...access, contentRevision };
  finish.mockRestore();
  await expect.poll(() => run.receipt.load()).toBeNull();
  await run.expectAllToRead("Newer");
});

test("the show begins and goes on while a region doesn't reply", async () => {
  const { station } = run;
  run.loseTargetAt("activate");
  let started: Promise<unknown> | null = null;
  run.onActivation = () => {
    // Begins the show once, in the middle of the activation, even if several regions are asked.
    started ??= station.goLive();
  };
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  await started;
  // The result false doesn't mean the attempt is over here: it goes on in the background until the
  // region replies, and a second `apply` is refused until then.
  expect(run.state()).toMatchObject({ applying: true, canApply: false, error: "unavailable" });
  expect(station.sync.snapshot().contentUpdate).toBeNull();
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  expect(await station.run.act({ type: "next" })).toMatchObject({ ok: true });
  expect(run.updates.busy).toBe(true);

  run.findTarget();
  await expect.poll(() => run.updates.busy, { timeout: 10_000 }).toBe(false);
  await run.expectAllToRead(NEW);
});

test.each([
  {
    name: "after a crash",
    interrupt: async () => {
      run.updates.stop();
      // The new `Run` starts with all regions reachable, so no `findTarget` is needed.
      run = new Run(await run.station.restart());
      run.station.control.cloudLive = false;
      run.updates.start();
      await run.takePhones();
    },
  },
  {
    name: "after the show that began meanwhile",
    interrupt: async () => {
      const { station } = run;
      await station.goLive();
      run.findTarget();
      await expect.poll(() => station.cloud.targets[1]?.[0]?.hasCancelledEdit).toBe(true);
      // During the show the recovered region keeps the old text, although the others are ahead. It
      // catches up only after the show has ended.
      expect(run.phoneTexts).toEqual([NEW, oldText, NEW]);
      await station.run.act({ type: "end_show" });
    },
  },
  {
    name: "even if it has lost the staged script",
    interrupt: async () => {
      // Set before the region is reachable again, so that it can't simply activate what was staged
      // there.
      for (const channel of run.station.cloud.targets[1] ?? []) channel.hasCancelledEdit = true;
      run.findTarget();
    },
  },
])(
  "a region that was down gets the correction that the others already have, $name",
  async ({ interrupt }) => {
    // Lets the regions differ from each other; otherwise there would be no region left behind to
    // bring up to date.
    run.station.earnest.areTargetsIndependent = true;
    run.loseTargetAt("activate");
    expect(await run.updates.apply(jobId, edit.id)).toBe(false);
    await interrupt();
    await expect.poll(() => run.receipt.load(), { timeout: 10_000 }).toBeNull();
    await run.expectAllToRead(NEW);
  },
);

test("another show opens while a region doesn't reply, but not during the correction itself", async () => {
  const { sync, macbeth, run: program } = run.station;
  const isLocked = () => cachedShowLocked(program.show);
  run.loseTargetAt("activate");
  const during: boolean[] = [];
  run.onActivation = () => void during.push(isLocked());
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  // The lock holds while the activation is under way, but is released once `apply` returns, even
  // though the attempt is still busy with the lost region.
  expect(during[0]).toBe(true);
  expect(run.updates.busy).toBe(true);
  expect(isLocked()).toBe(false);
  expect(await sync.download(macbeth.newest.source.jobId)).toMatchObject({ ok: true });
  expect(program.show.activePackage?.showName).toBe("Macbeth");
});

test("when the phones are lost while a region doesn't reply, the password is accepted at once", async () => {
  const { access } = run.station.run;
  run.loseTargetAt("activate");
  // With a minute between checks, the password can't be accepted merely because another check
  // happened to run. Losing the access alone must be enough.
  run.checkDelayMs = 60_000;
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  expect(await access.unlock(PASSWORD)).toMatchObject({ code: "not_ready" });
  run.access = null;
  expect(await access.unlock(PASSWORD)).toMatchObject({ ok: true });
});

test("after a crash, a region that is down doesn't keep the operator from going live", async () => {
  run.receipt.left = 2;
  void run.updates.apply(jobId, edit.id);
  await expect.poll(() => run.receipt.left, { timeout: 10_000 }).toBe(0);
  run.updates.stop();

  run = new Run(await run.station.restart());
  run.station.control.cloudLive = false;
  // Has to be set again, as the new `Run` knows nothing of the old one's settings, and before the
  // start, so that the first cancel request already fails.
  run.loseTargetAt("cancel");
  await run.takePhones();
  run.updates.start();
  await expect.poll(() => run.updates.busy).toBe(true);
  await run.station.goLive();
  expect(run.updates.busy).toBe(true);

  run.findTarget();
  await run.expectAllToRead(oldText);
});

test("after a crash, the correction that is being cancelled isn't offered while a region is down", async () => {
  run.receipt.left = 2;
  void run.updates.apply(jobId, edit.id);
  await expect.poll(() => run.receipt.left, { timeout: 10_000 }).toBe(0);
  run.updates.stop();

  const station = await run.station.restart();
  run = new Run(station);
  station.control.cloudLive = false;
  run.loseTargetAt("cancel");
  run.updates.start();
  // The phones aren't connected yet, so the cancellation is noted but can't be carried out.
  await expect.poll(() => run.receipt.load()).toMatchObject({ cancelRequired: true });
  const { deploymentGeneration } = station.earnest;
  const announced = { jobId, deploymentGeneration, contentRevision: 1, updatedAt: new Date().toISOString() };
  station.phoneScript.announced = announced;
  await station.sync.refresh();
  await station.sync.stageContentUpdate(announced);
  // The staged edit does show up as revision 2 at first, although the announcement says 1. Once
  // the phones are connected and the cancellation fails in one region, it has to disappear again.
  expect(station.sync.snapshot().contentUpdate).toMatchObject({ status: "ready", contentRevision: 2 });
  await run.takePhones();
  await expect.poll(run.state).toMatchObject({ error: "unavailable" });
  expect(station.sync.snapshot().contentUpdate).toBeNull();
});

/** Publishes a correction while one region is down. */
function publishToOthers(): void {
  const { cloud, earnest } = run.station;
  earnest.areTargetsIndependent = true;
  earnest.correct({ cueIndex: 0, texts: { en: "Published while a region was down" } });
  // The region at index 1 is left out and stays on its older revision.
  for (const region of [0, 2]) cloud.targets[region]?.[0]?.goOverTo(earnest.contentRevision);
}

test.each(["an earlier", "a newer"])(
  "a region that lacks %s correction doesn't hold up the end of a failed one",
  async (when) => {
    const { cloud, earnest } = run.station;
    if (when === "an earlier") {
      // Makes room for publishing first; the edit proposed afterwards builds on version 2, and the
      // test waits until the updates have seen exactly that one.
      earnest.withdrawEdit();
      publishToOthers();
      edit = earnest.propose({ cueIndex: 1, texts: { en: NEW } });
      await expect
        .poll(run.state)
        .toMatchObject({ pending: { id: edit.id, expectedVersion: 2 }, canApply: true });
    }
    // The delay leaves 300 ms between staging and the failed download, in which the newer script
    // can be published.
    cloud.faults.break("package_download", { status: 404, delayMs: 300, times: 1 });
    const applying = run.updates.apply(jobId, edit.id);
    await expect.poll(() => earnest.edit?.stage).toBe("staged");
    if (when === "a newer") publishToOthers();
    expect(await applying).toBe(false);
    await expect
      .poll(run.state)
      .toMatchObject({ applying: false, error: null, outcome: { status: "retained" } });
  },
);

test("a region that is down doesn't hold up what was published after a failed correction", async () => {
  run.receipt.left = 2;
  void run.updates.apply(jobId, edit.id);
  await expect.poll(() => run.receipt.left, { timeout: 10_000 }).toBe(0);
  run.updates.stop();
  publishToOthers();
  run = new Run(await run.station.restart());
  run.loseTargetAt("cancel");
  run.updates.start();
  await run.takePhones();
  // The lost region is never found again in this test, so the receipt must go because of the newer
  // publication alone.
  await expect.poll(() => run.receipt.load()).toBeNull();
});

test("a region that is down doesn't hold up what was published after a correction that the others have", async () => {
  run.loseTargetAt("activate");
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  publishToOthers();
  await expect.poll(() => run.receipt.load()).toBeNull();
});

test("after a crash, a region that was down also gets the correction that was published since", async () => {
  run.loseTargetAt("activate");
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  publishToOthers();
  run.updates.stop();
  run = new Run(await run.station.restart());
  run.station.control.cloudLive = false;
  run.updates.start();
  await run.takePhones();
  await expect.poll(() => run.receipt.load(), { timeout: 10_000 }).toBeNull();
  // Revision 1 is the original, 2 the correction and 3 what was published since. The region that
  // was down must end at 3 like the others, not at 2.
  expect(run.station.cloud.targets.map(([channel]) => channel?.contentRevision)).toEqual([3, 3, 3]);
});

test("a correction that couldn't be downloaded is over as soon as another computer has completed it", async () => {
  const { cloud, earnest, sync } = run.station;
  cloud.faults.break("package_download", { status: 404, delayMs: 300, times: 1 });
  const applying = run.updates.apply(jobId, edit.id);
  await expect.poll(() => sync.snapshot().contentUpdate).toMatchObject({ status: "downloading" });
  // Broken while the download is still running, so that the attempt can't be settled with the
  // service after the download has failed.
  cloud.faults.break("subtitle_activation", { status: 503 });
  expect(await applying).toBe(false);
  earnest.activateEdit();
  for (const channel of cloud.targets.flat()) {
    // Only channels that show this production move on; others keep their own revision.
    if (channel.show === earnest) channel.goOverTo(earnest.contentRevision);
  }
  cloud.faults.mendAll();
  await expect.poll(run.state).toMatchObject({ applying: false, error: null, canApply: true });
});

// `spoil` is a function because the table is built when the file loads, before `beforeEach` has
// assigned `run`.
test.each<{ name: string; spoil: () => unknown; log: string; change: object }>([
  {
    name: "that no region answers for",
    spoil: () => run.station.cloud.faults.break("subtitle_activation", { json: null, times: 3 }),
    log: "APPLY_PREFLIGHT_INVALID_SCHEMA_response_invalid_type_null",
    change: { checkError: "unavailable", outcome: null },
  },
  {
    name: "that the service can't stage",
    spoil: () => run.station.cloud.faults.break("subtitle_staging", { status: 503, times: 1 }),
    log: "APPLY_RECOVERY_HTTP_503",
    change: { outcome: { status: "retained" } },
  },
  {
    name: "that can't be downloaded",
    spoil: () => run.station.cloud.faults.break("package_download", { status: 404, times: 1 }),
    log: "APPLY_RECOVERY_TRANSPORT_OR_AUTHORITY cause=not_downloaded",
    change: { outcome: { status: "retained" } },
  },
])(
  "a correction $name leaves the old text everywhere, and can be tried again",
  async ({ spoil, log, change }) => {
    spoil();
    expect(await run.updates.apply(jobId, edit.id)).toBe(false);
    expect(console.warn).toHaveBeenCalledWith(`[dodazezev-subtitles] ${log}`);
    expect(run.state()).toMatchObject({ applying: false, pending: { id: edit.id }, ...change });
    await run.expectAllToRead(oldText);
    expect(run.station.sync.snapshot().contentUpdate).toBeNull();
    // A failed attempt must leave neither a receipt nor a staged script that would block the next
    // one. The fault has been used up by now, so the same edit goes through.
    await expect.poll(() => run.updates.apply(jobId, edit.id), { timeout: 10_000 }).toBe(true);
    await run.expectAllToRead(NEW);
  },
);

test("a correction that was interrupted by a lost connection isn't offered as a new version", async () => {
  const { sync } = run.station;
  run.onActivation = () => {
    expect(sync.snapshot().contentUpdate).toMatchObject({ status: "ready" });
    // The connection breaks off while the update is ready on this computer. It must be withdrawn
    // even without access, or it would be offered like a newly published script.
    run.access = null;
  };
  run.loseTargetAt("activate");
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  expect(sync.snapshot().contentUpdate).toBeNull();
});

test("a correction isn't sent to the phones of another operator", async () => {
  run.access = null;
  expect(await run.updates.apply(jobId, edit.id)).toBe(false);
  expect(run.state()).toMatchObject({ enabled: false, canApply: false });
});
