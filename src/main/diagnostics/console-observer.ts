import type { LocalDiagnostics } from "./local-diagnostics";
import { quietly } from "./quietly";
import { structuredConsoleCode } from "./structured-console-code";

const MAX_TEXT_LENGTH = 512;
const CONTROL_PROGRESS =
  /^\[dodazezev-control\] (DODAZEZEV_CONTROL_STREAM_(?:ROTATED|CANDIDATE_RETRY))(?: |$)/;

/**
 * Records the main process's console warnings and errors, each with its area and a support code. They are still
 * printed.
 */
export function observeDiagnosticConsole(
  target: Pick<Console, "warn" | "error" | "info">,
  diagnostics: Pick<LocalDiagnostics, "record">,
): void {
  for (const writer of ["warn", "error", "info"] as const) {
    const write = target[writer];
    target[writer] = (...values: unknown[]) => {
      const [text] = values;
      if (typeof text === "string") quietly(() => observe(writer, text.slice(0, MAX_TEXT_LENGTH)));
      write.apply(target, values);
    };
  }

  function observe(writer: "warn" | "error" | "info", text: string): void {
    if (writer === "info") {
      const [, code] = CONTROL_PROGRESS.exec(text) ?? [];
      if (code) diagnostics.record("console:control", "changed", code);
      return;
    }
    const [, area] = /^\[dodazezev-([a-z-]+)\]/.exec(text) ?? [];
    if (!area) return;
    // `record` ignores unknown areas.
    const code = structuredConsoleCode(area, text) ?? supportCodeIn(text);
    diagnostics.record(`console:${area}`, "failed", code);
  }
}

/** Finds the first support code in a text. */
export function supportCodeIn(text: string): string | undefined {
  return /\bDODAZEZEV_[A-Z0-9_]+\b/.exec(text)?.[0];
}
