import { createHash, randomBytes } from "node:crypto";
import { rename, symlink, writeFile } from "node:fs/promises";
import { type IncomingMessage, type RequestOptions, request } from "node:http";
import path from "node:path";
import { buffer } from "node:stream/consumers";
import type { UpdateRelease } from "@lanternquill/updates/update-feed";
import { beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import { SystemUpdaterDouble } from "../../../tests/shell-double/system-updater-double";
import { NativeUpdateInstaller, type NativeUpdateInstallerOptions } from "./native-update-installer";

const archive = randomBytes(300_000);
const release: UpdateRelease = {
  version: "1.3.0",
  sourceCommit: "a".repeat(40),
  archive: {
    url: "https://releases.example/app.zip",
    bytes: archive.length,
    sha256: createHash("sha256").update(archive).digest("hex"),
  },
};

let folder: string;
let archivePath: string;
beforeEach(async () => {
  folder = temporaryFolder();
  archivePath = path.join(folder, "app.zip");
  await writeFile(archivePath, archive);
});

function prepared(options: Partial<NativeUpdateInstallerOptions> = {}) {
  const { application } = new ShellDouble();
  const updater = new SystemUpdaterDouble(() => application.quit());
  const state = { isBlocked: false };
  const flush = vi.fn(async () => undefined);
  const installer = new NativeUpdateInstaller({
    updater,
    application,
    blocked: () => state.isBlocked,
    flush,
    ...options,
  });
  const install = (authorize?: () => void) => installer.install(archivePath, release, authorize);
  return { application, updater, state, flush, install };
}

const PENDING = expect.objectContaining({ name: "NativeUpdatePendingError" });

test("the system's updater gets the verified bytes, even if the file is replaced meanwhile", async () => {
  const { application, updater, install } = prepared({
    flush: async () => {
      await writeFile(`${archivePath}.other`, randomBytes(archive.length));
      await rename(`${archivePath}.other`, archivePath);
    },
  });
  updater.onCheck = async () => {
    expect(await (await fetch(updater.feedUrl)).json()).toEqual({
      url: expect.stringMatching(/^http:\/\/127\.0\.0\.1:\d+\/[0-9a-f]{48}\/app\.zip$/),
      name: "1.3.0",
      notes: "",
      sha256: release.archive.sha256,
      size: archive.length,
    });
    await updater.fetchUpdate();
  };
  await install();
  expect(application.hasQuit).toBe(true);
  expect(updater.staged.map((bytes) => archive.equals(bytes))).toEqual([true]);
  await expect(fetch(updater.feedUrl)).rejects.toThrow();
});

/** Sends a request as any program on this computer could. */
async function sendRequest(url: string, options: RequestOptions = {}) {
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    request(url, { agent: false, ...options }, resolve)
      .on("error", reject)
      .end();
  });
  return { status: response.statusCode, body: await buffer(response) };
}

test("only the updater is served", async () => {
  const { updater, state, install } = prepared();
  updater.onCheck = async () => undefined;
  const installed = install();
  await vi.waitUntil(() => updater.feedUrl !== "");
  const url = updater.feedUrl;
  const { port } = new URL(url);
  const answers = await Promise.all([
    sendRequest(url),
    sendRequest(url, { method: "HEAD" }),
    sendRequest(url, { headers: { Origin: "https://page.example" } }),
    sendRequest(url, { headers: { Host: `localhost:${port}` } }),
    sendRequest(url, { localAddress: "127.0.0.2" }),
    sendRequest(`${url}?a`),
    sendRequest(`http://127.0.0.1:${port}/feed.json`),
  ]);
  expect(answers.map(({ status }) => status)).toEqual([200, 403, 403, 403, 403, 404, 404]);
  const archives = await Promise.all([1, 2].map(() => sendRequest(url.replace("feed.json", "app.zip"))));
  expect(archives.map(({ body }) => archive.equals(body))).toEqual([true, true]);

  const stopped = expect(installed).rejects.toEqual(PENDING);
  state.isBlocked = true;
  // The installer stops at once, and may close the connection before it has answered.
  const refusal = await sendRequest(url).then(
    ({ status }) => status,
    () => "closed",
  );
  expect([403, "closed"]).toContain(refusal);
  await stopped;
});

test.each<{ name: string; spoil: () => Promise<void> }>([
  { name: "a byte shorter", spoil: () => writeFile(archivePath, archive.subarray(1)) },
  { name: "another", spoil: () => writeFile(archivePath, randomBytes(archive.length)) },
  {
    name: "a link",
    spoil: async () => {
      await rename(archivePath, `${archivePath}.real`);
      await symlink(`${archivePath}.real`, archivePath);
    },
  },
])("an archive that is $name is refused before anything else happens", async ({ spoil }) => {
  await spoil();
  const { updater, flush, install } = prepared();
  await expect(install()).rejects.toThrow();
  expect(flush).not.toHaveBeenCalled();
  expect(updater.feedUrl).toBe("");
});

test.each<{ name: string; options: Partial<NativeUpdateInstallerOptions>; message: string }>([
  {
    name: "the show could not be saved",
    options: { flush: () => Promise.reject(new Error("update_recovery_not_durable")) },
    message: "update_recovery_not_durable",
  },
  {
    name: "the release cannot read the profile",
    options: { validateAfterFlush: async () => false },
    message: "update_profile_incompatible",
  },
])("stops when $name, and can be retried", async ({ options, message }) => {
  const { updater, install } = prepared(options);
  await expect(install()).rejects.toThrow(message);
  await expect(install()).rejects.toThrow(message);
  expect(updater.feedUrl).toBe("");
});

test("an exception in authorize prevents passing the update to the system", async () => {
  const { updater, install } = prepared();
  const refuse = () => {
    throw new Error("The operator chose another release.");
  };
  await expect(install(refuse)).rejects.toThrow("native_update_failed");
  expect(updater.feedUrl).toBe("");
});

type Notice = "failed" | "noUpdateFound" | "staged" | "live";

test.each<{ notices: readonly Notice[]; failure: unknown }>([
  { notices: ["failed"], failure: new Error("native_update_failed") },
  { notices: ["noUpdateFound"], failure: new Error("native_update_unavailable") },
  { notices: ["failed", "staged"], failure: new Error("native_update_failed") },
  { notices: ["staged", "failed"], failure: PENDING },
  { notices: ["staged", "noUpdateFound"], failure: PENDING },
  { notices: ["staged"], failure: PENDING },
  { notices: ["live"], failure: PENDING },
  { notices: ["live", "staged"], failure: PENDING },
  { notices: [], failure: PENDING },
])("when the system reports $notices and the program does not quit", async ({ notices, failure }) => {
  const { updater, application, state, install } = prepared({ timeoutMs: 150, handoffTimeoutMs: 50 });
  updater.quitAndInstall = vi.fn();
  updater.onCheck = async () => {
    // Quitting for another reason is no installation.
    application.emit("quitting", undefined);
    for (const notice of notices) {
      if (notice === "live") state.isBlocked = true;
      else updater.emit(notice, undefined);
    }
  };
  await expect(install()).rejects.toEqual(failure);
  expect(updater.quitAndInstall).toHaveBeenCalledTimes(notices[0] === "staged" ? 1 : 0);
});

test("installs one update at a time", async () => {
  const { install } = prepared();
  const first = install();
  await expect(install()).rejects.toThrow("update_unavailable");
  await first;
});
