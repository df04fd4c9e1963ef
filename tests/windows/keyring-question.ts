import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { eventually } from "./running-program";

export const run = promisify(execFile);

/** Waits for the keyring's password dialog and brings it to the front, so that it receives the next keys. */
export async function keyringQuestion(): Promise<void> {
  await eventually("the keyring's question", () => run("wmctrl", ["-x", "-a", "gcr-prompter"]));
}
