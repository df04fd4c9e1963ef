import { randomBytes } from "node:crypto";
import { readFile } from "node:fs/promises";
import path from "node:path";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { ReleaseServer } from "../builders/release-server";
import { buildMacProgram } from "../desktop/build-mac-program";
import { RunningProgram } from "./running-program";

const archive = randomBytes(5 * 1024 * 1024);

let server: ReleaseServer;
let macProgram: Awaited<ReturnType<typeof buildMacProgram>>;
let program: RunningProgram | null = null;
beforeAll(async () => {
  server = await ReleaseServer.open();
  macProgram = await buildMacProgram("program-with-updates", {
    updateOrigin: new URL(server.target.feedUrl).origin,
    releaseTrust: { updateFeed: server.trustSet },
  });
});
afterAll(() => server.close());
afterEach(() => program?.remove());

test("an update is offered, put off, tried, tried again, and installed", async () => {
  const release = server.release("99.1.0", archive);
  server.publish(release);
  const { pathname } = new URL(release.archive.url);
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

  // The archive never comes, until the network gives up.
  let breakOff = () => {};
  server.answers.set(pathname, (_, response) => {
    response.writeHead(200, { "Content-Type": "application/zip", "Content-Length": archive.length });
    response.write(archive.subarray(0, 1000));
    breakOff = () => response.destroy();
  });
  await button("Update and restart").click();
  await dialog.getByRole("progressbar").waitFor();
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
