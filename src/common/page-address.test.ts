/*
 * Tests which addresses lead to a file of the page folder and which one counts as the controller
 * page. The first is a lookup after parsing, the second an exact comparison of strings.
 */
import { expect, test } from "vitest";
import { isTrustedRendererUrl, rendererUrl, resolveLocalAppAsset } from "./page-address";

const page = "lanternquill-app://app/controller/index.html";

test("finds the pages and their files", () => {
  expect(resolveLocalAppAsset(page)).toBe("controller/index.html");
  expect(resolveLocalAppAsset("lanternquill-app://app/projection/styles.css")).toBe("projection/styles.css");
});

// The dot segments must be caught before parsing, which would turn
// "controller/../projection/index.html" into a listed file. Other rows differ in port, user name,
// host, scheme, query, fragment or letter case.
test.each([
  "lanternquill-app://app/controller/../projection/index.html",
  "lanternquill-app://app/controller/..",
  "lanternquill-app://app/controller/%2e%2e/projection/index.html",
  "lanternquill-app://app/controller%2Findex.html",
  "lanternquill-app://app/controller\\index.html",
  "lanternquill-app://app/controller/Index.html",
  "lanternquill-app://app/controller/index.js.map",
  "lanternquill-app://app:80/controller/index.html",
  "lanternquill-app://user@app/controller/index.html",
  "lanternquill-app://other/controller/index.html",
  "https://app/controller/index.html",
  `${page}?v=1`,
  `${page}#x`,
  "",
])("finds no file for %j", (url) => {
  expect(resolveLocalAppAsset(url)).toBeNull();
});

test.each([`${page}?x`, `${page}#a`, `${page}/`, page.toUpperCase(), rendererUrl("projection")])(
  "doesn't accept %s as the controller page",
  (url) => {
    // Shows that the refusals below come from the changed spelling, not from a function that
    // refuses everything.
    expect(isTrustedRendererUrl(page, "controller")).toBe(true);
    expect(isTrustedRendererUrl(url, "controller")).toBe(false);
  },
);
