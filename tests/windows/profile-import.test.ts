import { cp, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import deployment from "../../deployment.json";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { writeAppStoreProfile } from "../builders/app-store-edition";
import { filesIn } from "../builders/package-cache";
import { buildMacProgram } from "../desktop/build-mac-program";
import { run } from "./open-shell";
import { eventually, RunningProgram } from "./running-program";

const signingKey = createSigningKey();
const { bundleId, userDataDirectoryName } = deployment.buildProfile;

let home: string;
/** Folder of the App Store edition's profile. */
let source: string;
let macProgram: Awaited<ReturnType<typeof buildMacProgram>>;
let program: RunningProgram | null = null;
beforeAll(async () => {
  home = await mkdtemp(path.join(tmpdir(), "mac-home-"));
  const releaseTrust = { showPackage: signingKey.trustSet };
  macProgram = await buildMacProgram("program-with-import", { releaseTrust });
  const container = path.join(home, "Library/Containers", bundleId, "Data/Library/Application Support");
  source = path.join(container, userDataDirectoryName);
  await writeAppStoreProfile(source, signingKey);
  await storeInPages(source, "shortcuts", "theirs");
});
afterAll(() => rm(home, { recursive: true }));
afterEach(() => program?.remove());

/** Starts a program and saves an item in the local storage of its pages. */
async function storeInPages(folder: string, key: string, value: string): Promise<void> {
  const other = await RunningProgram.start(macProgram);
  const page = await other.page("controller");
  await page.evaluate((item) => localStorage.setItem(...item), [key, value] as const);
  await other.kill("SIGTERM");
  await cp(path.join(other.userDataFolder, "Local Storage"), path.join(folder, "Local Storage"), {
    recursive: true,
  });
  await other.remove();
}

test("a new program imports the App Store edition's profile and uses it", async () => {
  const before = await filesIn(source);

  // Replaces the dialog program. It accepts the question by returning the last button.
  const dialog = `#!/bin/sh\nfor button; do :; done\necho "\${button#*=}"\n`;
  await writeFile(`${home}/zenity`, dialog, { mode: 0o755 });

  program = await RunningProgram.start({
    ...macProgram,
    environment: { HOME: home, TMPDIR: home, PATH: `${home}:${process.env.PATH}` },
  });
  expect(await program.ended()).toBe(0);

  // The program has restarted itself. The new process isn't a child of this one, so it is asked to quit.
  const page = await program.page("controller");
  await page.getByText("hamlet").first().waitFor();
  expect(await page.locator("#locale-select").inputValue()).toBe("de");
  expect(await page.evaluate(() => localStorage.getItem("shortcuts"))).toBe("theirs");
  expect(await filesIn(source)).toEqual(before);
  // The program may have quit before the key is released.
  await page.keyboard.press("Control+q").catch(() => undefined);
  const lock = path.join(program.userDataFolder, "instance.lock");
  await eventually("its end", () => run("flock", ["--nonblock", lock, "true"]));
});
