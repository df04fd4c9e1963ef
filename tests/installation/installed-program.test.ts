/*
 * Builds the program once, packs it as an older and a newer Debian package, and tries them on a
 * fresh computer for each Debian release. The older package is installed first, and a helper fills
 * the user's profile with a show and an account. The tests of a release share that computer and
 * depend on their order: the update replaces the older package, and the removal comes last. Files
 * and processes can be inspected from here, because the computer is a folder with its own mounts
 * but the same process ids.
 */
import { execFileSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import { cp, mkdir, readdir, symlink, writeFile } from "node:fs/promises";
import path from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import deployment from "../../deployment.json";
import { name } from "../../package.json";
import { BUILD_IDENTITY_FILE } from "../../src/main/program/build-label";
import { processTree } from "../../tools/bench/resident-memory";
import { buildMainScript, buildProgram } from "../../tools/build-program";
import { buildDebianPackage } from "../../tools/release/debian-package";
import { readReleaseRecords } from "../../tools/release/release-records";
import { makeShowPackage } from "../../tools/sample-show/make-show-package";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { eventually, RunningProgram } from "../windows/running-program";
import { openConsole } from "../windows/running-sample-show";
import { DEBIAN_RELEASES, FreshDebian, USER } from "./fresh-debian";

const BUILD_FOLDER = "build/installation";
const PROGRAM_FOLDER = `/usr/lib/${name}`;
const PROFILE = `home/${USER}/.config/${deployment.buildProfile.userDataDirectoryName}`;

let debian: FreshDebian;
let folder: string;
let deploymentFile: string;
let older: string;
let newer: string;
const signingKey = createSigningKey();

beforeAll(async () => {
  await mkdir(BUILD_FOLDER, { recursive: true });
  deploymentFile = `${BUILD_FOLDER}/deployment.json`;
  // Replaces only the trust for show packages, so that the program accepts the show signed with
  // this test's key.
  const releaseTrust = { ...deployment.releaseTrust, showPackage: signingKey.trustSet };
  await writeFile(deploymentFile, JSON.stringify({ ...deployment, releaseTrust }));
  folder = await buildProgram({ isPackaged: true, folder: `${BUILD_FOLDER}/program`, deploymentFile });
  older = buildDebianPackage(folder);
  // Packs the same folder again with the build number raised by one. The older package must be
  // finished before this file changes.
  const identity = JSON.parse(readFileSync(`${folder}/${BUILD_IDENTITY_FILE}`, "utf8"));
  identity.internalBuild += 1;
  writeFileSync(`${folder}/${BUILD_IDENTITY_FILE}`, JSON.stringify(identity));
  newer = buildDebianPackage(folder);
}, 120_000);

async function installOn(release: (typeof DEBIAN_RELEASES)[number]): Promise<void> {
  // Assigned before the remaining steps, so that `afterAll` can close the computer if one of them
  // fails.
  debian = await FreshDebian.create(`${BUILD_FOLDER}/debian`, release);
  await debian.install(older);
  // Contains `gtk-launch`, which starts a program by its desktop entry.
  await debian.run(["apt-get", "install", "--yes", "--no-install-recommends", "libgtk-3-bin"]);

  const helper = path.join(debian.folder, "opt/fill-profile");
  await buildMainScript("tests/installation/fill-profile.ts", helper, {
    releaseRecords: readReleaseRecords(deploymentFile),
    deploymentFile,
  });
  await cp(`${folder}/package.json`, `${helper}/package.json`);
  // The link is resolved inside the computer, where its absolute target is the folder of the
  // installed package.
  await symlink(`${PROGRAM_FOLDER}/node_modules`, `${helper}/node_modules`);
  await writeFile(`${helper}/show.zip`, makeShowPackage(sampleShow(), signingKey));
  // Runs with the package's own Node.js, as the computer has no other, and in a session, because
  // the helper needs the unlocked keyring.
  const fill = [`${PROGRAM_FOLDER}/node`, "/opt/fill-profile/fill-profile.mjs", PROGRAM_FOLDER];
  await debian.runInSession([...fill, "/opt/fill-profile/show.zip"]);
}

/**
 * Matches processes by their executable, not by their command line. `grep` fails when there is
 * none, which ends or continues the loops below.
 */
const findProcess = `ls -l /proc/[0-9]*/exe 2> /dev/null | grep -- '-> ${PROGRAM_FOLDER}/node$'`;

/**
 * The id is also valid outside the computer, for signals and for `/proc`. Rejects if the program
 * isn't running, because the search then fails.
 */
async function processId(): Promise<number> {
  const [, id] = /\/proc\/(\d+)/.exec(await debian.run(["sh", "-c", findProcess])) ?? [];
  return Number(id);
}

/** Starts the program like a click on its icon. The session lasts as long as the program. */
function startFromDesktopEntry(): Promise<RunningProgram> {
  // `gtk-launch` doesn't wait for the program. The first loop waits until the process exists, the
  // second until it is gone. Without the second, the session would end and take its bus away from
  // the running program.
  const script = `
    gtk-launch ${name}
    until ${findProcess}; do sleep 0.1; done
    while ${findProcess}; do sleep 0.1; done
  `;
  return RunningProgram.start({
    userDataFolder: path.join(debian.folder, PROFILE),
    command: debian.inSession(["sh", "-c", script], { LANTERNQUILL_DEBUGGING_PORT: "0" }),
  });
}

async function quit(program: RunningProgram): Promise<void> {
  // The signal goes to the program itself. The script in the session notices that the process is
  // gone and ends too.
  process.kill(await processId(), "SIGTERM");
  await program.ended();
}

const snapshotOf = (controller: Page) =>
  controller.evaluate(() => globalThis.lanternquillDodazezev?.getSnapshot());

const textSize = (snapshot: Awaited<ReturnType<typeof snapshotOf>>) =>
  snapshot?.projection.outputs[0]?.settings.preset.fontSizePx;

const installedVersion = () => debian.run(["dpkg-query", "--show", name]);

test("Debian's package checker finds no errors", () => {
  execFileSync("lintian", ["--allow-root", "--fail-on", "error", newer], { stdio: "inherit" });
});

describe.each(DEBIAN_RELEASES)("on a fresh Debian %s", (release) => {
  beforeAll(() => installOn(release), 1_200_000);
  afterAll(() => debian?.close(), 60_000);

  test("the files belong to root, and only one Node.js is installed", async () => {
    // The first entry is the root directory, which isn't the package's own.
    const listed = (await debian.run(["dpkg", "--listfiles", name])).trim().split("\n").slice(1);
    const owners = await debian.run(["stat", "--format=%U", ...listed]);
    expect(new Set(owners.trim().split("\n"))).toEqual(new Set(["root"]));
    // `which` fails if it finds nothing, so a rejection means that no `node` is on the search
    // path.
    await expect(debian.run(["which", "node"])).rejects.toThrow();
  });

  test("the package contains the Node.js version that the tests use", async () => {
    expect((await debian.run([`${PROGRAM_FOLDER}/node`, "--version"])).trim()).toBe(process.version);
  });

  test("the self-check succeeds for an ordinary user", async () => {
    const output = await debian.runInSession([name], { LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE: "1" });
    expect(output).toContain("LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE_OK:production\n");
  });

  test("an update waits until the program has ended, and keeps shows, settings and sign-in", async () => {
    const program = await startFromDesktopEntry();
    const controller = await program.page("controller");
    await openConsole(controller);
    await controller.locator("#nav-setup").click();
    await controller.getByLabel("Text size px").fill("62");
    // Waits until the program has taken over the typed size, which has to survive the update.
    await expect.poll(async () => textSize(await snapshotOf(controller))).toBe(62);
    expect(await pagesOutsideSandbox()).toEqual([]);

    const version = await installedVersion();
    // The refusal alone isn't enough: the unchanged version shows that the old package is still
    // installed.
    await expect(debian.install(newer)).rejects.toThrow("Orrivane Cue Vezevod is running.");
    expect(await installedVersion()).toBe(version);
    await quit(program);
    await debian.install(newer);
    expect(await installedVersion()).not.toBe(version);

    const updated = await startFromDesktopEntry();
    const page = await updated.page("controller");
    const snapshot = await eventually("the show", async () => {
      const found = await snapshotOf(page);
      // Null makes it try again, so the sign-in has come to a result before its status is checked.
      return found?.phase === "package_ready" && found.cloudStatus !== "signing_in" ? found : null;
    });
    expect(textSize(snapshot)).toBe(62);
    expect(snapshot.cloudStatus).toBe("offline");
    await quit(updated);
  });

  test("removing the package keeps the user's shows", async () => {
    await debian.run(["apt-get", "purge", "--yes", name]);
    await expect(readdir(path.join(debian.folder, PROGRAM_FOLDER))).rejects.toThrow("ENOENT");
    // The show is in the user's home folder, which even a purge must leave alone.
    expect(await readdir(path.join(debian.folder, PROFILE, "show-package-cache-v1"))).toContain(
      "active.meta",
    );
  });
});

/** Returns the page processes whose system calls are not filtered. */
async function pagesOutsideSandbox(): Promise<readonly number[]> {
  const read = (id: number, file: string) => readFileSync(`/proc/${id}/${file}`, "utf8");
  const pages = processTree(await processId()).filter((id) =>
    read(id, "cmdline").includes("--type=renderer"),
  );
  // With no page process found, the list below would be empty and the check would pass without
  // having tested anything.
  expect(pages.length).toBeGreaterThan(0);
  // Linux reports 2 for a process with a system call filter, and 0 for one without seccomp.
  return pages.filter((id) => !/^Seccomp:\t2$/m.test(read(id, "status")));
}
