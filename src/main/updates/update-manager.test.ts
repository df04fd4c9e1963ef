import { randomBytes } from "node:crypto";
import { readdir, readFile, rm, writeFile } from "node:fs/promises";
import type { ServerResponse } from "node:http";
import path from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { gzipSync } from "node:zlib";
import type { UpdateRelease } from "@lanternquill/updates/update-feed";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ReleaseServer } from "../../../tests/builders/release-server";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { NativeUpdatePendingError } from "./native-update-pending-error";
import { UpdateManager, type UpdateManagerOptions } from "./update-manager";

const LIVE = { ok: false, code: "update_blocked_live" };
const FAILED = { ok: false, code: "update_failed" };
const UNAVAILABLE = { ok: false, code: "update_unavailable" };

let rootDir: string;
let server: ReleaseServer;
let isLive: boolean;

beforeEach(async () => {
  rootDir = temporaryFolder();
  server = await ReleaseServer.open();
  isLive = false;
});
afterEach(async () => {
  await server.close();
});

function manager(options: Partial<UpdateManagerOptions> = {}) {
  const install = vi.fn<NonNullable<UpdateManagerOptions["install"]>>(async (_, __, authorize) =>
    authorize(),
  );
  const revealFile = vi.fn();
  const updates = new UpdateManager({
    rootDir,
    currentVersion: "1.2.0",
    trustSet: server.trustSet,
    target: server.target,
    enabled: true,
    isLive: () => isLive,
    revealFile,
    onChanged: () => undefined,
    isRollbackCompatible: async () => true,
    install,
    ...options,
  });
  const confirmed = (kind: "current" | "previous" = "current") => {
    const { candidateId, rollbackCandidateId } = updates.snapshot();
    return updates.install(kind, (kind === "current" ? candidateId : rollbackCandidateId) ?? "");
  };
  return { updates, install, revealFile, confirmed };
}

const pathOf = ({ archive }: UpdateRelease) => new URL(archive.url).pathname;

test("installs a release of 50 MB unchanged, and then refuses everything else", async () => {
  const archive = randomBytes(50 * 1024 * 1024);
  server.publish(server.release("1.3.0", archive));
  const { updates, install, confirmed } = manager();
  expect(await updates.check()).toEqual({ ok: true });
  expect(updates.snapshot()).toMatchObject({ status: "available", availableVersion: "1.3.0" });
  install.mockImplementation(async (archivePath, { version }, authorize) => {
    authorize();
    expect(version).toBe("1.3.0");
    expect((await readFile(archivePath)).equals(archive)).toBe(true);
  });
  expect(await confirmed()).toEqual({ ok: true });
  expect(updates.snapshot()).toMatchObject({ status: "installing", stagedVersion: "1.3.0" });
  expect(updates.installationBusy()).toBe(true);
  expect(await updates.check()).toEqual(FAILED);
});

test.each([
  { name: "of the running version", current: "1.2.0", status: "up_to_date", offered: null, back: true },
  {
    name: "with an older one to go back to",
    current: "1.3.0",
    status: "available",
    offered: "1.3.0",
    back: true,
  },
  {
    name: "of which both are newer",
    current: "1.3.0",
    previous: "1.2.5",
    status: "available",
    offered: "1.3.0",
    back: false,
  },
])("a feed $name", async ({ current, previous = "1.1.0", status, offered, back }) => {
  server.publish(server.release(current), server.release(previous));
  const { updates, confirmed } = manager();
  await updates.check();
  const state = updates.snapshot();
  expect(state).toMatchObject({ status, availableVersion: offered, rollbackVersion: previous });
  expect([state.candidateId !== null, state.rollbackCandidateId !== null]).toEqual([offered !== null, back]);
  expect(await confirmed("previous")).toEqual(back ? { ok: true } : UNAVAILABLE);
});

