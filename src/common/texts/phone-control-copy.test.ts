/*
 * Checks when reconnecting the phones is disabled: only while the show is locked, and then if
 * either the cloud or the local show isn't ready.
 */
import { expect, test } from "vitest";
import { isPhoneControlRecoveryDisabled } from "./phone-control-copy";

test.each([
  { dozAccess: "locked", cloudStatus: "connected", localStatus: "ready", disabled: false },
  { dozAccess: "locked", cloudStatus: "signing_in", localStatus: "ready", disabled: true },
  { dozAccess: "locked", cloudStatus: "connected", localStatus: "not_ready", disabled: true },
  { dozAccess: "offline_resume", cloudStatus: "offline", localStatus: "blocked", disabled: false },
] as const)(
  "$dozAccess, $cloudStatus and $localStatus: disabled is $disabled",
  ({ disabled, ...snapshot }) => {
    expect(isPhoneControlRecoveryDisabled(snapshot)).toBe(disabled);
  },
);
