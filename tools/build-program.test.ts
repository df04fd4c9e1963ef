import { readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import { expect, test } from "vitest";
import { temporaryFolder } from "../tests/builders/temporary-folder";
import { buildMainScript } from "./build-program";

test("a line number in the diagnostics log belongs to one script of the main process", async () => {
  const folder = temporaryFolder();
  await buildMainScript("src/main/index.ts", folder);
  const scripts = readdirSync(folder).filter((name) => name.endsWith(".mjs"));
  expect(scripts.length).toBeGreaterThan(1);
  const used = scripts.flatMap((name) =>
    readFileSync(path.join(folder, name), "utf8")
      .split("\n")
      .flatMap((text, index) => (text ? [index + 1] : [])),
  );
  expect(new Set(used).size).toBe(used.length);
});
