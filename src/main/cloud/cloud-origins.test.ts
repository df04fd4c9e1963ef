/*
 * Checks which addresses are accepted as the API's origin, in what form they come back, and which
 * ones throw. Only `apiBaseUrl` is given, so the web origin takes its fallback.
 */
import { expect, test } from "vitest";
import { resolveDodazezevCloudOrigins } from "./cloud-origins";

const resolve = (apiBaseUrl: string, allowLocalhost = false) =>
  resolveDodazezevCloudOrigins({ apiBaseUrl, allowLocalhost }).apiBaseUrl;

test.each([
  { given: " ", origin: "https://api.example.com" },
  { given: "https://API.example.com/", origin: "https://api.example.com" },
  { given: "https://example.com:443", origin: "https://example.com" },
])("takes $given as $origin", ({ given, origin }) => {
  expect(resolve(given)).toBe(origin);
});

test.each([
  "api.example.com",
  "http://api.example.com",
  "https://api.example.com:8443",
  "https://api.example.com/v1",
  "https://api.example.com/?a=1",
  "https://user@api.example.com",
  "https://badexample.com",
  "https://example.com.elsewhere.test",
])("sends no credentials to %s", (given) => {
  // Local services are allowed here, so the refusals hold even under the looser setting.
  expect(() => resolve(given, true)).toThrow(expect.objectContaining({ kind: "invalid_response" }));
});

test.each(["http://localhost:3000", "http://127.0.0.1:3000", "http://[::1]:3000"])(
  "takes %s where a local service is allowed",
  (given) => {
    expect(resolve(given, true)).toBe(given);
    expect(() => resolve(given)).toThrow();
    // A local host is taken over http only, the reverse of the rule for the service's hosts.
    expect(() => resolve(given.replace("http:", "https:"), true)).toThrow();
  },
);
