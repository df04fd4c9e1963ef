/*
 * Runs real bridges on local ports, with their files in a temporary folder, and checks what they
 * write, which leftovers they take over or refuse, and how they stop. `beforeEach` sets the paths
 * that the tests and helpers share. `leave` and `leaveReceipt` write what another process would
 * have left, and a test that checks a takeover must call them before `start`, which inspects the
 * files. `start` records its bridge so that `afterEach` can stop it.
 */
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import {
  chmodSync,
  existsSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import path from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { readQlabBridgeLaunchToken } from "./borrowed-token";
import { qlabBridgeLaunchTokenFilePath } from "./launch-token-file";
import { type OwnedQlabBridge, startEphemeralQlabLocalBridge } from "./owned-bridge";
import { ownerReceiptPath } from "./owner-receipt";

/**
 * `spawnSync` returns after the child has exited, so this id belongs to an ended process.
 */
const deadProcess = spawnSync("true").pid;
const token = "7".repeat(64);
const started: OwnedQlabBridge[] = [];
let tokenDir: string;
let tokenFile: string;
let receiptFile: string;

beforeEach(() => {
  tokenDir = temporaryFolder();
  tokenFile = qlabBridgeLaunchTokenFilePath({ tokenDir });
  receiptFile = ownerReceiptPath(tokenFile);
});
afterEach(async () => {
  // `splice(0)` also empties the list, so the next test doesn't stop these bridges again. A
  // rejected stop is ignored, because some tests alter the files on purpose.
  for (const bridge of started.splice(0)) await bridge.stop().catch(() => undefined);
});

async function start(port = 0): Promise<OwnedQlabBridge> {
  // Port 0 lets the system choose a free port and skips the probe.
  const bridge = await startEphemeralQlabLocalBridge({ tokenDir, port, logger: {} });
  started.push(bridge);
  return bridge;
}

/** Creates the files that a bridge of another process has left in the folder. */
function leave({ content = token, mode = 0o600, ...receipt }: Record<string, unknown> = {}): void {
  writeFileSync(tokenFile, String(content));
  // The mode is set separately because the umask could remove bits at creation, and 0o640 must
  // really be readable by the group.
  chmodSync(tokenFile, Number(mode));
  const { dev, ino } = statSync(tokenFile);
  leaveReceipt({ tokenFileDev: dev, tokenFileIno: ino, ...receipt });
}

/**
 * The defaults match `token` and name an ended owner; the given fields override them. A null
 * device or inode matches any file, so only the hash counts then.
 */
function leaveReceipt(receipt: object): void {
  const valid = {
    schemaVersion: 1,
    pid: deadProcess,
    uid: process.getuid?.(),
    tokenHash: createHash("sha256").update(token).digest("hex"),
    tokenFileDev: null,
    tokenFileIno: null,
    host: "127.0.0.1",
    port: 37621,
  };
  writeFileSync(receiptFile, JSON.stringify({ ...valid, ...receipt }), { mode: 0o600 });
}

test("writes a token that only this user can read, and deletes it at the end", async () => {
  const bridge = await start();
  expect(readFileSync(tokenFile, "utf8")).toBe(bridge.token);
  expect(bridge.token).toMatch(/^[0-9a-f]{64}$/);
  const { ino } = statSync(tokenFile);
  // The receipt is first written with a null inode, so finding the real one shows that it was
  // rewritten after the token file was created.
  expect(JSON.parse(readFileSync(receiptFile, "utf8"))).toMatchObject({
    pid: process.pid,
    tokenFileIno: ino,
    ...bridge.address,
  });
  for (const file of [tokenFile, receiptFile]) expect(statSync(file).mode & 0o777).toBe(0o600);

  expect(readQlabBridgeLaunchToken({ tokenDir, ...bridge.address })).toBe(bridge.token);
  expect(() => readQlabBridgeLaunchToken({ tokenDir, ...bridge.address, port: 1 })).toThrow(
    "no live matching",
  );
  // Both the probe and a failed listen give this code, and both come before the files are touched.
  await expect(start(bridge.address.port)).rejects.toMatchObject({ code: "BRIDGE_BUSY" });

  await Promise.all([bridge.stop(), bridge.stop()]);
  expect(readdirSync(tokenDir)).toEqual([]);
});

test.each([
  { name: "a dead owner with his token", prepare: () => leave() },
  { name: "a dead owner without a token", prepare: () => leaveReceipt({}) },
  {
    name: "an owner killed before he had written a word",
    // An empty receipt can't be parsed, so it is only removed because there is no token file
    // beside it.
    prepare: () => writeFileSync(receiptFile, "", { mode: 0o600 }),
  },
  {
    name: "an owner killed before he had written the token",
    // The empty token file is deleted before its hash would be compared with the receipt's.
    prepare: () => {
      leaveReceipt({});
      writeFileSync(tokenFile, "", { mode: 0o600 });
    },
  },
  {
    name: "an owner whose receipt the system has deleted for its age",
    // Without a receipt only the age counts: the limit is 12 × 2 = 24 hours, and this file is 72
    // hours old.
    prepare: () => {
      writeFileSync(tokenFile, token, { mode: 0o600 });
      const threeDaysAgo = new Date(Date.now() - 3 * 24 * 60 * 60_000);
      utimesSync(tokenFile, threeDaysAgo, threeDaysAgo);
    },
  },
  {
    name: "an owner from before the power cut, whose number another program has now",
    // The id belongs to this running test, but a receipt dated 1970 is older than the system
    // start, so the id is ignored.
    prepare: () => {
      leave({ pid: process.pid });
      utimesSync(receiptFile, 0, 0);
    },
  },
])("takes over from $name", async ({ prepare }) => {
  prepare();
  const { token: newToken } = await start();
  expect(readQlabBridgeLaunchToken({ tokenDir })).toBe(newToken);
});

// The first token is only moments old, so it doesn't count as abandoned. Port 70000 exceeds the
// schema's 65535, which makes the whole receipt invalid. The cases with their own code fail while
// the token file is read, before it is compared with the receipt.
test.each([
  { name: "without a receipt", prepare: () => writeFileSync(tokenFile, token, { mode: 0o600 }) },
  { name: "of a living owner", prepare: () => leave({ pid: process.pid }) },
  { name: "that is not the receipt's", prepare: () => leave({ tokenHash: "0".repeat(64) }) },
  { name: "put in the place of the receipt's", prepare: () => leave({ tokenFileIno: 1 }) },
  { name: "with an impossible receipt", prepare: () => leave({ port: 70_000 }) },
  { name: "that others can read", prepare: () => leave({ mode: 0o640 }), code: "BRIDGE_UNAUTHORIZED" },
  {
    name: "that is a link",
    // The link leads to the original file with the right content and inode, so only the link
    // itself can cause the refusal.
    prepare: () => {
      leave();
      renameSync(tokenFile, path.join(tokenDir, "elsewhere"));
      symlinkSync("elsewhere", tokenFile);
    },
    code: "BRIDGE_UNAUTHORIZED",
  },
])("leaves a token file $name alone, and frees the port", async ({ prepare, code = "BRIDGE_BUSY" }) => {
  prepare();
  const before = readdirSync(tokenDir).map((name) => [name, readFileSync(path.join(tokenDir, name), "utf8")]);
  // A fixed port is needed to show that the refused start has released it.
  const port = await freePort();
  await expect(start(port)).rejects.toMatchObject({ code });
  expect(
    readdirSync(tokenDir).map((name) => [name, readFileSync(path.join(tokenDir, name), "utf8")]),
  ).toEqual(before);
  rmSync(tokenFile);
  rmSync(receiptFile, { force: true });
  expect((await start(port)).address.port).toBe(port);
});

/**
 * Uses a folder of its own, so that the files prepared for the test stay untouched.
 */
async function freePort(): Promise<number> {
  const elsewhere = temporaryFolder();
  const { address, stop } = await startEphemeralQlabLocalBridge({ tokenDir: elsewhere, port: 0, logger: {} });
  await stop();
  return address.port;
}

// The line feed is trimmed away. The second content has 64 + 65 = 129 bytes, one over the limit,
// and is refused although trimming would leave a valid token.
test.each([
  { name: "with a line feed behind it", content: `${token}\n`, isRead: true },
  { name: "of 129 bytes", content: `${token}${" ".repeat(65)}`, isRead: false },
  { name: "in capitals", content: "A".repeat(64), isRead: false },
])("borrows a token $name: $isRead", ({ content, isRead }) => {
  leave({ content, pid: process.pid });
  const read = () => readQlabBridgeLaunchToken({ tokenDir });
  if (isRead) expect(read()).toBe(token);
  else expect(read).toThrow("missing or unsafe");
});

// The foreign content isn't our token, so the file stays, while the receipt is still ours and is
// deleted.
test("stops without touching a token file that is not its own any more", async () => {
  const bridge = await start();
  rmSync(tokenFile);
  writeFileSync(tokenFile, "somebody else's");
  await bridge.stop();
  expect(readFileSync(tokenFile, "utf8")).toBe("somebody else's");
  expect(existsSync(receiptFile)).toBe(false);
});

test("keeps running while another process's receipt has replaced its own", async () => {
  const bridge = await start();
  // Renaming keeps the old inode in use, so the new receipt can't be given the same one.
  renameSync(receiptFile, `${receiptFile}.kept`);
  leaveReceipt({});
  await expect(bridge.stop()).rejects.toMatchObject({ code: "BRIDGE_BUSY" });
  // The failed stop threw before it reached the server, so the bridge still answers and `stop` can
  // be called again.
  expect((await fetch(`http://127.0.0.1:${bridge.address.port}/healthz`)).status).toBe(200);
  rmSync(receiptFile);
  await bridge.stop();
  await expect(fetch(`http://127.0.0.1:${bridge.address.port}/healthz`)).rejects.toThrow();
});
