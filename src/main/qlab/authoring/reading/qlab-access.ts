import type { ProcessFacts } from "../../../../shell/contract";
import { QlabAutomationError } from "../scripts/automation-error";
import type { RunQlabAppleScript } from "../scripts/script-runner";

/** What the QLab scripts need from the computer. */
export type QlabAccess = {
  readonly platform: ProcessFacts["platform"];
  readonly folders: Pick<ProcessFacts["folders"], "resources" | "mainScript" | "temporary">;
  readonly runQlabAppleScript: RunQlabAppleScript;
  /** In ms since 1970. */
  readonly now: () => number;
};

export type QlabReadOptions = { readonly signal?: AbortSignal | undefined };

/** Throws except on macOS, because QLab only exists there. */
export function requireMac({ platform }: QlabAccess): void {
  if (platform !== "darwin") throw new QlabAutomationError("failed");
}
