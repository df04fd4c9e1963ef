/*
 * Runs `fetchDeploymentBundle` against a real file in a temporary folder. `LOCAL_RUNTIME_BUNDLE`
 * points to that file before each test, and `bundleFrom` writes the given text there and loads it
 * with a fixed environment.
 */
import { writeFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { fetchDeploymentBundle } from "./deployment-bundle";

const controlChannel = {
  url: "http://localhost:3001/control-channel",
  scope: "tenant:job",
  role: "viewer",
  mode: "sse",
  heartbeatMs: 20_000,
  status: "ready",
};

let folder: string;

beforeEach(() => {
  folder = temporaryFolder();
  vi.stubEnv("LOCAL_RUNTIME_BUNDLE", path.join(folder, "bundle.json"));
});
afterEach(() => void vi.unstubAllEnvs());

async function bundleFrom(text: string) {
  await writeFile(path.join(folder, "bundle.json"), text);
  return fetchDeploymentBundle({ controlChannel, tenantId: "theatre", viewerLangs: ["de", "en"] });
}

// `JSON.parse` throws on "{", so every value comes from the environment or the defaults. The
// script contributes "en" and "zh-Hant", the viewer adds "de", and the repeated "en" is dropped.
test("a file that is not JSON results in the built-in script", async () => {
  expect(await bundleFrom("{")).toMatchObject({
    tenantId: "theatre",
    jobId: "local-job",
    status: "ready",
    viewerLanguages: ["en", "zh-Hant", "de"],
    payload: { script: { masterLang: "en", lines: [{ id: "l1" }, { id: "l2" }, { id: "l3" }] } },
  });
});

test("valid parts of a file replace the defaults", async () => {
  const script = { masterLang: "fr", lines: [] };
  // The empty tenant falls back to the environment's "theatre", and `attempts` becomes 0 because
  // "2" is a string.
  const source = { tenantId: "", jobId: "job", viewerLanguages: ["ja", "", "ja"], attempts: "2" };
  const bundle = await bundleFrom(JSON.stringify({ ...source, payload: { script, more: 1 } }));
  expect(bundle).toMatchObject({
    tenantId: "theatre",
    jobId: "job",
    attempts: 0,
    payload: { script, more: 1 },
  });
  // The file's languages come first, without the blank and the duplicate. Then come the viewer's
  // "de" and "en", and the master language "fr" is last.
  expect(bundle.viewerLanguages).toEqual(["ja", "de", "en", "fr"]);
  // Without a `masterLang` the whole payload is rejected, so the built-in English script takes its
  // place.
  const broken = await bundleFrom(JSON.stringify({ payload: { script: { lines: [] } } }));
  expect(broken.payload.script.masterLang).toBe("en");
});

test("a file never replaces a real deployment", async () => {
  // Set before the call, because the environment is read anew each time a bundle is fetched.
  vi.stubEnv("APP_ENV", "production");
  await expect(bundleFrom("{}")).rejects.toThrow("disabled in production-like environments");
});
