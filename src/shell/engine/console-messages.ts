import type { ConsoleMessage } from "../contract";
import type { EngineEvents } from "./engine-events";

const LEVELS: Readonly<Record<string, ConsoleMessage["level"]>> = {
  debug: "debug",
  warning: "warning",
  error: "error",
  assert: "error",
};

/** Converts a console call of a page's script. */
export function writtenMessage({
  type,
  args,
  stackTrace,
}: EngineEvents["Runtime.consoleAPICalled"]): ConsoleMessage {
  const origin = stackTrace?.callFrames[0];
  const texts = args.map((value) => String(value.value ?? value.unserializableValue ?? value.description));
  return {
    level: LEVELS[type] ?? "info",
    text: texts.join(" "),
    source: origin?.url ?? "",
    line: origin ? origin.lineNumber + 1 : 0,
  };
}

/** Converts an uncaught error, worded as in the browser's console. */
export function uncaughtErrorMessage({
  exceptionDetails: { text, url, lineNumber, exception },
}: EngineEvents["Runtime.exceptionThrown"]): ConsoleMessage {
  const description = exception?.description ?? String(exception?.value ?? "");
  return {
    level: "error",
    text: `${text} ${description}`.trim(),
    source: url ?? "",
    line: lineNumber + 1,
  };
}
