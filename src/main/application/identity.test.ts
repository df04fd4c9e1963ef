/*
 * Checks the name and the data folder that the application gets before its shell is ready, and the
 * life of a self-check's folder. `configure` describes a packaged application with the production
 * profile, and a test overrides facts, parts of the profile or command-line switches. An
 * environment variable turns a run into a self-check and is reset after each test. Self-check
 * folders are really created on the disk, inside a temporary folder.
 */
import { existsSync } from "node:fs";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import deployment from "../../../deployment.json";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import type { ProcessFacts } from "../../shell/contract";
import { type BuildProfile, BuildProfileSchema } from "../program/build-profile";
import { PACKAGED_SMOKE_ENV } from "../program/self-check-run";
import {
  adoptProductName,
  cleanupPackagedSmokeProfile,
  configureDodazezevApplicationIdentity,
} from "./identity";

/**
 * Parsing throws if the deployment file doesn't fit the schema, so the tests can't run with an
 * invalid profile.
 */
const production = BuildProfileSchema.parse(deployment.buildProfile);
let applicationData = "";

beforeEach(() => {
  // This folder doesn't exist, so a self-check has to create it before its own folder.
  applicationData = path.join(temporaryFolder(), "not-there-yet");
});

afterEach(() => void vi.unstubAllEnvs());

/** Configures an application whose shell isn't ready yet. */
function configure(
  facts: Partial<ProcessFacts>,
  profile: Partial<BuildProfile> = {},
  switches: readonly string[] = [],
) {
  const { folders } = new ShellDouble().facts;
  const shell = new ShellDouble({
    isPackaged: true,
    folders: { ...folders, applicationData },
    // Null means that a switch is absent. The code compares with null only, so a switch without a
    // value counts as given.
    commandLineSwitch: (name) => (switches.includes(name) ? "" : null),
    ...facts,
  });
  shell.application.isReady = false;
  // If a test still finds this value, no folder was set.
  shell.application.userDataFolder = "the shell's choice";
  configureDodazezevApplicationIdentity(shell, { ...production, ...profile });
  return shell.application;
}

// Only macOS needs another name until the shell is ready. On Linux, the product name applies from
// the beginning.
test.each([
  { platform: "darwin", channel: "production", before: "Orrivane Cue for Mac" },
  { platform: "darwin", channel: "staging", before: "Orrivane Cue for Mac Staging" },
  { platform: "linux", channel: "production", before: "Orrivane Cue Vezevod" },
] as const)("a $channel build on $platform is called $before until it is ready", (build) => {
  const application = configure({ platform: build.platform }, { channel: build.channel });
  expect(application.name).toBe(build.before);
  adoptProductName(application, production);
  expect(application.name).toBe("Orrivane Cue Vezevod");
});

test("the self-check reads the earlier edition's secrets under that edition's name", () => {
  const name = (facts: Partial<ProcessFacts> = {}) =>
    configure({ platform: "darwin", ...facts }, {}, ["legacy-storage-probe"]).name;
  // The switch alone isn't enough. The run must also be a self-check, and the build must not be
  // one for the App Store.
  expect(name()).toBe("Orrivane Cue for Mac");
  vi.stubEnv(PACKAGED_SMOKE_ENV, "1");
  expect(name()).toBe("Lanternquill Projector Dodazezev");
  expect(name({ isAppStoreBuild: true })).toBe("Orrivane Cue for Mac");
});

test("stores its data in the profile's folder, unless a developer or the command line chooses another", () => {
  const ownFolder = path.join(applicationData, "Lanternquill Projector Dodazezev");
  expect(configure({}).userDataFolder).toBe(ownFolder);
  expect(configure({}, {}, ["user-data-dir"]).userDataFolder).toBe("the shell's choice");
  expect(configure({ isPackaged: false }).userDataFolder).toBe("the shell's choice");
});

test("a self-check uses a new folder and deletes it afterwards", async () => {
  // The module remembers the folder, so an earlier test may have left one. This call deletes it,
  // or does nothing if there is none.
  await cleanupPackagedSmokeProfile();
  vi.stubEnv(PACKAGED_SMOKE_ENV, "1");
  // The switch is given here too, but a self-check takes precedence over it.
  const { userDataFolder } = configure({}, {}, ["user-data-dir"]);
  expect(path.relative(applicationData, userDataFolder)).toMatch(/^lnq-riduvedir-edovariru-smoke-.+/);
  expect(existsSync(userDataFolder)).toBe(true);
  await cleanupPackagedSmokeProfile();
  expect(existsSync(userDataFolder)).toBe(false);
});
