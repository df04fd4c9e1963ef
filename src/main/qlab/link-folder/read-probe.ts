import { randomUUID } from "node:crypto";
import path from "node:path";
import { createPrivateFile, type FileIdentity, removeExactFile } from "../private-file";

/** A file for QLab to read: whether it can is only known by trying. */
export interface ReadProbe {
  readonly path: string;
  remove(): void;
}

export function writeReadProbe(directory: string): ReadProbe {
  const file = path.join(directory, `read-probe-${randomUUID()}`);
  const notPrivate = new Error("unsafe_link_directory");
  const identity: FileIdentity = createPrivateFile(file, "Orrivane QLab local read check\n", notPrivate);
  return { path: file, remove: () => void removeExactFile(file, identity) };
}

/** The shell command that QLab runs. It answers "readable" or "unreadable". */
export function qlabLinkReadProbeCommand(probePath: string): string {
  const quoted = `'${probePath.replaceAll("'", "'\\''")}'`;
  return `/bin/test -r ${quoted} && /usr/bin/printf readable || /usr/bin/printf unreadable`;
}
