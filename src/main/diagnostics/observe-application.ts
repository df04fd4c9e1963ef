import type { Shell } from "../../shell/contract";
import { observeDiagnosticConsole } from "./console-observer";
import { observeDiagnosticLifecycle } from "./lifecycle-observer";
import type { LocalDiagnostics } from "./local-diagnostics";
import { observeDiagnosticIpc } from "./request-observer";

/**
 * Makes the diagnostics log observe failures, so that services don't have to report them. Call this before request
 * handlers are registered and windows opened, because earlier ones aren't observed.
 */
export function observeApplication(
  shell: Pick<Shell, "application" | "channel" | "windows">,
  diagnostics: LocalDiagnostics,
): void {
  observeDiagnosticConsole(console, diagnostics);
  observeDiagnosticIpc(shell.channel, diagnostics);
  shell.application.on("uncaughtError", ({ error, origin }) => {
    diagnostics.recordFatal(origin === "rejection" ? "unhandled_rejection" : "uncaught_exception", error);
  });
  observeDiagnosticLifecycle(shell, diagnostics);
}
