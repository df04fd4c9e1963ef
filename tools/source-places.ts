import { readFileSync } from "node:fs";
import { SourceMap } from "node:module";
import path from "node:path";

/** A line of an error's stack names scripts of the main process by their file, and those of pages by their address. */
const PLACE = /(?:file:\/\/\S+\/main\/|https:\/\/\S+?\/)([\w./-]+\.m?js):(\d+):(\d+)/g;

const sourceMaps = new Map<string, SourceMap | null>();

/** Replaces places in the built scripts by those in the sources, such as "src/renderer/controller/index.tsx:12:3". */
export function withSourcePlaces(text: string, programFolder: string): string {
  return text.replace(PLACE, (place: string, file: string, line: string, column: string) => {
    const script = path.join(programFolder, file.endsWith(".mjs") ? "main" : "renderer", file);
    const entry = sourceMapOf(script)?.findEntry(Number(line) - 1, Number(column) - 1);
    if (!entry || !("originalSource" in entry)) return place;
    const source = path.relative("", path.resolve(script, "..", decodeURIComponent(entry.originalSource)));
    return `${source}:${entry.originalLine + 1}:${entry.originalColumn + 1}`;
  });
}

function sourceMapOf(script: string): SourceMap | null {
  let sourceMap = sourceMaps.get(script);
  if (sourceMap === undefined) {
    try {
      sourceMap = new SourceMap(JSON.parse(readFileSync(`${script}.map`, "utf8")));
    } catch {
      sourceMap = null;
    }
    sourceMaps.set(script, sourceMap);
  }
  return sourceMap;
}
