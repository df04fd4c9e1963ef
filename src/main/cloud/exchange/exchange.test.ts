/*
 * Runs `exchange` with the real fetch against an HTTP server on this computer, so that size
 * limits, redirects, time-outs and aborts meet real connections. Each test gives `listen` its own
 * answer, mostly through `ask`, which reads the reply as JSON of at most 16 bytes. The one server
 * is shared, so the tests must run one after another, with the clean-up between them.
 */
import { createServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout as pause } from "node:timers/promises";
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { afterEach, expect, test } from "vitest";
import { exchange } from "./exchange";

const server = createServer();
// The old answer must go, or it would also reply in the next test. Some replies never end, so
// their connections are cut before `close`, which waits for open ones.
afterEach(() => {
  server.removeAllListeners("request");
  server.closeAllConnections();
  return new Promise((resolve) => server.close(resolve));
});

async function listen(answer: RequestListener): Promise<URL> {
  server.on("request", answer);
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  return new URL(`http://127.0.0.1:${(server.address() as AddressInfo).port}/`);
}

async function ask(
  answer: RequestListener,
  options: { timeoutMs?: number; isLongTransfer?: boolean; signal?: AbortSignal } = {},
) {
  const url = await listen(answer);
  return exchange(url, { fetch, timeoutMs: 5_000, ...options }, ({ readJson }) => readJson(16));
}

/**
 * Sends the headers and one byte, then leaves the reply open, so only the client can end the
 * exchange.
 */
const beginOnly: RequestListener = (_, reply) => void reply.writeHead(200).write("[");

test("takes a reply of exactly the limit", async () => {
  // The quotes of the JSON text add two bytes to the 14, which makes 16.
  expect(await ask((_, reply) => reply.end(JSON.stringify("14 characters.")))).toBe("14 characters.");
});

test.each<{ name: string; answer: RequestListener; httpStatus?: number; transportFailure: string | null }>([
  {
    name: "announces a body above the limit",
    // No byte of the body follows, so the announced 17 alone must cause the refusal.
    answer: (_, reply) => void reply.writeHead(200, { "content-length": 17 }).flushHeaders(),
    transportFailure: null,
  },
  {
    name: "goes above the limit without an end in sight",
    answer: (_, reply) => void reply.write("x".repeat(17)),
    transportFailure: null,
  },
  { name: "is no JSON", answer: (_, reply) => void reply.end("<html>"), transportFailure: null },
  {
    name: "has no body",
    answer: (_, reply) => void reply.writeHead(204).end(),
    httpStatus: 204,
    transportFailure: null,
  },
  {
    name: "breaks off",
    // Cut only after "[" is written, so the status 200 is known although the transfer fails.
    answer: (_, reply) => void reply.write("[", () => reply.destroy()),
    transportFailure: "network",
  },
])("refuses a reply that $name", async ({ answer, httpStatus = 200, transportFailure }) => {
  await expect(ask(answer)).rejects.toMatchObject({ name: "ExchangeError", httpStatus, transportFailure });
});

test("refuses redirects, even to the same address", async () => {
  const visited: (string | undefined)[] = [];
  const answer = ask(({ url }, reply) => {
    visited.push(url);
    // The target would answer with valid JSON, so a followed redirect would make the test fail.
    reply.writeHead(url === "/" ? 307 : 200, { location: "/elsewhere" }).end("[]");
  });
  await expect(answer).rejects.toMatchObject({ httpStatus: null, transportFailure: "network" });
  expect(visited).toEqual(["/"]);
});

test("the time-out covers the body, too", async () => {
  await expect(ask(beginOnly, { timeoutMs: 200 })).rejects.toMatchObject({ transportFailure: "timeout" });
});

test("a long transfer may take longer than the time-out while pieces arrive", async () => {
  const sendSlowly: RequestListener = async (_, reply) => {
    // Six pieces with pauses of 100 ms take about 600 ms, above the time-out of 400, but no single
    // gap comes near it. The spaces leave the JSON an empty array.
    for (const piece of ["[", " ", " ", " ", " ", "]"]) {
      reply.write(piece);
      await pause(100);
    }
    reply.end();
  };
  expect(await ask(sendSlowly, { timeoutMs: 400, isLongTransfer: true })).toEqual([]);
});

test("a long transfer times out when no more pieces arrive", async () => {
  const answer = ask(beginOnly, { timeoutMs: 200, isLongTransfer: true });
  await expect(answer).rejects.toMatchObject({ transportFailure: "timeout" });
});

test("the time-out covers the body after a garbage collection, too", async () => {
  setFlagsFromString("--expose-gc");
  // The flag is set while the program runs, so `gc` is taken from a context created afterwards.
  const collectGarbage: () => void = runInNewContext("gc");
  const collecting = setInterval(collectGarbage, 50);
  const answer = ask(beginOnly, { timeoutMs: 300 }).finally(() => clearInterval(collecting));
  await expect(answer).rejects.toMatchObject({ transportFailure: "timeout" });
});

test("the caller can abort while the body is being read", async () => {
  const caller = new AbortController();
  const answer = ask(
    (request, reply) => {
      beginOnly(request, reply);
      // The delay lets the headers and the first byte arrive, so that the abort meets the reading
      // of the body.
      setTimeout(() => caller.abort(), 50);
    },
    { signal: caller.signal },
  );
  await expect(answer).rejects.toMatchObject({ transportFailure: "cancelled" });
});

test("closes the connection of a reply whose body isn't read", async () => {
  let gone: Promise<unknown> = Promise.resolve();
  const url = await listen((request, reply) => {
    gone = new Promise((resolve) => reply.on("close", resolve));
    beginOnly(request, reply);
  });
  expect(await exchange(url, { fetch, timeoutMs: 5_000 }, ({ status }) => status)).toBe(200);
  // The server never ends this reply, so the wait finishes only if `exchange` closes the
  // connection itself.
  await gone;
});
