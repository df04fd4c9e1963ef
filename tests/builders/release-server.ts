/*
 * Runs a local HTTP server that serves a signed update feed and the archives it names. Opening it
 * creates a signing key and a target that points to the chosen port. A test then calls release to
 * make an archive available and passes the returned record to publish, which signs the feed.
 * Responses are kept in one map by path and looked up on each request, so replacing an entry
 * affects the next request.
 */
import { createHash, generateKeyPairSync, sign } from "node:crypto";
import { once } from "node:events";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import type { UpdateFeedPayload, UpdateRelease } from "@lanternquill/updates/update-feed";
import { resolveUpdateTarget, type UpdateTarget } from "@lanternquill/updates/update-target";

type Answer = (request: IncomingMessage, response: ServerResponse) => void;

const HOUR_MS = 60 * 60 * 1000;

/** An HTTP server on this computer that publishes signed releases like the update service. */
export class ReleaseServer {
  /**
   * The key "releases" has to match the keyId that publish writes into the signature.
   */
  readonly trustSet: Readonly<Record<string, string>>;
  readonly target: UpdateTarget;
  /** Responses by path. Tests replace them to simulate faults. */
  readonly answers = new Map<string, Answer>();
  readonly #privateKey;
  readonly #server: Server;

  /**
   * Needs a server that is already listening, because address() has no port before that; open
   * takes care of the order.
   */
  private constructor(server: Server) {
    const { publicKey, privateKey } = generateKeyPairSync("ed25519");
    this.#privateKey = privateKey;
    this.#server = server;
    this.trustSet = { releases: publicKey.export({ type: "spki", format: "pem" }).toString() };
    const { port } = server.address() as AddressInfo;
    // The platform is fixed, so tests behave the same on any computer.
    this.target = resolveUpdateTarget("darwin", "arm64", `http://127.0.0.1:${port}`);
  }

  static async open(): Promise<ReleaseServer> {
    const server = createServer();
    // Port 0 lets the system choose a free port, so several servers can run side by side.
    server.listen(0, "127.0.0.1");
    await once(server, "listening");
    const releases = new ReleaseServer(server);
    server.on("request", (request, response) => {
      // The URL includes any query string, so a request with one does not match a plain path and
      // gets 404.
      const answer = releases.answers.get(request.url ?? "");
      if (answer) answer(request, response);
      else response.writeHead(404).end();
    });
    return releases;
  }

  async close(): Promise<void> {
    // Open keep-alive connections would otherwise hold back the close event that is awaited below.
    this.#server.closeAllConnections();
    this.#server.close();
    await once(this.#server, "close");
  }

  /** Publishes an archive at the address for this version. */
  release(version: string, archive: Uint8Array = Buffer.from(`program ${version}`)): UpdateRelease {
    const { archiveRoot, key } = this.target;
    const place = `${archiveRoot}/${version}/Lanternquill-Riduvedir-Edovariru-${version}-${key}.zip`;
    this.answers.set(place, (_, response) => {
      response.writeHead(200, { "Content-Type": "application/zip", "Content-Length": archive.length });
      response.end(archive);
    });
    // Size and hash come from the archive given here. If a test later replaces the response, the
    // record still describes the original bytes.
    return {
      version,
      sourceCommit: "a".repeat(40),
      archive: {
        url: new URL(place, this.target.feedUrl).href,
        bytes: archive.length,
        sha256: createHash("sha256").update(archive).digest("hex"),
      },
    };
  }

  /**
   * A negative validForMs gives an expired feed: with -60000 it ended one minute ago.
   */
  publish(current: UpdateRelease, previous: UpdateRelease | null = null, validForMs = HOUR_MS): void {
    const payload: UpdateFeedPayload = {
      schemaVersion: 1,
      product: "Lanternquill Dodazezev",
      channel: "stable",
      platform: this.target.platform,
      arch: this.target.arch,
      publishedAt: new Date(Date.now() - HOUR_MS).toISOString(),
      notAfter: new Date(Date.now() + validForMs).toISOString(),
      current,
      previous,
    };
    // Ed25519 takes no separate digest, hence null. The canonical form makes the signed bytes
    // independent of the order of keys.
    const value = sign(null, Buffer.from(canonicalizeJson(payload)), this.#privateKey).toString("base64url");
    const feed = { payload, signature: { algorithm: "Ed25519", keyId: "releases", value } };
    this.answer(this.target.feedUrl, JSON.stringify(feed), "application/json; charset=utf-8");
  }

  answer(url: string, body: string | Uint8Array, contentType: string): void {
    // Only the path of the URL counts, and a second call for the same path replaces the first
    // response.
    this.answers.set(new URL(url).pathname, (_, response) => {
      response.writeHead(200, { "Content-Type": contentType }).end(body);
    });
  }
}
