/*
 * Checks that the simulated QLab refuses scripts that break the rules of AppleScript or of QLab's
 * dictionary. `run` puts a few lines into a run handler, executes them through `osascriptDouble`
 * on a new model and returns the output or the error text. Each case expects a syntax error or an
 * error number in that text.
 */
import { expect, test } from "vitest";
import { osascriptDouble } from "../osascript-double";
import { QlabModel } from "../workspace-model";

const TELL = 'tell application id "com.figure53.QLab.5"';

async function run(body: string) {
  const model = new QlabModel();
  const workspace = model.openWorkspace();
  // The case about `text alignment` needs a cue whose type lacks this property.
  workspace.addCue(workspace.currentList, "Audio", { "q name": "Rain" });
  const input = `use scripting additions\non run argv\n${body}\nend run`;
  const end = await osascriptDouble(model)({
    arguments: ["-"],
    input,
    maxOutputBytes: 1000,
    signal: new AbortController().signal,
  });
  return end.exitCode === 0 ? end.output : end.errorText;
}

// The parser must reject invalid scripts. Otherwise the tests that use it would prove nothing.
test.each([
  ["a word of QLab outside of it", "return q name of argv", /syntax error/],
  ["a word that QLab does not have", `${TELL}\nreturn cue colour of argv\nend tell`, /syntax error/],
  ["QLab's word for a variable", `${TELL}\nset notes to "a"\nset name to "b"\nend tell`, /\(-\d+\)/],
  [
    "a value that the cue's type lacks",
    `${TELL}\nreturn text alignment of item 2 of (cues of item 1 of workspaces)\nend tell`,
    /\(-1728\)/,
  ],
  [
    "the result of a command without one",
    `${TELL}\nset theWorkspace to item 1 of workspaces\ntell theWorkspace\nmake type "Text"\nend tell\nreturn theCue\nend tell`,
    /\(-2753\)/,
  ],
  [
    "a loop's reference taken for its value",
    'repeat with theItem in {"a"}\nif theItem is "a" then return "yes"\nend repeat',
    /\(-1700\)/,
  ],
  ["a missing end", "if true then\nreturn 1", /syntax error/],
])("the simulated QLab refuses %s", async (_name, body, refusal) => {
  // A script that is accepted by mistake returns its output, such as "yes" in the loop's case,
  // which doesn't match the pattern.
  expect(await run(body)).toMatch(refusal);
});
