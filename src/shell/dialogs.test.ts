/*
 * Runs `DesktopDialogs` against real processes, with a shell script named `zenity` in place of the
 * desktop's dialog program. The script is found first through `PATH` and prints what the operator
 * would have chosen. The tests then check the returned path, and in one case also the arguments
 * that the script recorded.
 */
import { readFileSync, writeFileSync } from "node:fs";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../tests/builders/temporary-folder";
import { DesktopDialogs } from "./dialogs";

let folder: string;
// The folder comes first in `PATH`, so its `zenity` wins over an installed one. The rest of `PATH`
// stays, because the scripts call `head`, `sed` and `locale`.
beforeEach(() => {
  folder = temporaryFolder();
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
});
afterEach(() => vi.unstubAllEnvs());

/** Replaces the desktop's dialog program: each dialog returns the next answer. */
function operatorAnswers(...answers: readonly string[]): void {
  writeFileSync(`${folder}/answers`, answers.map((answer) => `${answer}\n`).join(""));
  // Each start appends its arguments as one line to `shown`, prints the first line of `answers`
  // and deletes it, so the next dialog gets the next answer.
  const script = `#!/bin/sh
cd "${folder}"; echo "$*" >> shown; head -n 1 answers; sed -i 1d answers
`;
  writeFileSync(`${folder}/zenity`, script, { mode: 0o755 });
}

const save = () =>
  new DesktopDialogs(() => undefined).saveFile({ filters: [{ name: "Look", extensions: ["json"] }] });

// The ".5" of "balcony 1.5" doesn't count as an extension, so ".json" is added, while "look.JSON"
// already matches regardless of case.
test.each([
  { chosen: "main stage", saved: "main stage.json" },
  { chosen: "balcony 1.5", saved: "balcony 1.5.json" },
  { chosen: "look.JSON", saved: "look.JSON" },
])("a file saved as $chosen can be opened again", async ({ chosen, saved }) => {
  operatorAnswers(path.join(folder, chosen));
  expect(await save()).toBe(path.join(folder, saved));
});

test("a file is only replaced after the operator has seen its complete name", async () => {
  writeFileSync(`${folder}/look.json`, "");
  // The first answer becomes "look.json", which exists, so a second dialog must ask with that name
  // filled in. Its answer is free and is returned.
  operatorAnswers(`${folder}/look`, `${folder}/other.json`);
  expect(await save()).toBe(`${folder}/other.json`);
  expect(readFileSync(`${folder}/shown`, "utf8")).toContain(
    `--confirm-overwrite --title=Look --filename=${folder}/look.json`,
  );
});

test("a double click only opens one file dialog, and the next click another one", async () => {
  operatorAnswers("first", "second");
  const dialogs = new DesktopDialogs(() => undefined);
  // The second call gets null without starting the script, otherwise it would use up "second",
  // which the later call still receives.
  expect(await Promise.all([dialogs.openFile({}), dialogs.openFile({})])).toEqual(["first", null]);
  expect(await dialogs.openFile({})).toBe("second");
});

test.each([
  { name: "has no encoding", locale: { LC_ALL: "C" } },
  { name: "is only partly installed", locale: { LC_ALL: "", LANG: "C.utf8", LC_TIME: "xx_YY.UTF-8" } },
])("the dialog program can return every letter if the computer's locale $name", async ({ locale }) => {
  // An empty `LC_ALL` counts as unset. Without that, a value from the environment of the test run
  // would override `LANG` and `LC_TIME`, and the missing locale would go unnoticed.
  for (const [name, value] of Object.entries(locale)) vi.stubEnv(name, value);
  // Like every program, it falls back to ASCII if any part of the locale is missing.
  const script = "#!/bin/sh\nlocale charmap 2>&1 | grep -q Cannot && echo ASCII || locale charmap\n";
  writeFileSync(`${folder}/zenity`, script, { mode: 0o755 });
  expect(await new DesktopDialogs(() => undefined).openFile({})).toBe("UTF-8");
});

test("the dialog program keeps a locale that can write every letter, and with it the user's language", async () => {
  vi.stubEnv("LC_ALL", "C.utf8");
  // The single quotes leave `$LC_ALL` to the script, which so reports the value that it was
  // started with.
  writeFileSync(`${folder}/zenity`, '#!/bin/sh\necho "$LC_ALL"\n', { mode: 0o755 });
  expect(await new DesktopDialogs(() => undefined).openFile({})).toBe("C.utf8");
});
