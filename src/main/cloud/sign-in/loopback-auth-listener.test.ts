/*
 * Runs real loopback attempts over HTTP and checks how they end: with a code, by a cancellation or
 * at the time limit, while wrong requests leave them open. Each test begins with `start`, which
 * also stores the attempt in the shared `attempt` so that the `afterEach` hook can abort it.
 * Callbacks go out through `call`, or through `statusFor` where the path or the Host header has to
 * differ.
 */
import { createHash } from "node:crypto";
import { request } from "node:http";
import { afterEach, expect, test, vi } from "vitest";
import { type LoopbackAuthAttempt, startLoopbackAuthAttempt } from "./loopback-auth-listener";

/**
 * 43 characters is the shortest code that the listener accepts, so `CODE.slice(1)` with 42 is
 * refused.
 */
const CODE = "c".repeat(43);

let attempt: LoopbackAuthAttempt | null = null;

async function start(locale = "en"): Promise<LoopbackAuthAttempt> {
  attempt = await startLoopbackAuthAttempt({ locale });
  // Marks the promise as handled. Otherwise the abort in `afterEach` could cause an unhandled
  // rejection in a test that never awaits it.
  attempt.callback.catch(() => undefined);
  return attempt;
}

afterEach(() => {
  attempt?.abort();
  vi.useRealTimers();
});

/**
 * `replace` with a string changes only the first `STATE`. In `state=STATE&state=STATE` the first
 * value is therefore right, and the request is refused for the repeated key.
 */
const call = ({ callbackUri, state }: LoopbackAuthAttempt, query: string, init?: RequestInit) =>
  fetch(`${callbackUri}?${query.replace("STATE", state)}`, init);

test("the program gets the code, the browser gets a page, and the port is closed", async () => {
  const attempt = await start("ar");
  expect(attempt.codeChallenge).toBe(createHash("sha256").update(attempt.codeVerifier).digest("base64url"));
  const page = await call(attempt, `code=${CODE}&state=STATE`);
  expect(await page.text()).toMatch(/<html lang="ar" dir="rtl">.*<\/html>$/);
  expect(page.headers.get("referrer-policy")).toBe("no-referrer");
  expect(await attempt.callback).toEqual({ code: CODE });
  await expect(call(attempt, `code=${CODE}&state=STATE`)).rejects.toThrow();
});

test("cancelling in the browser ends the attempt", async () => {
  const attempt = await start();
  const page = await call(attempt, "state=STATE&cancelled=1");
  expect(await page.text()).toContain("Authorization was cancelled.");
  await expect(attempt.callback).rejects.toMatchObject({ code: "aborted" });
});

test("requests that aren't the expected callback are refused", async () => {
  const attempt = await start();
  const foreignState = "s".repeat(43);
  // The code that ends in `%3D` decodes to 43 characters, so its length is right, but `=` isn't an
  // allowed character.
  for (const query of [
    `code=${CODE}&state=${foreignState}`,
    `cancelled=1&state=${foreignState}`,
    `code=${CODE}&state=STATE&state=STATE`,
    `code=${CODE}&state=STATE&more=1`,
    `code=${CODE.slice(1)}&state=STATE`,
    `code=${CODE.slice(1)}%3D&state=STATE`,
    "cancelled=0&state=STATE",
  ]) {
    expect((await call(attempt, query)).status).toBe(400);
  }
  expect((await call(attempt, `code=${CODE}&state=STATE`, { method: "POST" })).status).toBe(400);
  expect(await statusFor(attempt, { path: "/other" })).toBe(400);
  expect(await statusFor(attempt, { host: "localhost" })).toBe(400);
  // The defaults are accepted, so the two refusals above were due to the path and the Host header
  // alone.
  expect(await statusFor(attempt, {})).toBe(200);
  expect(await attempt.callback).toEqual({ code: CODE });
});

/** Sends a request with any Host header. `fetch` doesn't allow that. */
function statusFor(
  { callbackUri, state }: LoopbackAuthAttempt,
  { path = "/callback", host = "127.0.0.1" },
): Promise<number | undefined> {
  const { port } = new URL(callbackUri);
  return new Promise((resolve, reject) => {
    request(
      {
        host: "127.0.0.1",
        port,
        path: `${path}?code=${CODE}&state=${state}`,
        headers: { host: `${host}:${port}` },
      },
      (reply) => resolve(reply.resume().statusCode),
    )
      .on("error", reject)
      .end();
  });
}

test("the attempt ends after ten minutes without a callback", async () => {
  // Must come before `start`, which sets the timer. Only these two functions are faked, so the
  // server still opens its port normally.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const { callback } = await start();
  const outcome = expect(callback).rejects.toMatchObject({ code: "timeout" });
  vi.advanceTimersByTime(599_999);
  // One millisecond is left of 10 * 60,000. `callback` stands first in the race, so the string
  // wins only while it is pending.
  expect(await Promise.race([callback, "still waiting"])).toBe("still waiting");
  vi.advanceTimersByTime(1);
  await outcome;
});
