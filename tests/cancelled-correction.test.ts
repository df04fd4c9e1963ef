/*
 * Checks what becomes of an operator's approval of a correction when its download is interrupted,
 * while another correction has been published. Each test opens a show with both corrections, then
 * lets the approval fail or continues from a copy of the disk as after a crash. The check for
 * interrupted approvals stays stopped after a crash until a test starts it, which lets the test
 * choose what happens before it. The variables below always refer to the current station, which
 * `crash` replaces.
 */
import { cpSync } from "node:fs";
import path from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { ReceiptFile } from "../src/main/control/subtitle-updates/receipt-file";
import { SUBTITLE_RECEIPT_FILE } from "../src/main/control/subtitle-updates/subtitle-receipt";
import type { Fault } from "../tools/practice-cloud/faults";
import type { Phone } from "../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { KeyringDouble } from "./builders/keyring-double";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "./builders/theatre-computer";

/**
 * Shared by the cloud and every computer, so that the computer started after a crash still accepts
 * the packages on the copied disk.
 */
const signingKey = createSigningKey();
const CUE = 4;
const PUBLISHED = "Corrected";
const NEWER = "Corrected again";

let cloud: PracticeCloud;
let channel: ShowChannel;
let phone: Phone;
let folder: string;
let keyring: KeyringDouble;
let station: CloudStation;

/**
 * A function, because polling needs a new snapshot each time, and `station` changes after a crash.
 */
const correction = () => station.packages.snapshot().contentUpdate;

/** A published correction waits for the operator, who could also approve another one. */
async function openCorrectedShow({ isOtherOlder }: { readonly isOtherOlder: boolean }): Promise<void> {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 1 });
  [channel] = cloud.targets[0] as unknown as [ShowChannel];
  phone = channel.openPhone("en");
  folder = temporaryFolder();
  keyring = new KeyringDouble();
  station = await CloudStation.start(cloud, new TheatreComputer(folder, signingKey, keyring));
  const { show } = channel;
  const { jobId } = show.newest.source;
  await station.openShow(jobId);
  await station.unlock();
  const propose = () => show.propose({ cueIndex: CUE, texts: { en: NEWER } });
  // The order of `propose` and `publish` is what distinguishes the two cases. The second `propose`
  // waits until the published correction is ready, so it surely comes later.
  if (isOtherOlder) propose();
  cloud.publish(show, { cueIndex: CUE, texts: { en: PUBLISHED } });
  await expect.poll(correction).toMatchObject({ status: "ready" });
  if (!isOtherOlder) propose();
  // Asks for a check on every attempt instead of waiting for the station's next one. Comparing the
  // ids ensures that the offered correction is the proposed one.
  const isOffered = () => {
    station.corrections.checkNow();
    return station.corrections.snapshot().pending?.id === show.edit?.id;
  };
  await expect.poll(isOffered).toBe(true);
}
// The station stops before the cloud closes, so that it doesn't send requests to a service that
// has gone.
afterEach(async () => {
  await station.stop();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  await cloud.close();
});

/** Approves the newer correction, whose download fails. */
function approve(fault: Fault): Promise<boolean> {
  // Must be set before the approval starts its download. It affects one download only, so later
  // ones succeed.
  cloud.faults.break("package_download", { ...fault, times: 1 });
  return station.corrections.apply(channel.show.newest.source.jobId, channel.show.edit?.id ?? "");
}

/**
 * Starts the program with the data that were on the disk during the download. The interrupted approval isn't cancelled
 * yet.
 */
async function crash(): Promise<void> {
  // Not awaited, because the download gets no reply. Waiting for the "downloading" status ensures
  // that the copy is made in the middle of the approval.
  void approve({ neverReplies: true });
  await expect.poll(correction).toMatchObject({ status: "downloading" });
  const copy = temporaryFolder();
  // Repeated, because copying fails if a temporary file disappears meanwhile.
  await vi.waitFor(() => cpSync(folder, copy, { recursive: true }));
  // Stops the old program only after copying, so that nothing it saves while closing reaches the
  // copy. That would make this an orderly exit instead of a crash.
  await station.stop();
  station = await CloudStation.start(cloud, new TheatreComputer(copy, signingKey, keyring));
  station.corrections.stop();
  // On a slow computer, the first check would last until the phones are connected, and cancel the approval.
  const receipt = new ReceiptFile(path.join(copy, SUBTITLE_RECEIPT_FILE));
  // Reads the file directly, which shows that the new program has recognized the interrupted
  // approval and recorded that it must be cancelled.
  await expect.poll(() => receipt.load()).toMatchObject({ cancelRequired: true });
  await station.packages.refresh();
}

