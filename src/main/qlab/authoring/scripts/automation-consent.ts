import { QLAB_BUNDLE_ID } from "./json-helpers";
import type { Osascript } from "./osascript";

/**
 * Asks macOS whether the program may control QLab, without a native module and without sending QLab an event.
 * With "ask", macOS shows its permission dialog if necessary and answers after the user has decided.
 */
const CONSENT_SCRIPT = `ObjC.import("CoreServices");
ObjC.bindFunction("AEDeterminePermissionToAutomateTarget", [
  "int",
  ["void *", "unsigned int", "unsigned int", "bool"],
]);

function run(argv) {
  const qlab = $.NSAppleEventDescriptor.descriptorWithBundleIdentifier("${QLAB_BUNDLE_ID}");
  const anything = 0x2a2a2a2a;
  return String($.AEDeterminePermissionToAutomateTarget(qlab.aeDesc, anything, anything, argv[0] === "ask"));
}
`;

export type AutomationConsent = "granted" | "refused" | "unknown";

const ANSWERS: Readonly<Record<string, AutomationConsent>> = {
  "0": "granted",
  "-1743": "refused",
  // The user hasn't decided yet, and must not be asked now.
  "-1744": "refused",
};

/**
 * "unknown" when QLab isn't running or the check fails. Then the actual script shows whether it is allowed.
 */
export async function askAutomationConsent(
  osascript: Osascript,
  { mayPrompt, signal }: { readonly mayPrompt: boolean; readonly signal: AbortSignal },
): Promise<AutomationConsent> {
  const { output } = await osascript({
    arguments: ["-l", "JavaScript", "-", mayPrompt ? "ask" : "look"],
    input: CONSENT_SCRIPT,
    maxOutputBytes: 64,
    signal,
  });
  return ANSWERS[output.trim()] ?? "unknown";
}
