import type { Shell } from "../../shell/contract";
import { observeDiagnosticConsole } from "./console-observer";
import { observeDiagnosticLifecycle } from "./lifecycle-observer";
import type { LocalDiagnostics } from "./local-diagnostics";
import { observeDiagnosticIpc } from "./request-observer";

/**
 * Has the log learn of failures by itself, so that no service needs to know it. Before any request handler is
 * registered and any window opened: what is older is not observed.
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
