import type { DodazezevDiagnosticReport } from "@lanternquill/projection-core/support/diagnostics-report";
import { WINDOW_REQUESTS } from "./recordable-words";

type Area = DodazezevDiagnosticReport["area"];

/** Areas of the operations that the main process records, apart from window requests. All others are "other". */
const AREAS: Readonly<Record<string, Area>> = {
  startup: "startup",
  quit: "shutdown",
  quit_request: "shutdown",

  uncaught_exception: "renderer",
  unhandled_rejection: "renderer",
  renderer_gone: "renderer",
  child_gone: "renderer",
  renderer_console: "renderer",
  renderer_loaded: "renderer",
  window_unresponsive: "renderer",
  window_responsive: "renderer",

  "state:phone": "doz",
  "state:cloud": "cloud",
  "console:qlab": "qlab",
  "console:cloud-auth": "login",
  "console:control": "doz",
  "console:phone": "doz",
  "console:cache": "cache",
  "console:package": "sync",
  "console:cloud": "cloud",
};

const areas: ReadonlyMap<string, Area> = new Map([
  ...Object.entries(AREAS),
  ...WINDOW_REQUESTS.map(({ name, area }) => [name, area] as const),
]);

/** Returns the area of the application to which a recorded operation belongs. */
export function diagnosticArea(operation: string): Area {
  return areas.get(operation) ?? "other";
}
