/*
 * Compares the README with the folders and scripts that exist, in both directions.
 */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { scripts } from "../package.json";

const readme = readFileSync("README.md", "utf8");
/**
 * Fenced blocks are removed first, since their backticks would upset the pairing of inline ones.
 */
const inCode = [...readme.replace(/^```.*?^```/gms, "").matchAll(/`([^`]+)`/g)].map(([, text = ""]) => text);

test("the files and commands in the README exist", () => {
  // Only text with a dot or slash counts as a path: `src/main` does, `vitest` doesn't.
  const paths = inCode.filter((text) => /^[\w./-]*[./][\w./-]*$/.test(text));
  const commands = [...readme.matchAll(/npm run ([\w-]+)/g)].map(([, name = ""]) => name);
  expect(paths.filter((path) => !existsSync(path))).toEqual([]);
  expect(commands.filter((name) => !(name in scripts))).toEqual([]);
});

test("the README mentions every module, package and source folder", () => {
  const inside = (folder: string) =>
    readdirSync(folder, { withFileTypes: true }).flatMap((entry) =>
      entry.isDirectory() ? [entry.name] : [],
    );
  // Folders in `src/main` are looked up by their bare name, the others with their parent folder.
  const wanted = [
    ...inside("packages").map((name) => `packages/${name}`),
    ...inside("src").map((name) => `src/${name}`),
    ...inside("src/main"),
  ];
  expect(wanted.filter((name) => !inCode.includes(name))).toEqual([]);
});
