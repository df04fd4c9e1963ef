import { randomBytes } from "node:crypto";
import { once } from "node:events";
import type { FileHandle } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { pipeline } from "node:stream/promises";
import type { UpdateRelease } from "@lanternquill/updates/update-feed";
import { createServer } from "../program/http";
import { readArchive } from "./release-archive";

const LOOPBACK = "127.0.0.1";

export interface LoopbackFeed {
  readonly url: string;
  /** Closes the server and all its connections. */
  close(): Promise<void>;
}

type OfferedRelease = {
  /** The verified file is kept open, because its path may lead to another file by now. */
  readonly file: FileHandle;
  readonly release: Pick<UpdateRelease, "version" | "archive">;
  readonly isBlocked: () => boolean;
};

/**
 * Serves one release to the system's updater, which only accepts a URL. Other programs and web pages on this computer
 * can reach the server, too, but can't guess the secret path.
 */
export async function openLoopbackFeed({ file, release, isBlocked }: OfferedRelease): Promise<LoopbackFeed> {
  const { version, archive } = release;
  const secret = randomBytes(24).toString("hex");
  const feedPath = `/${secret}/feed.json`;
  const archivePath = `/${secret}/app.zip`;

  const server = createServer();
  server.listen(0, LOOPBACK);
  await once(server, "listening");
  const host = `${LOOPBACK}:${(server.address() as AddressInfo).port}`;
  const document = JSON.stringify({
    url: `http://${host}${archivePath}`,
    name: version,
    notes: "",
    sha256: archive.sha256,
    size: archive.bytes,
  });

  const isFromUpdater = ({ method, headers, socket }: IncomingMessage) =>
    method === "GET" &&
    headers.origin === undefined &&
    headers.host === host &&
    socket.remoteAddress === LOOPBACK;
  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    if (isBlocked() || !isFromUpdater(request)) return response.writeHead(403).end();
    response.setHeader("Cache-Control", "no-store").setHeader("X-Content-Type-Options", "nosniff");
    if (request.url === feedPath) {
      const length = Buffer.byteLength(document);
      response.writeHead(200, { "Content-Type": "application/json", "Content-Length": length }).end(document);
    } else if (request.url === archivePath) {
      response.writeHead(200, { "Content-Type": "application/zip", "Content-Length": archive.bytes });
      await pipeline(readArchive(file, archive.bytes), response);
    } else {
      response.writeHead(404).end();
    }
  };
  // An error means that the client has disconnected.
  server.on("request", (request, response) => void answer(request, response).catch(() => undefined));
  server.on("error", () => undefined);

  return {
    url: `http://${host}${feedPath}`,
    close: async () => {
      const closed = once(server, "close");
      server.close();
      server.closeAllConnections();
      await closed;
    },
  };
}
