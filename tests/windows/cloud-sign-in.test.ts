import { mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest";
import { type PracticeCloud, startPracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import { developerSigningKey } from "../../tools/sample-show/signing-key";
import { eventually, RunningProgram } from "./running-program";

const patience = { timeout: 15_000 };
const signingKey = developerSigningKey();

let cloud: PracticeCloud;
let program: RunningProgram;
let controller: Page;
/** Stands before the desktop's own way to open an address, and notes it. */
let folder: string;
let userDataFolder: string;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "browser-"));
  await writeFile(`${folder}/xdg-open`, `#!/bin/sh\necho "$1" >> "${folder}/opened"\n`, { mode: 0o755 });
});
afterAll(() => rm(folder, { recursive: true }));

beforeEach(async () => {
  cloud = await startPracticeCloud({ signingKey });
  userDataFolder = await mkdtemp(path.join(tmpdir(), "cloud-sign-in-"));
  await writeFile(`${folder}/opened`, "");
  await start();
  await signIn();
  await expectAccount("connected");
});
afterEach(async () => {
  await program.remove();
  await cloud.close();
});

async function start(): Promise<void> {
  program = await RunningProgram.start({
    userDataFolder,
    environment: {
      ...cloud.environment,
      LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST: JSON.stringify(signingKey.trustSet),
      PATH: `${folder}:${process.env.PATH}`,
    },
  });
  controller = await program.page("controller");
}

async function restart(): Promise<void> {
  await program.kill();
  await start();
}

async function openedPages(): Promise<readonly string[]> {
  return (await readFile(`${folder}/opened`, "utf8")).split("\n").filter(Boolean);
}

/** Presses the button and gives the page that was to open in the browser. */
async function askToSignIn(): Promise<string> {
  const { length } = await openedPages();
  await controller.locator("#sign-in").click();
  return eventually("the sign-in page", async () => (await openedPages())[length] ?? null);
}

async function signIn(): Promise<void> {
  const page = await fetch(await askToSignIn());
  expect(await page.text()).toContain("You can close this window");
}

const accountStatus = () =>
  controller.evaluate(async () => (await globalThis.lanternquillDodazezev?.getSnapshot())?.cloudStatus);

async function expectAccount(status: string): Promise<void> {
  await expect.poll(accountStatus, patience).toBe(status);
}

const credentialFiles = () => readdir(path.join(userDataFolder, "cloud-auth-v1"));

test("who has signed in once is signed in after a crash, without a browser", async () => {
  await controller.getByText("operator@example.com").first().waitFor();
  await restart();
  await expectAccount("connected");
  expect(await openedPages()).toHaveLength(1);
});

test("a cancel while the code is redeemed leaves the earlier account", async () => {
  cloud.faults.break("token_refresh", { status: 503 });
  await restart();
  await expectAccount("offline");
  cloud.faults.break("grant_redeem", { delayMs: 2000 });
  const page = await askToSignIn();

  // A second tab with somebody else's question changes nothing.
  const { searchParams } = new URL(page);
  const foreign = `code=${"c".repeat(43)}&state=${"s".repeat(43)}`;
  expect((await fetch(`${searchParams.get("callback_uri")}?${foreign}`)).status).toBe(400);
  await expectAccount("signing_in");

  await fetch(page);
  await controller.locator("#cancel-sign-in").click();
  await expectAccount("offline");
  cloud.faults.mend("token_refresh");
  await restart();
  await expectAccount("connected");
  expect(await openedPages()).toHaveLength(2);
});

test("an account that the service has ended asks for a new sign-in, and its file is gone", async () => {
  cloud.faults.break("token_refresh", { status: 400 });
  await restart();
  await expectAccount("expired");
  await expect.poll(credentialFiles).toEqual([]);
  await signIn();
  await expectAccount("connected");
  await controller.locator("#sign-out").click();
  await expectAccount("signed_out");
  expect(await credentialFiles()).toEqual([]);
});
