/*
 * Checks that the messages for a failed sign-in fit both the platform and the kind of failure. The
 * patterns match the English texts.
 */
import { expect, test } from "vitest";
import { loginFailureMessage, restoreFailureMessage } from "./sign-in-messages";

test.each([
  { code: "auth_listener_failed", platform: "darwin", message: /^This Mac could not receive/ },
  { code: "auth_listener_failed", platform: "win32", message: /^This PC could not receive/ },
  { code: "auth_storage_failed", platform: "darwin", message: /Check Keychain access/ },
  { code: "auth_storage_failed", platform: "win32", message: /^This PC could not save the sign-in securely/ },
  { code: "internal_error", platform: "darwin", message: /^Sign-in could not be completed\./ },
] as const)("$code on $platform", ({ code, platform, message }) => {
  // The platform is passed explicitly, so the result doesn't depend on the computer that runs the
  // test.
  expect(loginFailureMessage("en", code, platform)).toMatch(message);
});

test("the message for an unreadable sign-in mentions the platform's secure storage", () => {
  expect(restoreFailureMessage("en", "darwin")).toMatch(
    /^This Mac could not read the saved sign-in from Keychain/,
  );
  // `Win32` with a capital letter has to count as a PC too.
  expect(restoreFailureMessage("en", "Win32")).toMatch(/^This PC could not read the securely saved sign-in/);
});
