/*
 * Drives the built program through software updates offered by a release server. The server and
 * the build are made once and shared, while each test publishes version 99.1.0, starts its own
 * copy of the program and leaves its removal to the hook. The first test goes from the offer to
 * the installed file, with a broken download on the way. The second starts a download during a
 * show and expects it to be stopped once outputs open. Both replace the server's answer for the
 * archive, which keeps a download unfinished as long as they need.
 */
import { randomBytes } from "node:crypto";
import { mkdtemp, readdir, readFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import deployment from "../../deployment.json";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { offlineVerifierOf, SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { StationWithCache } from "../builders/package-cache";
import { ReleaseServer } from "../builders/release-server";
import { buildMacProgram } from "../desktop/build-mac-program";
import { eventually, RunningProgram } from "./running-program";
import { openConsole, openOutputs } from "./running-sample-show";

/**
 * Random content, so that the installed file can't match it by chance.
 */
const archive = randomBytes(5 * 1024 * 1024);

/**
 * The program is built to trust this key for shows, and the second test signs its cached show with
 * it.
 */
const signingKey = createSigningKey();

let server: ReleaseServer;
let macProgram: Awaited<ReturnType<typeof buildMacProgram>>;
let program: RunningProgram | null = null;
beforeAll(async () => {
  server = await ReleaseServer.open();
  // The server must be open by now, because its origin and its trust set are built into the
  // program.
  macProgram = await buildMacProgram("program-with-updates", {
    updateOrigin: new URL(server.target.feedUrl).origin,
    releaseTrust: { updateFeed: server.trustSet, showPackage: signingKey.trustSet },
  });
});
afterAll(() => server.close());
afterEach(() => program?.remove());

/** Sends only part of the archive, as on a bad network. Returns a function that closes the connection. */
function sendOnlyTheBeginning(pathname: string): () => void {
  // Stays empty until a request arrives. The caller therefore gets a wrapper that reads the
  // variable when called; returning the variable itself would hand out this empty function.
  let breakOff = () => {};
  server.answers.set(pathname, (_, response) => {
    // Announces 5,242,880 bytes although 1,000 follow, so the client keeps waiting for the rest.
    response.writeHead(200, { "Content-Type": "application/zip", "Content-Length": archive.length });
    response.write(archive.subarray(0, 1000));
    breakOff = () => response.destroy();
  });
  return () => breakOff();
}

test("an update is offered, postponed, tried, tried again, and installed", async () => {
  const release = server.release("99.1.0", archive);
  server.publish(release);
  const { pathname } = new URL(release.archive.url);
  // Kept before it is replaced below, so that the second attempt can receive the whole archive.
  const sendArchive = server.answers.get(pathname);
  program = await RunningProgram.start(macProgram);
  const page = await program.page("controller");
  const dialog = page.locator("#app-update-dialog");
  const button = (name: string) => dialog.getByRole("button", { name });

  await dialog.getByText("Version 99.1.0 is ready.").waitFor();
  await button("Later").click();
  await dialog.waitFor({ state: "hidden" });
  await page.getByRole("button", { name: "Check for updates" }).click();
  await dialog.waitFor();

  const breakOff = sendOnlyTheBeginning(pathname);
  await button("Update and restart").click();
  await dialog.getByRole("progressbar").waitFor();
  // Twice, because a dialog that withstands one Escape may still close at the next.
  await page.keyboard.press("Escape");
  await page.keyboard.press("Escape");
  expect(await dialog.isVisible()).toBe(true);
  breakOff();
  await dialog.getByText("The app update could not be completed.").waitFor();

  if (sendArchive) server.answers.set(pathname, sendArchive);
  await button("Update and restart").click();
  expect(await program.ended()).toBe(0);
  const installed = await readFile(path.join(program.userDataFolder, "installed-update.zip"));
  expect(installed.equals(archive)).toBe(true);
});

test("opening an output stops a download, and the console doesn't mention updates", async () => {
  const release = server.release("99.1.0", archive);
  server.publish(release);
  sendOnlyTheBeginning(new URL(release.archive.url).pathname);
  const userDataFolder = await mkdtemp(path.join(tmpdir(), "updates-in-a-show-"));
  const { productName } = deployment.buildProfile;
  // Fills the cache before the program starts, inside the folder that the program then gets as its
  // user data.
  const station = new StationWithCache({
    rootDir: path.join(userDataFolder, "show-package-cache-v1"),
    keyring: new KeyringStorage(() => productName),
    signingKey,
  });
  const { archive: show, verified } = station.publish("hamlet");
  await station.openStore().persist(show, verified, "Hamlet", offlineVerifierOf(SAMPLE_SHOW_PASSWORD));

  program = await RunningProgram.start({ ...macProgram, userDataFolder });
  const page = await program.page("controller");
  const dialog = page.locator("#app-update-dialog");
  await dialog.getByRole("button", { name: "Later" }).click();
  await openConsole(page);
  // Not awaited, because the download must still be running when the outputs open.
  const download = page.evaluate(() => globalThis.lanternquillDodazezev?.downloadUpdate("current"));
  const staging = path.join(userDataFolder, "app-updates-v1");
  // Without this wait, the outputs could open before the download has begun.
  await eventually("the download", async () => ((await readdir(staging)).length > 0 ? true : null));
  await openOutputs(page);
  // The server neither finishes nor closes the connection here, so the answer has to come from the
  // program itself.
  expect(await download).toEqual({ ok: false, code: "update_blocked_live" });
  expect(await readdir(staging)).toEqual([]);
  await page.locator("#nav-shows").click();
  await page.locator("#package-state").waitFor();
  // This check doesn't wait, so the page must have appeared first, or a missing section would
  // prove nothing.
  expect(await page.locator("#software-updates").isVisible()).toBe(false);
});
