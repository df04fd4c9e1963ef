/*
 * Checks how the API addresses are chosen and which variables make an environment production-like.
 * Each test starts with those variables emptied and sets just what its row needs.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  isLocalRuntimeBundleEnabled,
  type RuntimeEnvironment,
  resolveApiBase,
  resolveCentralApiBase,
} from "./runtime-environment";

beforeEach(() => {
  // Test runners and build machines set some of these themselves. An empty value counts as unset,
  // which makes the localhost fallback available.
  for (const name of ["APP_ENV", "NEXT_PUBLIC_APP_ENV", "NODE_ENV", "K_SERVICE"]) vi.stubEnv(name, "");
});
afterEach(() => {
  vi.unstubAllEnvs();
});

const satelliteProfile = { primaryUrl: "https://satellite.test/CONTROL-CHANNEL/" };

test.each<{ environment: RuntimeEnvironment; own: string; central: string }>([
  { environment: {}, own: "http://localhost:3001", central: "http://localhost:3001" },
  { environment: { baseUrl: "https://b.test//" }, own: "https://b.test", central: "https://b.test" },
  {
    environment: { satelliteProfile, apiBaseUrl: "https://a.test/", baseUrl: "https://b.test" },
    own: "https://satellite.test",
    central: "https://a.test",
  },
])("with $environment the API is $own, and $central for leases", ({ environment, own, central }) => {
  expect(resolveApiBase(environment)).toBe(own);
  expect(resolveCentralApiBase(environment)).toBe(central);
});

// Values are trimmed and lowercased, so " Prod " counts as "prod". For `K_SERVICE` any text that
// isn't blank is enough.
test.each([
  { name: "APP_ENV", value: " Prod ", isProduction: true },
  { name: "NEXT_PUBLIC_APP_ENV", value: "production", isProduction: true },
  { name: "NODE_ENV", value: "Production", isProduction: true },
  { name: "K_SERVICE", value: "viewer", isProduction: true },
  { name: "K_SERVICE", value: "  ", isProduction: false },
  { name: "APP_ENV", value: "staging", isProduction: false },
])("$name=$value is production: $isProduction", ({ name, value, isProduction }) => {
  // Without a path the function would return false in every row, and the production rows would
  // prove nothing.
  vi.stubEnv("LOCAL_RUNTIME_BUNDLE", "bundle.json");
  vi.stubEnv(name, value);
  expect(isLocalRuntimeBundleEnabled()).toBe(!isProduction);
  // The empty environment leaves only the localhost fallback, which production-like environments
  // don't get. The call is wrapped so that `toThrow` can catch its error.
  const resolve = () => resolveApiBase({});
  if (isProduction) expect(resolve).toThrow("Runtime API base URL is not configured.");
  else expect(resolve()).toBe("http://localhost:3001");
});
