/*
 * Converts addresses of a registered scheme to their https form and back, expecting the same text,
 * and expects null from both directions for addresses outside the set or with another shape.
 */
import { expect, test } from "vitest";
import { engineAddress, privateAddress } from "./private-addresses";

const schemes = new Set(["lanternquill-app"]);

test.each([
  "lanternquill-app://app/controller/index.html",
  "lanternquill-app://app/controller/Index.html?v=1#x",
  "lanternquill-app://app/%2e%2e/a%20b",
])("%s is unchanged after converting it for the engine and back", (url) => {
  const inEngine = engineAddress(url, schemes);
  expect(inEngine).toMatch(/^https:\/\/app\./);
  expect(privateAddress(inEngine ?? "", schemes)).toBe(url);
});

// The last three fail on the host: it may contain lowercase letters, digits and hyphens, and a
// slash must follow it directly. A port, a user or a dot therefore gives null.
test.each([
  "https://example.com/",
  "other-app://app/index.html",
  "lanternquill-app://app:99/index.html",
  "lanternquill-app://user@app/index.html",
  "lanternquill-app://app.example.com/index.html",
])("%s is not an address of the program", (url) => {
  expect(engineAddress(url, schemes)).toBeNull();
});

test.each([
  "https://example.com/",
  "https://app.other-app.invalid/",
  "https://app.lanternquill-app.invalid:99/",
  "https://app.lanternquill-app.invalid.example.com/",
])("the engine's address %s is not a page of the program", (url) => {
  expect(privateAddress(url, schemes)).toBeNull();
});
