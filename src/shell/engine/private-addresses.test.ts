import { expect, test } from "vitest";
import { engineAddress, privateAddress } from "./private-addresses";

const schemes = new Set(["lanternquill-app"]);

test.each([
  "lanternquill-app://app/controller/index.html",
  "lanternquill-app://app/controller/Index.html?v=1#x",
  "lanternquill-app://app/%2e%2e/a%20b",
])("%s comes back from the engine character for character", (url) => {
  const inEngine = engineAddress(url, schemes);
  expect(inEngine).toMatch(/^https:\/\/app\./);
  expect(privateAddress(inEngine ?? "", schemes)).toBe(url);
});

test.each([
  "https://example.com/",
  "other-app://app/index.html",
  "lanternquill-app://app:99/index.html",
  "lanternquill-app://user@app/index.html",
  "lanternquill-app://app.example.com/index.html",
])("%s is no address of the program", (url) => {
  expect(engineAddress(url, schemes)).toBeNull();
});

test.each([
  "https://example.com/",
  "https://app.other-app.invalid/",
  "https://app.lanternquill-app.invalid:99/",
  "https://app.lanternquill-app.invalid.example.com/",
])("the engine's %s is no page of the program", (url) => {
  expect(privateAddress(url, schemes)).toBeNull();
});
