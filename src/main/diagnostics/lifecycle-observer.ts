/*
 * Turns events of the shell into records of the diagnostics log. The page of each newly opened
 * window gets its own listeners, which look up at the time of the event whether the page shows the
 * controller or the projection. Ended pages and child processes share one path that drops clean
 * exits, while console messages are filtered by level and support code before a position is added.
 * Nothing is remembered between events; repetitions are left to the log.
 */
import { isDodazezevSupportCode } from "@lanternquill/projection-core/support/support-codes";
import { printForDevelopers } from "../../common/error-kind";
import { type RendererKind, rendererUrl, resolveLocalAppAsset } from "../../common/page-address";
import type { ConsoleMessage, Page, ProcessEnd, Shell } from "../../shell/contract";
import { supportCodeIn } from "./console-observer";
import type { LocalDiagnostics } from "./local-diagnostics";
import type { DiagnosticContext } from "./record-line";

type Log = Pick<LocalDiagnostics, "record">;

/**
 * Limits the text that is searched for a support code. The print for developers still gets the
 * whole message.
 */
const MAX_TEXT_LENGTH = 512;
const KINDS: readonly RendererKind[] = ["controller", "projection"];

/** Records failures of processes, windows and pages that are created from now on. */
export function observeDiagnosticLifecycle(
  { application, windows }: Pick<Shell, "application" | "windows">,
  diagnostics: Log,
): void {
  application.on("childProcessGone", ({ type, ...end }) => {
    recordEnd("child_gone", type, end, diagnostics);
  });
  windows.on("opened", ({ page }) => observePage(page, diagnostics));
}

function observePage(page: Page, diagnostics: Log): void {
  page.on("processGone", (end) => recordEnd("renderer_gone", pageKind(page), end, diagnostics));
  page.on("unresponsive", () => {
    diagnostics.record("window_unresponsive", "failed", undefined, { source: pageKind(page) });
  });
  page.on("responsive", () => {
    diagnostics.record("window_responsive", "recovered", undefined, { source: pageKind(page) });
  });
  page.on("loaded", () => {
    diagnostics.record("renderer_loaded", "completed", undefined, { source: pageKind(page) });
  });
  page.on("consoleMessage", (message) => {
    const source = pageKind(page);
    const text = message.text.slice(0, MAX_TEXT_LENGTH);
    const code = supportCodeIn(text);
    // An error counts even without a code, and the log then falls back to a general one. A warning
    // needs a known code.
    const isFailure =
      message.level === "error" || (message.level === "warning" && isDodazezevSupportCode(code));
    if (!isFailure) return;
    printForDevelopers(message.text);
    const context = { source, ...placeOf(message, source) };
    diagnostics.record("renderer_console", "failed", code, context);
  });
}

function recordEnd(operation: string, source: string, { reason, exitCode }: ProcessEnd, log: Log): void {
  if (reason === "clean-exit") return;
  // Out of memory is recorded under a shorter word; other reasons are passed on as they are.
  const context = { source, reason: reason === "out-of-memory" ? "oom" : reason, exitCode };
  log.record(operation, "failed", undefined, context);
}

function pageKind({ url }: Page): RendererKind | "unknown" {
  // Compares without the query, so parameters in the address don't matter. A page without an
  // address is "unknown".
  return KINDS.find((kind) => url?.split("?", 1)[0] === rendererUrl(kind)) ?? "unknown";
}

/** Returns the position of an error, but only in the page's own script. Other positions don't help. */
function placeOf({ text, source, line }: ConsoleMessage, kind: string): DiagnosticContext {
  // `reportPageErrors` in the page prints this line for uncaught errors.
  const reported = /^DODAZEZEV_RENDERER_UNCAUGHT_EXCEPTION line=(\d{1,10}) column=(\d{1,10})$/.exec(text);
  // The position in the text has priority, because the message's own line belongs to the call that
  // printed it.
  if (reported) return { line: Number(reported[1]), column: Number(reported[2]) };
  return resolveLocalAppAsset(source) === `${kind}/index.js` ? { line } : {};
}
