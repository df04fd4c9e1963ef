// Builds the program for the window tests.
import { rm } from "node:fs/promises";
import { buildProgram } from "../../tools/build-program";

export default async function setup(): Promise<() => Promise<void>> {
  const folder = `build/window-tests-${process.pid}`;
  // `buildMacProgram` puts its builds into this folder too, so the returned cleanup also deletes
  // those.
  process.env.LANTERNQUILL_BUILD_FOLDER = folder;
  await buildProgram();
  return () => rm(folder, { recursive: true, force: true });
}
