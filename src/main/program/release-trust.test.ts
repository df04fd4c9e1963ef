/*
 * Tests how the build profile and the release trust are checked while their modules load. Each
 * start clears the loaded modules, sets the globals that a build would define, and imports both
 * modules again. The cases change one value in the deployment's records, and then look at the
 * values kept or at the error with which the import rejects.
 */
import { afterEach, expect, test, vi } from "vitest";
import deployment from "../../../deployment.json";
import { replaceAt } from "../../../tests/builders/replace-at";

const { buildProfile, releaseTrust } = deployment;
const publicKey = releaseTrust.showPackage["production-20260813-01"];

/** Loads the modules as in a build with these records. */
async function start(records: { readonly profile?: unknown; readonly trust?: unknown } = {}) {
  // The modules compute their constants once, on import. Without this, later tests would see the
  // records of the first one.
  vi.resetModules();
  // Without a record the global stays undeclared, and the module falls back to its development
  // profile.
  if (records.profile !== undefined) vi.stubGlobal("__LNQ_DODAZEZEV_BUILD_PROFILE__", records.profile);
  if (records.trust !== undefined) vi.stubGlobal("__LNQ_DODAZEZEV_RELEASE_TRUST__", records.trust);
  // An invalid profile rejects here, before the trust is imported.
  const { BUILT_IN_DODAZEZEV_BUILD_PROFILE: profile } = await import("./build-profile");
  return { profile, ...(await import("./release-trust")) };
}

const startWithProfile = (path: string, value: unknown) =>
  start({ profile: replaceAt(buildProfile, path, value), trust: releaseTrust });

const startWithTrust = (path: string, value: unknown) =>
  start({ profile: buildProfile, trust: replaceAt(releaseTrust, path, value) });

// Resetting the modules doesn't remove the globals, which would otherwise reach the next test that
// starts without records.
afterEach(() => vi.unstubAllGlobals());

test("starts as a development build without any records", async () => {
  const { profile, ...trust } = await start();
  expect(profile).toMatchObject({ channel: "development", distribution: "internal", updaterEnabled: false });
  expect(trust.BUILT_IN_CLOUD_INTEGRATION_ENABLED).toBe(false);
  expect(Object.keys(trust.BUILT_IN_PACKAGE_TRUST_SET)).toEqual([]);
});

test("starts with the records of the deployment, which are frozen", async () => {
  const { profile, ...trust } = await start({ profile: buildProfile, trust: releaseTrust });
  expect(profile).toEqual(buildProfile);
  expect(trust.BUILT_IN_PACKAGE_TRUST_SET).toEqual(releaseTrust.showPackage);
  expect(trust.BUILT_IN_UPDATE_TRUST_SET).toEqual(releaseTrust.updateFeed);
  // Object.freeze isn't deep, so the list of origins is checked separately. It is frozen by
  // readonly() in its schema.
  for (const record of [profile, profile.controlChannelOrigins, trust.BUILT_IN_PACKAGE_TRUST_SET]) {
    expect(record).toSatisfy(Object.isFrozen);
  }
});

// A missing distribution gets its default, and an empty base URL is kept. An origin is normalized:
// the host becomes lower case and the final slash goes.
test.each([
  ["channel", "production-canary", "production-canary"],
  ["distribution", undefined, "internal"],
  ["webBaseUrl", "", ""],
  ["apiBaseUrl", "https://API.example.com/", "https://api.example.com"],
])("starts with %s %j", async (path, value, kept) => {
  const { profile } = await startWithProfile(path, value);
  expect(profile).toHaveProperty(path, kept);
});

test.each([
  { path: "channel", value: "staging", message: "channel and trust do not match" },
  { path: "channel", value: "beta", message: "channel" },
  { path: "bundleId", value: "org.elsewhere.captions", message: "bundleId" },
  { path: "keychainNamespace", value: "com.lanternquill.Captions", message: "keychainNamespace" },
  { path: "surprise", value: true, message: "surprise" },
  {
    path: "controlChannelOrigins",
    value: Array(9).fill("https://api.example.com"),
    message: "controlChannelOrigins",
  },
  { path: "controlChannelOrigins.0", value: "", message: "exact HTTPS origins" },
  ...[
    "api.example.com",
    "http://api.example.com",
    "https://api.example.com:8443",
    "https://api.example.com/v1",
    "https://api.example.com/?",
    "https://user@api.example.com",
  ].map((value) => ({ path: "apiBaseUrl", value, message: "exact HTTPS origins" })),
])("does not start with a profile whose $path is $value", async ({ path, value, message }) => {
  // Zod's message contains the path of the refused value, so the property's name is enough to find
  // the cause.
  await expect(startWithProfile(path, value)).rejects.toThrow(message);
});

// The profile stays unchanged here. A key is refused if its PEM label is altered or if text
// follows its end.
test.each([
  { path: "channel", value: "production-canary", message: "channel" },
  { path: "channel", value: "development", message: "channel and trust do not match" },
  { path: "schemaVersion", value: 2, message: "schemaVersion" },
  { path: "showPackage", value: { "a key": publicKey }, message: "a key" },
  {
    path: "updateFeed",
    value: { key: publicKey.replace("BEGIN PUBLIC", "BEGIN PRIVATE") },
    message: "canonical public-key PEM values",
  },
  { path: "updateFeed", value: { key: `${publicKey}more` }, message: "canonical public-key PEM values" },
])("does not start with a trust record whose $path is $value", async ({ path, value, message }) => {
  await expect(startWithTrust(path, value)).rejects.toThrow(message);
});

test("trusts a developer's own keys in addition to the built-in ones, but only in an unpackaged program", async () => {
  const { resolveShowPackageTrustSet } = await start({ profile: buildProfile, trust: releaseTrust });
  const builtIn = releaseTrust.showPackage;
  const own = JSON.stringify({ developer: publicKey });
  // Unpackaged by default, because only then do a developer's own keys count.
  const trusted = (developmentTrustJson?: string, isPackaged = false) =>
    resolveShowPackageTrustSet({ isPackaged, developmentTrustJson });
  expect(trusted(own)).toEqual({ ...builtIn, developer: publicKey });
  expect(trusted(own, true)).toEqual(builtIn);
  // Blank text means no own keys, although JSON.parse would refuse it.
  expect(trusted("  ")).toEqual(builtIn);
  // The set inherits nothing from Object.prototype, so looking up a key id such as "constructor"
  // finds nothing.
  expect(trusted(own).constructor).toBeUndefined();
  expect(() => trusted("{")).toThrow("Development show-package trust must be valid JSON.");
  // Valid JSON whose key isn't a PEM value has a message of its own, different from that for
  // broken JSON.
  expect(() => trusted('{"developer":"key"}')).toThrow("Development show-package trust is invalid.");
});
