/*
 * Checks what the operator reads after a failed action: a message, usually followed by " · " and a
 * support code. A result's own `diagnosticCode` is used unchanged; otherwise the code is built
 * from the operation and the result code, in capitals. The unlock messages come without a code.
 * Expected codes are written out in full, so a change to how they are built shows up here.
 */
import { expect, test } from "vitest";
import type { DodazezevActionCode, DodazezevActionResult } from "../contract/action-result";
import {
  liveActionIpcFailure,
  presentCueSearchFailure,
  presentDodazezevActionFailureWithCode,
  presentDozUnlockFailure,
  presentSettingsFailure,
  projectionPreviewFailureCode,
} from "./action-failures";
import { dodazezevCopy } from "./dodazezev-copy";

/**
 * The fixed locale and platform let the cases spell out English sentences. The two end-show
 * warnings are read from this copy, so those cases check which text is chosen and not its wording.
 */
const copy = dodazezevCopy("en", "darwin");

/**
 * Leaves the `diagnosticCode` key out altogether when none is given, as spreading undefined adds
 * nothing.
 */
const failure = (code: DodazezevActionCode, diagnosticCode?: string): DodazezevActionResult => ({
  ok: false,
  code,
  ...(diagnosticCode && { diagnosticCode }),
});

// The two "jump" cases have the same result code. The first diagnostic code selects a message
// without a support code; the second is appended as it stands, so "JUMP" doesn't appear in it.
test.each([
  { operation: "next", result: failure("not_ready"), line: "Not ready · DODAZEZEV_NEXT_NOT_READY" },
  {
    operation: "jump",
    result: failure("control_unavailable", "DODAZEZEV_QLAB_FOLLOWING"),
    line: "QLab is running the show. Switch to manual to cue from here.",
  },
  {
    operation: "jump",
    result: failure("control_unavailable", "DODAZEZEV_CONTROL_UNAVAILABLE"),
    line: "Offline — local projection continues · DODAZEZEV_CONTROL_UNAVAILABLE",
  },
  {
    operation: "end_show",
    result: failure("control_unavailable"),
    line: `${copy.endShowRecoveryWarning} · DODAZEZEV_END_SHOW_CONTROL_UNAVAILABLE`,
  },
  {
    operation: "end_show",
    result: failure("local_storage_failed"),
    line: `${copy.endShowLocalRecoveryWarning} · DODAZEZEV_END_SHOW_LOCAL_STORAGE_FAILED`,
  },
  {
    operation: "start_intermission",
    result: liveActionIpcFailure("start_intermission"),
    line: "The output action could not be completed. · DODAZEZEV_START_INTERMISSION_IPC_FAILED",
  },
])("$operation refused with $result", ({ operation, result, line }) => {
  // The result of `liveActionIpcFailure` already carries its code as `diagnosticCode`, so the
  // operation isn't added to it a second time.
  expect(presentDodazezevActionFailureWithCode(result, copy, operation)).toBe(line);
});

test("a settings failure keeps its message and includes the operation in its code", () => {
  // "save" becomes "settings_save" before the result code is joined to it.
  expect(presentSettingsFailure("Not saved.", failure("preset_io_failed"), "save")).toBe(
    "Not saved. · DODAZEZEV_SETTINGS_SAVE_PRESET_IO_FAILED",
  );
});

// Null stands for a request that failed and gives "IPC_FAILED". In the last case the diagnostic
// code wins, although it names another surface than "console".
test.each([
  { result: null, code: "DODAZEZEV_CONSOLE_PREVIEW_IPC_FAILED" },
  { result: { ok: false, code: "not_ready" }, code: "DODAZEZEV_CONSOLE_PREVIEW_NOT_READY" },
  {
    result: { ok: false, code: "not_ready", diagnosticCode: "DODAZEZEV_SETTINGS_PREVIEW_STALE_PACKAGE" },
    code: "DODAZEZEV_SETTINGS_PREVIEW_STALE_PACKAGE",
  },
] as const)("a preview with the result $result has the code $code", ({ result, code }) => {
  expect(projectionPreviewFailureCode(result, "console")).toBe(code);
});

// Null has no result code, so it gets the general message, while "not_ready" has a message of its
// own.
test.each([
  { result: { ok: true, results: [] }, line: "" },
  { result: null, line: "The output action could not be completed. · DODAZEZEV_CUE_LIST_IPC_FAILED" },
  { result: { ok: false, code: "not_ready" }, line: "Not ready · DODAZEZEV_CUE_LIST_NOT_READY" },
] as const)("a cue list with the result $result shows '$line'", ({ result, line }) => {
  expect(presentCueSearchFailure(result, copy, "list")).toBe(line);
});

/**
 * Used with two result codes below, to show that the same diagnostic code can lead to different
 * messages.
 */
const noOfflinePassword = "DODAZEZEV_DOZ_OFFLINE_ADMISSION_UNAVAILABLE";

// These cases pin the order of the checks. An expired package and a rejected password win over
// their diagnostic codes, but "cloud_not_connected" asks for a sign-in only without one that is
// recognised. "cancelled" matches no check and gets the last message.
test.each([
  { result: failure("package_expired", noOfflinePassword), message: /show copy has expired/ },
  {
    result: failure("cloud_not_connected", noOfflinePassword),
    message: /^Offline access could not be prepared/,
  },
  { result: failure("cloud_not_connected"), message: /^Sign in to Orrivane Cue$/ },
  {
    result: failure("doz_unlock_failed", "DODAZEZEV_DOZ_OFFLINE_ATTEMPTS_LIMITED"),
    message: /password was not accepted/,
  },
  {
    result: failure("control_unavailable", "DODAZEZEV_DOZ_ACTIVATE_TARGET_ACTIVATE_TRANSIENT_TIMEOUT"),
    message: /activation timed out/,
  },
  { result: failure("cancelled"), message: /^DOZ could not be unlocked/ },
])("an unlock that failed with $result.code and $result.diagnosticCode", ({ result, message }) => {
  // Takes a locale and not `copy`, because the function builds its own texts. The sign-in pattern
  // is anchored at both ends, so an appended support code would fail it.
  expect(presentDozUnlockFailure(result, "en")).toMatch(message);
});
