import { expect, test } from "vitest";
import {
  OfflineAdmissionVerifierSchema,
  sameOfflineAdmission,
} from "../../packages/offline-admission-verifier";
import { matchesOfflineAdmission, OfflineAdmissionAttempts } from "./offline-admission";

// Calculated with: printf %s "AB12cd34$(printf %s "gute Nacht" | sha256sum | cut -c-64)" | sha256sum
const verifier = OfflineAdmissionVerifierSchema.parse({
  algorithm: "sha256-salted-sha256-v1",
  salt: "AB12cd34",
  hash: "5564d43f6a5f569901aa148d6e735ff9da4d447cdc56426884e81dda9dedc5ed",
});

test.each([
  { name: "the password", password: "gute Nacht", matches: true },
  { name: "white space around it", password: "\u00a0\tgute Nacht\ufeff\r\n", matches: true },
  { name: "another spelling", password: "Gute Nacht", matches: false },
  { name: "no text", password: "", matches: false },
  { name: "512 characters", password: "gute Nacht".padEnd(512), matches: true },
  {
    name: "513 characters, including white space",
    password: "gute Nacht".padEnd(513),
    matches: false,
  },
])("$name opens the show without the cloud: $matches", ({ password, matches }) => {
  expect(matchesOfflineAdmission(verifier, password)).toBe(matches);
});

test("verifiers are equal if all fields are, and two missing ones are equal, too", () => {
  expect(sameOfflineAdmission(null, undefined)).toBe(true);
  expect(sameOfflineAdmission(verifier, null)).toBe(false);
  expect(sameOfflineAdmission(verifier, { ...verifier })).toBe(true);
  expect(sameOfflineAdmission(verifier, { ...verifier, salt: verifier.salt.toLowerCase() })).toBe(false);
});

test("after five failures within a minute, no password is checked until the first is a minute old", () => {
  let now = 0;
  const attempts = new OfflineAdmissionAttempts({ now: () => now });
  for (now = 0; now < 5; now += 1) {
    expect(attempts.blocked()).toBe(false);
    attempts.recordFailure();
  }
  now = 59_999;
  expect(attempts.blocked()).toBe(true);
  now = 60_000;
  expect(attempts.blocked()).toBe(false);
  attempts.recordFailure();
  expect(attempts.blocked()).toBe(true);
  attempts.reset();
  expect(attempts.blocked()).toBe(false);
});

test("correcting the clock doesn't lock the operator out", () => {
  let now = Date.parse("2036-01-01T00:00:00.000Z");
  const attempts = new OfflineAdmissionAttempts({ now: () => now });
  for (let failure = 0; failure < 5; failure += 1) attempts.recordFailure();
  expect(attempts.blocked()).toBe(true);
  now = Date.parse("2026-01-01T00:00:00.000Z");
  expect(attempts.blocked()).toBe(false);
});