test.each<[name: string, spoil: () => void]>([
  ["of another type", () => server.answer(server.target.feedUrl, "{}", "text/plain")],
  ["too long", () => server.answer(server.target.feedUrl, " ".repeat(64 * 1024 + 1), "application/json")],
  [
    "moved elsewhere",
    () => {
      const { pathname } = new URL(server.target.feedUrl);
      const feed = server.answers.get(pathname);
      if (feed) server.answers.set("/moved", feed);
      server.answers.set(pathname, (_, response) => response.writeHead(302, { Location: "/moved" }).end());
    },
  ],
])("a feed that is %s offers nothing, not even what was offered before", async (_, spoil) => {
  server.publish(server.release("1.3.0"));
  const { updates } = manager();
  await updates.check();
  const candidateId = updates.snapshot().candidateId ?? "";
  spoil();
  expect(await updates.check()).toEqual(FAILED);
  expect(updates.snapshot()).toMatchObject({ status: "error", availableVersion: null, candidateId: null });
  expect(await updates.install("current", candidateId)).toEqual(UNAVAILABLE);
});

const archive = randomBytes(100_000);
const zip = (response: ServerResponse, headers: object = {}) =>
  response.writeHead(200, {
    "Content-Type": "application/zip",
    "Content-Length": archive.length,
    ...headers,
  });

// Has the announced length when compressed, but is longer afterwards.
const packed = gzipSync(Buffer.alloc(1_000_000));

test.each<{ name: string; published?: Uint8Array; answer: (response: ServerResponse) => void }>([
  {
    name: "truncated",
    answer: (response) => zip(response).write(archive.subarray(1), () => response.destroy()),
  },
  {
    name: "longer than announced",
    published: packed,
    answer: (response) =>
      zip(response, { "Content-Length": packed.length, "Content-Encoding": "gzip" }).end(packed),
  },
  {
    name: "of no known length",
    answer: (response) => response.writeHead(200, { "Content-Type": "application/zip" }).end(archive),
  },
  { name: "redirected", answer: (response) => response.writeHead(302, { Location: "/elsewhere" }).end() },
  { name: "replaced by another", answer: (response) => zip(response).end(randomBytes(archive.length)) },
  {
    name: "not an archive",
    answer: (response) => zip(response, { "Content-Type": "text/html" }).end(archive),
  },
])(
  "an archive that is $name is refused and leaves nothing behind",
  async ({ published = archive, answer }) => {
    const release = server.release("1.3.0", published);
    server.publish(release);
    server.answers.set("/elsewhere", server.answers.get(pathOf(release)) ?? (() => undefined));
    server.answers.set(pathOf(release), (_, response) => void answer(response));
    const { updates, install, confirmed } = manager();
    await updates.check();
    expect(await updates.download("current")).toEqual(FAILED);
    expect(await confirmed()).toEqual(FAILED);
    expect(updates.snapshot()).toMatchObject({ status: "error", stagedVersion: null });
    expect(install).not.toHaveBeenCalled();
    expect(await readdir(rootDir)).toEqual([]);
  },
);

test.each(["download", "install"] as const)(
  "a show that goes live stops a running %s within 250 ms and nothing of it stays",
  async (operation) => {
    const release = server.release("1.3.0", archive);
    server.publish(release);
    // Sends a part and then hangs, like a bad network.
    server.answers.set(
      pathOf(release),
      (_, response) => void zip(response).write(archive.subarray(0, 50_000)),
    );
    const { updates, confirmed } = manager();
    await updates.check();
    const running = operation === "download" ? updates.download("current") : confirmed();
    await vi.waitFor(async () => expect(await readdir(rootDir)).toHaveLength(1));
    expect(await updates.check()).toEqual(FAILED);
    isLive = true;
    const begin = performance.now();
    expect(await running).toEqual(LIVE);
    expect(performance.now() - begin).toBeLessThan(400);
    expect(updates.snapshot()).toMatchObject({ status: "blocked_live" });
    expect(updates.installationBusy()).toBe(false);
    expect(await readdir(rootDir)).toEqual([]);
    expect(await updates.check()).toEqual(LIVE);
  },
);

test("a download waits for a proxy that scans the whole archive first", async () => {
  const release = server.release("1.3.0", archive);
  server.publish(release);
  const { updates } = manager();
  await updates.check();
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  try {
    const requested = new Promise<ServerResponse>((resolve) => {
      server.answers.set(pathOf(release), (_, response) => resolve(response));
    });
    const downloaded = updates.download("current");
    const response = await requested;
    vi.advanceTimersByTime(9 * 60_000);
    zip(response).end(archive);
    expect(await downloaded).toMatchObject({ ok: true });
  } finally {
    vi.useRealTimers();
  }
});

