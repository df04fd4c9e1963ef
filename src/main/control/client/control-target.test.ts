/*
 * Checks which addresses may receive a lease's credentials. Accepted ones come back in one uniform
 * form, and the others throw under the given trust settings.
 */
import { expect, test } from "vitest";
import { normalizeConnectedControlTarget } from "./control-target";

const API = "https://api.example.com";
const LOCAL_API = "http://127.0.0.1:3001";

// All three spellings give the same result: the slash at the end goes, the host becomes lower
// case, and 443 is dropped as the default port of HTTPS.
test.each([
  { raw: "https://control-1.example.com/control-channel/", apiBaseUrl: API },
  { raw: "https://CONTROL-1.example.com:443/control-channel", apiBaseUrl: API },
  {
    raw: "https://control-1.example.com/control-channel",
    apiBaseUrl: API,
    allowedControlOrigins: ["https://control-1.example.com"],
  },
])("sends commands to $raw", ({ raw, ...trust }) => {
  expect(normalizeConnectedControlTarget(raw, trust)).toBe("https://control-1.example.com/control-channel");
});

// Plain HTTP and a port pass only because both addresses are on this computer.
test("a service on this computer may use targets on this computer", () => {
  const target = "http://localhost:3002/control-channel";
  expect(normalizeConnectedControlTarget(target, { apiBaseUrl: LOCAL_API })).toBe(target);
});

// Rows without `apiBaseUrl` use `API`. In the last row both addresses are local, but an allow list
// is given and doesn't contain the target.
test.each([
  { raw: "control-channel" },
  { raw: "https://control-1.example.com/control-channel/extra" },
  { raw: "https://control-1.example.com/control-channel?scope=x" },
  { raw: "https://control-1.example.com/control-channel#x" },
  { raw: "https://user@control-1.example.com/control-channel" },
  { raw: "https://control-1.example.com:8443/control-channel" },
  { raw: "http://control-1.example.com/control-channel" },
  { raw: "https://elsewhere.test/control-channel" },
  { raw: "http://127.0.0.1:3002/control-channel" },
  { raw: "https://elsewhere.test/control-channel", apiBaseUrl: LOCAL_API },
  { raw: "https://control-2.example.com/control-channel", allowedControlOrigins: [API] },
  { raw: "http://127.0.0.1:3002/control-channel", apiBaseUrl: LOCAL_API, allowedControlOrigins: [API] },
])("sends no credential to $raw (trust: $apiBaseUrl $allowedControlOrigins)", ({ raw, ...trust }) => {
  // `trust` is spread last so that a row can override the default address.
  expect(() => normalizeConnectedControlTarget(raw, { apiBaseUrl: API, ...trust })).toThrow(
    expect.objectContaining({ kind: "invalid_response", stage: "unknown" }),
  );
});
