import { randomUUID } from "node:crypto";
import path from "node:path";
import { QlabAutomationError } from "../authoring/scripts/automation-error";
import { TELL_QLAB } from "../authoring/scripts/json-helpers";
import type { RunQlabAppleScript } from "../authoring/scripts/script-runner";
import { createPrivateFile, type FileIdentity, removeExactFile } from "../private-file";

/** A test file. Only reading it shows whether QLab has access to the folder. */
export interface ReadProbe {
  readonly path: string;
  remove(): void;
}

export function writeReadProbe(directory: string): ReadProbe {
  const file = path.join(directory, `read-probe-${randomUUID()}`);
  const notPrivate = new Error("unsafe_link_directory");
  const identity: FileIdentity = createPrivateFile(file, "Orrivane QLab local read check\n", notPrivate);
  return { path: file, remove: () => void removeExactFile(file, identity) };
}

const PROBE_TIMEOUT_MS = 5000;

/** Lets QLab read the test file. macOS may first ask the operator whether this program may control QLab. */
export async function canQlabRead(runScript: RunQlabAppleScript, probePath: string): Promise<boolean> {
  const command = JSON.stringify(qlabLinkReadProbeCommand(probePath));
  const script = `${TELL_QLAB} to do shell script ${command}`;
  try {
    const output = await runScript(["-e", script], {
      allowPermissionPrompt: true,
      timeoutMs: PROBE_TIMEOUT_MS,
    });
    return output.trim() === "readable";
  } catch (error) {
    const code = error instanceof QlabAutomationError ? (error.diagnosticCode ?? "") : "";
    const isProcessFailure = /^DODAZEZEV_QLAB_DISCOVER_PROCESS_[A-Z_]+(_N\d{1,5})?$/.test(code);
    console.warn(`[dodazezev-qlab] DODAZEZEV_QLAB_LINK_PROBE_${isProcessFailure ? code : "FAILED"}`);
    return false;
  }
}

/** The shell command that QLab runs. It prints "readable" or "unreadable". */
export function qlabLinkReadProbeCommand(probePath: string): string {
  const quoted = `'${probePath.replaceAll("'", "'\\''")}'`;
  return `/bin/test -r ${quoted} && /usr/bin/printf readable || /usr/bin/printf unreadable`;
}
