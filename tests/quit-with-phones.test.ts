import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { confirmQuit, registerQuitHandling } from "../src/main/show/quit";
import type { Phone } from "../tools/practice-cloud/phone";
import { type PracticeCloud, startPracticeCloud } from "../tools/practice-cloud/practice-cloud";
import type { ShowChannel } from "../tools/practice-cloud/show-channel";
import { createSigningKey } from "../tools/sample-show/signing-key";
import { CloudStation } from "./builders/cloud-station";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "./builders/theatre-computer";

const signingKey = createSigningKey();

let cloud: PracticeCloud;
let station: CloudStation;
let phone: Phone;

beforeEach(async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  cloud = await startPracticeCloud({ signingKey, password: PASSWORD, targetCount: 1 });
  const [channel] = cloud.targets[0] as readonly [ShowChannel];
  phone = channel.openPhone("en");
  station = await CloudStation.start(cloud, new TheatreComputer(temporaryFolder(), signingKey));
  await station.openShow(channel.show.newest.source.jobId);
  await station.unlock();
  await station.run.act({ type: "go_live" });
  await expect.poll(() => phone.shown.at(-1)).toContain(station.textAt(0));
});
afterEach(async () => {
  await station.stop();
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  await cloud.close();
});

test("the phones are dark after the operator has quit during the show, even if a cue is still being sent", async () => {
  const { shell, show, act } = station.run;
  registerQuitHandling({ shell, show });
  cloud.faults.break("command", { delayMs: 200, times: 1 });
  await act({ type: "next" });
  shell.application.quit();
  expect(confirmQuit(shell.application, show)).toMatchObject({ ok: true });
  await expect.poll(() => shell.application.hasQuit, { timeout: 5000 }).toBe(true);
  expect(phone.shown.at(-1)).toBe("");
});
