import { QLAB_BUNDLE_ID } from "./json-helpers";
import type { Osascript } from "./osascript";

/**
 * Asks macOS whether the program may control QLab. It needs no native module, and sends QLab nothing. With
 * "ask" the system puts the question to the user, and the answer comes with theirs.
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
  // Not asked yet, and not to be asked now.
  "-1744": "refused",
};

/** "unknown" when QLab does not run or the question itself fails: then the script finds out. */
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
