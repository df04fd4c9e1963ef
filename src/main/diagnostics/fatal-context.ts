import { DODAZEZEV_DIAGNOSTIC_REASONS } from "@lanternquill/projection-core/support/diagnostics-report";
import type { DiagnosticContext } from "./record-line";

const MAX_STACK_LENGTH = 8192;

/**
 * Describes an uncaught error by its class and position in the program. Leaves out the message, which could contain a
 * line of the show. `folder` is the URL of the folder with the program's scripts.
 */
export function fatalContext(thrown: unknown, folder: string): DiagnosticContext {
  if (!(thrown instanceof Error)) return { source: "main", reason: "unknown" };
  const reason = DODAZEZEV_DIAGNOSTIC_REASONS.find((name) => name === thrown.name) ?? "unknown";
  return { source: "main", reason, ...placeIn(folder, String(thrown.stack)) };
}

function placeIn(folder: string, stack: string): Pick<DiagnosticContext, "line" | "column"> {
  for (const frame of stack.slice(0, MAX_STACK_LENGTH).split("\n")) {
    const [before, place] = frame.split(folder);
    // The script's name isn't needed, because the build gives no two scripts the same line numbers.
    const [, line, column] = /^[\w-]+\.\w+:(\d{1,8}):(\d{1,8})\)?$/.exec(place ?? "") ?? [];
    if (before?.startsWith("    at ") && line && column)
      return { line: Number(line), column: Number(column) };
  }
  return {};
}
