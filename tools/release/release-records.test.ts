/*
 * Checks that the release records and the written resource files fit together. Records from the
 * deployment file are set as globals, the temporary folder stands in for the packaged resources,
 * and the label must combine the production channel, a positive build number and twelve
 * hexadecimal digits.
 */
import { expect, test, vi } from "vitest";
import { temporaryFolder } from "../../tests/builders/temporary-folder";
import { ShellDouble } from "../../tests/shell-double/shell-double";
import { readReleaseRecords, writeResources } from "./release-records";

test("a program built for the deployment knows its own build", async () => {
  const resources = temporaryFolder();
  const { buildProfile, releaseTrust } = readReleaseRecords("deployment.json");
  writeResources(resources, buildProfile);

  vi.stubGlobal("__LNQ_DODAZEZEV_BUILD_PROFILE__", buildProfile);
  vi.stubGlobal("__LNQ_DODAZEZEV_RELEASE_TRUST__", releaseTrust);
  // Empties the module cache, so that the import below evaluates its modules with the globals
  // already set.
  vi.resetModules();
  const { readDodazezevBuildLabel } = await import("../../src/main/program/build-label");
  const { version } = await import(`${resources}/package.json`);
  const { facts } = new ShellDouble({ isPackaged: true, applicationVersion: version });
  const label = readDodazezevBuildLabel({ ...facts, folders: { ...facts.folders, resources } });
  expect(label).toMatch(/^production · [1-9][0-9]* · [0-9a-f]{12}$/);
});
