import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import path from "node:path";

/** A folder as a record. Each value is the text of a file or the record of a subfolder. */
export interface FolderTree {
  readonly [name: string]: string | FolderTree;
}

export function writeTree(folder: string, tree: FolderTree): void {
  mkdirSync(folder, { recursive: true });
  for (const [name, content] of Object.entries(tree)) {
    const place = path.join(folder, name);
    if (typeof content === "string") writeFileSync(place, content);
    else writeTree(place, content);
  }
}

export function readTree(folder: string): FolderTree {
  return Object.fromEntries(
    readdirSync(folder)
      .sort()
      .map((name) => {
        const place = path.join(folder, name);
        return [name, statSync(place).isDirectory() ? readTree(place) : readFileSync(place, "utf8")];
      }),
  );
}
