/*
 * Checks when a run offers the cloud. It starts from two runs that do, one packaged and one of a
 * developer, and the refused cases change facts of these.
 */
import { expect, test } from "vitest";
import { resolveDodazezevCloudIntegrationMode } from "./cloud-integration-mode";

const SERVICE = "https://api.example.com";
const LOCAL = "http://127.0.0.1:3000";

const PACKAGED = {
  isPackaged: true,
  isIntegrationEnabled: true,
  trustedKeyCount: 1,
  hasDeveloperTrust: false,
  origins: { webBaseUrl: SERVICE, apiBaseUrl: SERVICE },
};
/**
 * The false and the 0 don't hinder this run, because both facts count only in a packaged program.
 */
const DEVELOPER = {
  isPackaged: false,
  isIntegrationEnabled: false,
  trustedKeyCount: 0,
  hasDeveloperTrust: true,
  origins: { webBaseUrl: LOCAL, apiBaseUrl: LOCAL },
};

// The third case has all that a developer's run needs, local origins included, so it shows that a
// packaged program ignores them and goes by its key count of 0.
test.each([
  { name: "a packaged program", run: PACKAGED, available: true },
  { name: "a build without the cloud", run: { ...PACKAGED, isIntegrationEnabled: false }, available: false },
  {
    name: "a packaged program without a key, even if a developer names one,",
    run: { ...PACKAGED, trustedKeyCount: 0, hasDeveloperTrust: true, origins: DEVELOPER.origins },
    available: false,
  },
  { name: "a developer's run with a service on this computer", run: DEVELOPER, available: true },
  {
    name: "a developer's run without keys",
    run: { ...DEVELOPER, hasDeveloperTrust: false },
    available: false,
  },
  {
    name: "a developer's run with only half of the service on this computer",
    run: { ...DEVELOPER, origins: { webBaseUrl: LOCAL, apiBaseUrl: SERVICE } },
    available: false,
  },
])("$name offers the cloud: $available", ({ run, available }) => {
  expect(resolveDodazezevCloudIntegrationMode(run)).toEqual({ available });
});
