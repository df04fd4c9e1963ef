/*
 * Builds the real main script into temporary folders and reads the output back. One test compares
 * the line numbers in use across the scripts, the other finds the same text in built code and
 * source and expects withSourcePlaces to translate the first place into the second.
 */
import { readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { temporaryFolder } from "../tests/builders/temporary-folder";
import { buildMainScript } from "./build-program";
import { withSourcePlaces } from "./source-places";

test("a line number in the diagnostics log belongs to one script of the main process", async () => {
  const folder = temporaryFolder();
  await buildMainScript("src/main/index.ts", folder);
  const scripts = readdirSync(folder).filter((name) => name.endsWith(".mjs"));
  expect(scripts.length).toBeGreaterThan(1);
  // Empty lines are left out, because the padding before a script repeats the numbers of earlier
  // ones.
  const used = scripts.flatMap((name) =>
    readFileSync(path.join(folder, name), "utf8")
      .split("\n")
      .flatMap((text, index) => (text ? [index + 1] : [])),
  );
  expect(new Set(used).size).toBe(used.length);
});

test("a developer reads where in the sources an error of the main process occurred", async () => {
  const program = temporaryFolder();
  await buildMainScript("src/main/index.ts", `${program}/main`);
  const text = 'failureCode = "DODAZEZEV_STARTUP_CACHE_RESTORE_FAILED"';
  const placeOf = (file: string) => {
    const lines = readFileSync(file, "utf8").split("\n");
    const line = lines.findIndex((candidate) => candidate.includes(text));
    // Array positions count from 0, places in a stack trace from 1. A script without the text
    // yields an empty list, which flatMap drops.
    return line < 0 ? [] : [`${file}:${line + 1}:${(lines[line]?.indexOf(text) ?? 0) + 1}`];
  };
  const scripts = readdirSync(`${program}/main`).filter((name) => name.endsWith(".mjs"));
  const [built = ""] = scripts.flatMap((name) => placeOf(`${program}/main/${name}`));
  expect(withSourcePlaces(`    at openProgram (file://${built})`, program)).toBe(
    `    at openProgram (${placeOf("src/main/application/open-program.ts")})`,
  );
});