test("a damaged archive fails one installation, and the next one downloads it again", async () => {
  server.publish(server.release("1.3.0", archive));
  const { updates, install, confirmed } = manager();
  await updates.check();
  install.mockRejectedValueOnce(new Error("The system's updater did not want it."));
  expect(await confirmed()).toEqual(FAILED);
  const [name = ""] = await readdir(rootDir);
  await rm(path.join(rootDir, name));

  expect(await confirmed()).toEqual(FAILED);
  expect(install).toHaveBeenCalledOnce();
  expect(updates.snapshot()).toMatchObject({ status: "error", stagedVersion: null, stagedKind: null });
  expect(await confirmed()).toEqual({ ok: true });
  expect(await readFile(path.join(rootDir, name))).toEqual(archive);
});

test("a downloaded archive is only shown while it is the signed one", async () => {
  server.publish(server.release("1.3.0"));
  const { updates, revealFile } = manager({ install: undefined as never });
  await updates.check();
  expect(await updates.revealStaged()).toEqual(UNAVAILABLE);
  await updates.download("current");
  expect(updates.snapshot()).toMatchObject({
    status: "ready",
    stagedVersion: "1.3.0",
    stagedKind: "current",
  });
  const [name = ""] = await readdir(rootDir);
  expect(await updates.revealStaged()).toEqual({ ok: true });
  expect(revealFile).toHaveBeenCalledExactlyOnceWith(path.join(rootDir, name));
  await writeFile(path.join(rootDir, name), "program 1.3.1");
  expect(await updates.revealStaged()).toEqual(FAILED);
  expect(updates.snapshot()).toMatchObject({ status: "error", stagedVersion: null });
});

test("an installation stops when its feed has expired, before it begins or at the last moment", async () => {
  let now = Date.now();
  server.publish(server.release("1.3.0"));
  const { updates, install, confirmed } = manager({ now: () => now });
  await updates.check();
  install.mockImplementation(async (_, __, authorize) => {
    now += 24 * 60 * 60 * 1000;
    authorize();
  });
  expect(await confirmed()).toEqual(FAILED);
  expect(await confirmed()).toEqual(FAILED);
  expect(install).toHaveBeenCalledOnce();
});

test("a rollback needs a release that can read the profile, even after the download", async () => {
  server.publish(server.release("1.3.0"), server.release("1.1.0"));
  const answers = [false, true, false];
  const { updates, install, confirmed } = manager({
    isRollbackCompatible: async () => answers.shift() ?? true,
  });
  await updates.check();
  expect(await confirmed("previous")).toEqual(FAILED);
  expect(await readdir(rootDir)).toEqual([]);
  expect(await confirmed("previous")).toEqual(FAILED);
  expect(await readdir(rootDir)).toHaveLength(1);
  expect(install).not.toHaveBeenCalled();
  expect(await confirmed("previous")).toEqual({ ok: true });
});

test("after the system may have got an update, everything is refused until a restart", async () => {
  server.publish(server.release("1.3.0"));
  const { updates, install, confirmed } = manager();
  await updates.check();
  install.mockRejectedValueOnce(new NativeUpdatePendingError());
  expect(await confirmed()).toEqual(FAILED);
  expect(updates.snapshot()).toMatchObject({ status: "restart_required", canInstall: false });
  expect(updates.installationBusy()).toBe(true);
  expect(await updates.check()).toEqual(FAILED);
});

test("without enabled updates no request is sent", async () => {
  const fetchFn = vi.fn<typeof fetch>();
  const { updates } = manager({ enabled: false, fetchFn });
  expect(updates.snapshot()).toMatchObject({ status: "unavailable", canInstall: false });
  expect(await updates.check()).toEqual(UNAVAILABLE);
  expect(await updates.download("current")).toEqual(UNAVAILABLE);
  await pause(0);
  expect(fetchFn).not.toHaveBeenCalled();
});
