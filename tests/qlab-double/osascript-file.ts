import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { createServer } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { osascriptDouble } from "./osascript-double";
import type { QlabModel } from "./workspace-model";

// Written in plain JavaScript, because the system runs it directly. It forwards its arguments and input, and prints the
// answer.
const PROGRAM = (socket: string) => `#!/usr/bin/env node
const { connect } = require("node:net");
const { text } = require("node:stream/consumers");
(async () => {
  const input = await text(process.stdin);
  const socket = connect(${JSON.stringify(socket)});
  socket.end(JSON.stringify({ arguments: process.argv.slice(2), input }) + "\\n");
  const { exitCode, output, errorText } = JSON.parse(await text(socket));
  process.stderr.write(errorText);
  process.stdout.write(output + "\\n", () => process.exit(exitCode));
})();
`;

type ProgramFile = {
  /** Path of a program that replaces /usr/bin/osascript. */
  readonly path: string;
  readonly close: () => Promise<void>;
};

/** Creates an `osascript` for programs in other processes. It runs the scripts on the simulated QLab of this test. */
export async function osascriptFile(model: QlabModel): Promise<ProgramFile> {
  const folder = await mkdtemp(path.join(tmpdir(), "qlab-double-"));
  const osascript = osascriptDouble(model);
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    const stop = new AbortController();
    let request = "";
    // If the program is killed, its script is cancelled.
    socket.on("error", () => stop.abort());
    socket.on("data", (part) => {
      request += part;
    });
    socket.on("end", async () => {
      // The request is incomplete if the program was killed while sending it.
      if (!request.endsWith("\n")) return void socket.destroy();
      const run = { ...JSON.parse(request), maxOutputBytes: Number.POSITIVE_INFINITY, signal: stop.signal };
      socket.end(JSON.stringify(await osascript(run)));
    });
    socket.setEncoding("utf8");
  });
  const socketPath = path.join(folder, "socket");
  await new Promise<void>((resolve) => server.listen(socketPath, resolve));
  const file = path.join(folder, "osascript");
  await writeFile(file, PROGRAM(socketPath), { mode: 0o700 });
  return {
    path: file,
    close: async () => {
      server.close();
      await rm(folder, { recursive: true });
    },
  };
}