const apply = () => station.packages.activatePending(channel.show.newest.source.jobId);

/** Goes live, and expects the text on the stage and on the phones. */
async function expectAllToRead(text: string): Promise<void> {
  expect(station.textAt(CUE)).toBe(text);
  await station.run.act({ type: "go_live", sequence: CUE });
  // Polls, because the phone receives the text some time after the action is answered. Only the
  // last text counts, not earlier ones.
  await expect.poll(() => phone.shown.at(-1)).toContain(text);
}

describe.each([
  { order: "after", isOtherOlder: false },
  { order: "before", isOtherOlder: true },
])("an approval that was requested $order a correction was published:", (given) => {
  beforeEach(() => openCorrectedShow(given));

  test.each(["ready", "downloading"])(
    "after a crash, a correction whose approval is cancelled is no longer offered, even if it is %s",
    async (status) => {
      await crash();
      // Keeps the download after the restart unfinished, so that the cancellation meets a
      // correction that is still downloading.
      if (status === "downloading") cloud.faults.break("package_download", { neverReplies: true, times: 1 });
      await station.unlock();
      await expect.poll(correction).toMatchObject({ status });
      station.corrections.start();
      // The published correction is revision 2 and the approval made revision 3, so a return to 2
      // shows that the approval was withdrawn.
      await expect.poll(correction).toMatchObject({ status: "ready", contentRevision: 2, canApply: true });
      expect(await apply()).toMatchObject({ ok: true });
      await expectAllToRead(PUBLISHED);
    },
  );

  test("after a crash, a correction that was published since is still offered", async () => {
    await crash();
    const newest = "Published since";
    cloud.publish(channel.show, { cueIndex: CUE, texts: { en: newest } });
    await station.unlock();
    await expect.poll(correction).toMatchObject({ status: "ready" });
    station.corrections.start();
    // Waits for the outcome first. The correction was "ready" before the check began, so the next
    // poll alone could pass without the check having decided anything.
    await expect.poll(() => station.corrections.snapshot().outcome).toMatchObject({ status: "retained" });
    await expect.poll(correction).toMatchObject({ status: "ready", canApply: true });
    expect(await apply()).toMatchObject({ ok: true });
    await expectAllToRead(newest);
  });

  test("when a newer correction can't be downloaded, the published one is offered again", async () => {
    // The fault is used up by this approval, so the download of revision 2 can succeed afterwards.
    expect(await approve({ status: 503 })).toBe(false);
    await expect.poll(correction).toMatchObject({ status: "ready", contentRevision: 2, canApply: true });
    expect(await apply()).toMatchObject({ ok: true });
    await expectAllToRead(PUBLISHED);
  });

  test("a correction isn't cancelled while the operator applies it after a crash", async () => {
    await crash();
    await station.unlock();
    await expect.poll(correction).toMatchObject({ status: "ready", contentRevision: 3, canApply: true });
    // Not awaited until the check has started, so that the check finds the operator's request
    // already under way.
    const applying = apply();
    station.corrections.start();
    expect(await applying).toMatchObject({ ok: true });
    await expectAllToRead(NEWER);
  });
});

test("a correction isn't cancelled if the operator applies it while a region takes a moment to answer", async () => {
  await openCorrectedShow({ isOtherOlder: true });
  // Applies the first correction, so that the one published next is the only other one waiting
  // when the program crashes.
  await apply();
  cloud.publish(channel.show, { cueIndex: 0, texts: { en: "Published since" } });
  await expect.poll(correction).toMatchObject({ status: "ready" });
  await crash();
  await station.unlock();
  await expect.poll(correction).toMatchObject({ status: "ready", canApply: true });
  cloud.faults.break("subtitle_activation", { delayMs: 1000, times: 1 });
  // The activation is answered after about 1000 ms, but a command sent after the pause of 100 ms
  // only after about 2100 ms. The check thus gets its answer while such a command is still
  // pending.
  cloud.faults.break("command", { delayMs: 2000, times: 1 });
  station.corrections.start();
  // The region has been asked by then.
  await pause(100);
  expect(await apply()).toMatchObject({ ok: true });
  // Looks up the revision that the channel is on, because this test doesn't go live and so can't
  // go by what the phone shows.
  const onPhones = () => channel.show.contentOf(channel.contentRevision).lines[CUE]?.texts.en;
  await expect.poll(onPhones).toBe(NEWER);
});
