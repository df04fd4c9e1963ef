/*
 * Checks the lines shown for QLab problems, which join guidance for the operator to a support code
 * with " · ". The first table covers discovery, the second the outcome of a transfer, and the last
 * test a specific reason for stopping. Together they show when a given diagnostic code is kept and
 * when one is built instead.
 */
import type { QlabAuthoringActionCode } from "@lanternquill/projection-core/support/support-codes";
import { expect, test } from "vitest";
import { qlabActionFailureMessage, qlabDiscoveryMessage } from "./qlab-messages";

const openQlab = "Open your show file in QLab, then refresh.";
const cannotCheck = "Could not check which subtitles are in QLab. Refresh to try again.";

// Each row overrides only some fields of a failed discovery without targets, so an empty override
// gives the general guidance and the code ending in FAILED. An exit number of five digits is
// accepted as a known code; with six digits the code is rejected and replaced by the one built
// from the status.
test.each([
  { found: { message: "qlab_link_folder_required" }, line: /^Choose Public .* never stored there\.$/ },
  { found: { status: "available" }, line: openQlab },
  { found: { status: "available", targets: [{}] }, line: "" },
  {
    found: { status: "qlab_not_running", diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_UNAVAILABLE" },
    line: openQlab,
  },
  { found: {}, line: `${cannotCheck} · DODAZEZEV_QLAB_DISCOVER_FAILED` },
  { found: { status: "automation_denied" }, line: /^Allow .* · DODAZEZEV_QLAB_DISCOVER_AUTOMATION_DENIED$/ },
  {
    found: { diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_PROCESS_EXIT_N12345" },
    line: `${cannotCheck} · DODAZEZEV_QLAB_DISCOVER_PROCESS_EXIT_N12345`,
  },
  {
    found: { diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_PROCESS_EXIT_N123456" },
    line: `${cannotCheck} · DODAZEZEV_QLAB_DISCOVER_FAILED`,
  },
] as const)("a discovery with $found shows $line", ({ found, line }) => {
  const message = qlabDiscoveryMessage("en", { status: "failed", targets: [], message: null, ...found });
  // Exact strings also prove that no code is appended, as in the rows that expect openQlab alone.
  if (typeof line === "string") expect(message).toBe(line);
  else expect(message).toMatch(line);
});

// A known diagnostic code replaces the built one, as for "source_changed".
// DODAZEZEV_QLAB_FOLLOWING isn't accepted, so the last row shows the code built from the operation
// and outcome.
test.each<[QlabAuthoringActionCode, string | undefined, string]>([
  [
    "cancelled",
    undefined,
    "Cancelled. Check QLab for any subtitles already sent. · DODAZEZEV_QLAB_EXECUTE_CANCELLED",
  ],
  [
    "ok",
    undefined,
    "The operation could not be completed. Refresh and try again. · DODAZEZEV_QLAB_EXECUTE_INCOMPLETE",
  ],
  [
    "source_changed",
    "DODAZEZEV_QLAB_ACTION_SOURCE_CHANGED",
    `${cannotCheck} · DODAZEZEV_QLAB_ACTION_SOURCE_CHANGED`,
  ],
  [
    "target_unavailable",
    "DODAZEZEV_QLAB_FOLLOWING",
    `${openQlab} · DODAZEZEV_QLAB_EXECUTE_TARGET_UNAVAILABLE`,
  ],
])("a transfer that ends with %s has the code %s", (code, diagnosticCode, line) => {
  expect(qlabActionFailureMessage("en", "execute", code, diagnosticCode)).toBe(line);
});

test("a problem in QLab that the operator can solve has its own message", () => {
  // Without the reason, "target_unavailable" would give the advice to open the show file; the
  // reason changes the guidance but not the code.
  const message = qlabActionFailureMessage("en", "prepare", "target_unavailable", undefined, "not_editable");
  expect(message).toMatch(/^Stop QLab and switch this workspace to Edit mode first\. · DODAZEZEV_/);
});
