/*
 * Checks that the platform argument, not the machine running the test, decides between "PC" and
 * "Mac".
 */
import { expect, test } from "vitest";
import { nativeUiCopy } from "./native-copy";

test("uses the platform's name for the computer", () => {
  expect(nativeUiCopy("en", "win32").moveToApplicationsDetail).toMatch(/stay on this PC\.$/);
  expect(nativeUiCopy("en", "darwin").moveToApplicationsDetail).toMatch(/stay on this Mac\.$/);
});
