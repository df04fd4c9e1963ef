/*
 * Runs the uploader against a real log in a temporary folder and a practice service on this
 * computer. The uploader is never started, so no timer interferes: each upload is a direct call of
 * `runOnce`, and time passes only when a test moves the clock. Requests are recorded on their way
 * out, so the tests can compare what was sent with what the service took.
 */
import { readdir, readFile, writeFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { settled } from "../../../tests/builders/diagnostics-records";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import { type PracticeCloud, startPracticeCloud } from "../../../tools/practice-cloud/practice-cloud";
import { createSigningKey } from "../../../tools/sample-show/signing-key";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { rendererUrl } from "../../common/page-address";
import { DiagnosticsUploader } from "./diagnostics-uploader";
import { LocalDiagnostics } from "./local-diagnostics";
import { observeApplication } from "./observe-application";
import { WINDOW_REQUESTS } from "./recordable-words";

const SECRET = "To be, or not to be";

let cloud: PracticeCloud;
let userData: string;
let log: LocalDiagnostics;
let uploader: DiagnosticsUploader;
/** What left the computer. */
let sent: { readonly body: string; readonly headers: object }[];
let clock: number;
let isOnline: boolean;

beforeEach(async () => {
  cloud = await startPracticeCloud({ signingKey: createSigningKey() });
  userData = temporaryFolder();
  log = new LocalDiagnostics(userData, "production · 42 · 0123456789ab");
  sent = [];
  // Starts at the real time, since lines older than the age limit or more than five minutes ahead
  // of this clock give no report.
  clock = Date.now();
  isOnline = true;
  uploader = new DiagnosticsUploader({
    store: log,
    apiOrigin: "https://api.example.com",
    isOnline: () => isOnline,
    now: () => clock,
    // Without a random share the first pause is exactly 60 s, which the tests count on to the
    // second.
    random: () => 0,
    request: (url, options = {}) => {
      // Recorded before the request goes out, so that refused and aborted ones count as well.
      sent.push({ body: String(options.body), headers: { ...options.headers } });
      // Only the path is kept from the uploader's address. The options go along whole, as their
      // signal is what lets `stop` abort the request.
      return fetch(cloud.apiBaseUrl + new URL(String(url)).pathname, options);
    },
  });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await settled(log);
  await cloud.close();
});

async function failTimes(count: number): Promise<void> {
  // A report names an area instead of the operation, so two failures in the same millisecond could
  // be equal and share an id. The uploader would then keep just one of them. The index as elapsed
  // time keeps them apart.
  for (const [elapsedMs, { name }] of WINDOW_REQUESTS.slice(0, count).entries()) {
    log.record(name, "failed", undefined, { elapsedMs });
  }
  await settled(log);
}

const afterSeconds = (seconds: number) => {
  clock += seconds * 1000;
  return uploader.runOnce();
};

test("every failure reaches the service once, whatever it answers at first", async () => {
  await failTimes(12);
  cloud.faults.break("diagnostics", { status: 500, times: 1 });
  expect(await uploader.runOnce()).toBe("retry");
  expect(await afterSeconds(59)).toBe("deferred");
  cloud.faults.break("diagnostics", { status: 503, headers: { "retry-after": "600" }, times: 1 });
  // The 60 s after the first failure are over. The second one alone would mean 120 s, but the
  // service asks for 600 s, and the longer pause wins.
  expect(await afterSeconds(1)).toBe("retry");
  expect(await afterSeconds(599)).toBe("deferred");
  expect(cloud.reports).toEqual([]);

  expect(await afterSeconds(1)).toBe("sent");
  // Ids are computed from the log lines, so the refused attempts and the accepted one carry the
  // same text.
  expect(new Set(sent.map(({ body }) => body)).size).toBe(1);
  // Twelve reports exceed one batch, and this run sends the rest.
  expect(await afterSeconds(60)).toBe("sent");
  expect(await afterSeconds(60)).toBe("idle");
  // Two refused and two accepted requests. Deferred and idle runs send nothing.
  expect(sent).toHaveLength(4);
  expect(new Set(cloud.reports.map(({ id }) => id)).size).toBe(12);
  expect(cloud.reports).toHaveLength(12);
});

test("a network that is back ends the pause, but not the one that the service asked for", async () => {
  await failTimes(1);
  const goOffline = async () => {
    isOnline = false;
    // The uploader learns that the network was gone only from a run that finds it so.
    expect(await uploader.runOnce()).toBe("offline");
    isOnline = true;
  };
  cloud.faults.break("diagnostics", { losesReply: true, times: 1 });
  expect(await uploader.runOnce()).toBe("retry");
  await goOffline();
  cloud.faults.break("diagnostics", { status: 503, headers: { "retry-after": "600" }, times: 1 });
  // The clock has not moved since the first failure, so this request gets out only because the
  // pause was lifted.
  expect(await uploader.runOnce()).toBe("retry");
  await goOffline();
  expect(await uploader.runOnce()).toBe("deferred");
});

test("a program that ends takes back the request under way, and sends the reports again", async () => {
  await failTimes(1);
  cloud.faults.break("diagnostics", { delayMs: 5000, times: 1 });
  const run = uploader.runOnce();
  // Until the request is out, the run is still reading the log and there would be nothing to take
  // back.
  await vi.waitUntil(() => sent.length > 0);
  expect(await uploader.runOnce()).toBe("busy");
  uploader.stop();
  // An aborted request counts as a failure without a reply. The receipt is still saved, with a
  // pause of 60 s.
  expect(await run).toBe("retry");
  expect(await afterSeconds(60)).toBe("sent");
});

test("nothing private leaves the computer, whatever failed and whoever wrote in the log", async () => {
  for (const writer of ["warn", "error"] as const) vi.spyOn(console, writer).mockReturnValue();
  const shell = new ShellDouble();
  observeApplication(shell, log);
  const fail = () => {
    throw Object.assign(new Error(SECRET), { code: SECRET });
  };
  shell.channel.handle(DODAZEZEV_IPC.signIn.name, fail);
  shell.channel.handle(DODAZEZEV_IPC.openProjection.name, () => ({
    ok: false,
    code: SECRET,
    diagnosticCode: SECRET,
  }));
  shell.windows.open({
    title: SECRET,
    backgroundColor: "#000000",
    hasFrame: true,
    hasShadow: true,
    isTransparent: false,
    isForAudience: false,
    menuBar: "shown",
    bridgeScript: "",
  });
  const { page } = shell.windows.last;
  await page.load(`${rendererUrl("controller")}?${SECRET}`);
  await expect(page.invoke(DODAZEZEV_IPC.signIn.name, SECRET)).rejects.toThrow();
  await page.invoke(DODAZEZEV_IPC.openProjection.name, SECRET);
  page.tell("consoleMessage", { level: "error", text: SECRET, source: SECRET, line: 1 });
  console.error(`[dodazezev-show] ${SECRET}`);
  await settled(log);
  const folder = path.join(userData, "diagnostics-v1");
  const written = await readFile(path.join(folder, "current.jsonl"), "utf8");
  expect(written).not.toContain(SECRET);

  const members = Object.keys(JSON.parse(written.split("\n")[0] ?? ""));
  // Repeats each line once per member, with the secret in that member's place. The rest of the
  // line stays valid, so no other fault can hide a check that is missing.
  const edited = written
    .trimEnd()
    .split("\n")
    .flatMap((line) => members.map((name) => JSON.stringify({ ...JSON.parse(line), [name]: SECRET })));
  await writeFile(path.join(folder, "previous.jsonl"), `${edited.join("\n")}\n`, { mode: 0o600 });
  while ((await uploader.runOnce()) === "sent") clock += 60_000;

  // With no reports at all, the checks that follow would pass without proving anything.
  expect(cloud.reports.length).toBeGreaterThanOrEqual(4);
  expect(JSON.stringify(sent)).not.toContain(SECRET);
  // Compares the headers whole, so that one that names an account or a station would fail the
  // test.
  expect(sent.map(({ headers }) => headers)).toEqual(
    sent.map(() => ({ "Content-Type": "application/json" })),
  );
  expect(await readdir(folder)).toContain("delivery-v1.json");
  expect(await readFile(path.join(folder, "delivery-v1.json"), "utf8")).not.toContain(SECRET);
});
