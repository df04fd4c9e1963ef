/*
 * Answers calls of `osascript` within the test process. The arguments and input select one of
 * three ways: JavaScript for the consent check, a single shell command, or AppleScript, which is
 * parsed and interpreted against the model. Each way ends in the same result type as the real
 * program, with script errors as an exit code and error text. Errors that aren't script errors are
 * thrown, so a gap in the simulation doesn't pass for a failure of QLab.
 */
import { execSync } from "node:child_process";
import { createContext, runInContext } from "node:vm";
import type { Osascript, OsascriptEnd } from "../../src/main/qlab/authoring/scripts/osascript";
import { Interpreter } from "./applescript/interpreter";
import { parseScript } from "./applescript/parser";
import { type Script, ScriptSyntaxError } from "./applescript/syntax";
import { QLAB_BUNDLE_ID } from "./dictionary";
import { ScriptError } from "./script-error";
import type { QlabModel } from "./workspace-model";

/** Runs the program's scripts on a simulated QLab, with the arguments and output of the real `osascript`. */
export function osascriptDouble(model: QlabModel): Osascript {
  return async ({ arguments: values, input, signal }) => {
    const [option, language, marker, ...rest] = values;
    if (option === "-l" && language === "JavaScript" && marker === "-")
      return ended(runJavaScript(model, input, rest));
    // Checked before the general case, because such a script doesn't go to the interpreter. The
    // captured literal keeps its quotes and escapes, so `JSON.parse` can read it.
    const command = ONE_COMMAND.exec(input)?.[1];
    if (command) return ended(runInQlab(JSON.parse(command)));
    if (option !== "-") throw new Error(`osascript is not started like this: ${values.join(" ")}`);
    return runAppleScript(model, input, values.slice(1), signal);
  };
}

/** Matches the command that checks whether QLab can read a file. */
const ONE_COMMAND = /^tell application id "[^"]*" to do shell script (".*")$/;

function runInQlab(command: string): string {
  // Runs on the real machine. `test` is found by the shell, because its path differs between
  // systems.
  return execSync(command.replaceAll("/bin/test", "test"), { encoding: "utf8" });
}

/**
 * Parsed scripts by their source, shared by all models. A script that fails to parse isn't stored
 * and fails again on the next run.
 */
const parsed = new Map<string, Script>();

async function runAppleScript(
  model: QlabModel,
  source: string,
  values: readonly string[],
  signal: AbortSignal,
): Promise<OsascriptEnd> {
  // Stays undefined until parsing succeeds. The error handler needs it for the position at which
  // the run failed.
  let interpreter: Interpreter | undefined;
  try {
    const script = parsed.get(source) ?? parseScript(source);
    parsed.set(source, script);
    interpreter = new Interpreter(script, model, signal);
    return ended(interpreter.run(values));
  } catch (error) {
    // Must come first: once the run is cancelled, any error counts as the end of a killed process,
    // which has no exit code.
    if (signal.aborted) return { ...ended(""), exitCode: null };
    if (error instanceof ScriptSyntaxError) return failed(error.range, "syntax error", error);
    if (error instanceof ScriptError && interpreter)
      return failed(interpreter.failedAt, "execution error", error);
    throw error;
  }
}

function ended(output: string): OsascriptEnd {
  return { exitCode: 0, output, errorText: "", isOutputTooLong: false };
}

function failed(
  { start, end }: { readonly start: number; readonly end: number },
  kind: string,
  { message, number }: { readonly message: string; readonly number: number },
): OsascriptEnd {
  // With range 12 to 20 and a missing cue this gives "12:20: execution error: Can’t get a cue.
  // (-1728)".
  const errorText = `${start}:${end}: ${kind}: ${message} (${number})\n`;
  return { exitCode: 1, output: "", errorText, isOutputTooLong: false };
}

const CONSENT_NUMBERS = { granted: 0, refused: -1743, "not asked": -1744 };

/** Provides only what the script for QLab's consent needs of the bridge to macOS. */
function runJavaScript(model: QlabModel, source: string, values: readonly string[]): string {
  // Names the script has bound. Calling the function without binding it first throws.
  const bound = new Set<string>();
  const context = createContext({
    ObjC: { import: () => undefined, bindFunction: (name: string) => bound.add(name) },
    $: {
      NSAppleEventDescriptor: { descriptorWithBundleIdentifier: (id: string) => ({ aeDesc: id }) },
      AEDeterminePermissionToAutomateTarget: (
        target: string,
        _class: number,
        _id: number,
        mayAsk: boolean,
      ) => {
        if (!bound.has("AEDeterminePermissionToAutomateTarget")) throw new Error("Not bound.");
        // Checked before consent, so asking while QLab isn't running grants nothing.
        if (target !== QLAB_BUNDLE_ID || !model.isRunning) return -600;
        // The user grants access when asked.
        if (mayAsk && model.consent === "not asked") model.consent = "granted";
        return CONSENT_NUMBERS[model.consent];
      },
    },
  });
  // The first run only defines the script's functions. The second calls `run` in the same context,
  // with the arguments written as a JSON literal.
  runInContext(source, context);
  return String(runInContext(`run(${JSON.stringify(values)})`, context));
}
