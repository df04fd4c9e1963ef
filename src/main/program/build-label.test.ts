/*
 * Tests the label both from an identity object and from an identity file in a temporary resources
 * folder. The cases start from one valid identity for the build profile under test and change a
 * single property, the file's size or whether the program is packaged.
 */
import { writeFileSync } from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import { BUILD_IDENTITY_FILE, dodazezevBuildLabel, readDodazezevBuildLabel } from "./build-label";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "./build-profile";

const { channel, bundleId } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
/**
 * The schema drops the unknown property builtBy instead of refusing the identity.
 */
const identity = {
  schemaVersion: 1,
  channel,
  bundleId,
  appVersion: "1.2.3",
  internalBuild: 42,
  sourceCommit: "0123456789abcdef0123456789abcdef01234567",
  builtBy: "a key of no interest",
};

test("contains channel, build and commit", () => {
  // The channel changes in the identity and in the expected build alike, because the two must
  // match.
  const production = { channel: "production", bundleId } as const;
  const label = dodazezevBuildLabel({ ...identity, ...production }, production, "1.2.3");
  expect(label).toBe("production · 42 · 0123456789ab");
});

// The first three are well-formed but belong to another build. The others break the schema: 0 is
// below 1, 2 ** 53 isn't a safe integer, and the commit has 39 digits instead of 40.
test.each([
  { name: "another version", change: { appVersion: "1.2.4" } },
  { name: "another channel", change: { channel: "staging" } },
  { name: "another application", change: { bundleId: "com.lanternquill.other" } },
  { name: "build 0", change: { internalBuild: 0 } },
  { name: "a build number that is not exact", change: { internalBuild: 2 ** 53 } },
  { name: "a shortened commit", change: { sourceCommit: identity.sourceCommit.slice(1) } },
])("contains only the channel for the identity of $name", ({ change }) => {
  expect(dodazezevBuildLabel({ ...identity, ...change }, { channel, bundleId }, "1.2.3")).toBe(
    "development · —",
  );
});

test.each([
  { name: "reads the identity beside a packaged program", paddedTo: 8192, label: "42 · 0123456789ab" },
  { name: "ignores one that is too large", paddedTo: 8193, label: "—" },
  { name: "reads none in a developer's run", isPackaged: false, paddedTo: 500, label: "—" },
])("$name", ({ paddedTo, label, isPackaged = true }) => {
  const resources = temporaryFolder();
  // JSON.parse ignores the added spaces, so only the size differs: 8192 bytes are accepted, 8193
  // are not.
  writeFileSync(path.join(resources, BUILD_IDENTITY_FILE), JSON.stringify(identity).padEnd(paddedTo));
  const { facts } = new ShellDouble({ isPackaged });
  const folders = { ...facts.folders, resources };
  expect(readDodazezevBuildLabel({ ...facts, folders })).toBe(`development · ${label}`);
});
