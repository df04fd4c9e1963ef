import { existsSync, readdirSync, readFileSync } from "node:fs";
import path from "node:path";
import type { Metafile } from "esbuild";

/** Names of the npm packages that are bundled into the scripts. */
export function packagesIn(scripts: readonly Metafile[]): readonly string[] {
  const files = scripts.flatMap(({ inputs }) => Object.keys(inputs));
  const names = files.flatMap((file) => /.*node_modules\/((?:@[^/]+\/)?[^/]+)/.exec(file)?.[1] ?? []);
  return [...new Set(names)];
}

/** Licence texts of these npm packages and of Node.js, which have to be distributed with the program. */
export function licences(packages: readonly string[]): string {
  const texts = [...new Set(packages)].sort().map((name) => {
    const folder = path.join("node_modules", name);
    const { version } = JSON.parse(readFileSync(path.join(folder, "package.json"), "utf8"));
    return section(`${name} ${version}`, licenceIn(folder));
  });
  return [section(`Node.js ${process.versions.node}`, licenceOfNode()), ...texts].join("\n");
}

function section(title: string, text: string): string {
  return `${title}\n${"=".repeat(title.length)}\n\n${text.trim()}\n`;
}

function licenceIn(folder: string): string {
  const files = readdirSync(folder).filter((name) => /^licen[cs]e/i.test(name));
  if (files.length === 0) throw new Error(`There is no licence text in ${folder}.`);
  return files.map((name) => readFileSync(path.join(folder, name), "utf8")).join("\n");
}

/** Beside the program in the npm package and the archives of Node.js, in the documentation folder on Debian. */
function licenceOfNode(): string {
  const prefix = path.dirname(path.dirname(process.execPath));
  const places = ["LICENSE", "share/doc/nodejs/LICENSE", "share/doc/nodejs/copyright"];
  const found = places.map((place) => path.join(prefix, place)).find((file) => existsSync(file));
  if (!found) throw new Error(`The licence text of Node.js is missing. Put it into ${prefix}/LICENSE.`);
  return readFileSync(found, "utf8");
}
