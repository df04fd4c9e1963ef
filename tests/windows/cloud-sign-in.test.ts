/*
 * Checks how the program's cloud account gets through restarts, a cancelled sign-in and a sign-out
 * by the service. The setup signs in and keeps the program in `running`, and each test starts from
 * a connected account. Faults in the cloud decide what a restart meets: while token refreshes get
 * a 503 the account is offline, but a 400 makes it expired.
 */
import { readdir } from "node:fs/promises";
import path from "node:path";
import { beforeEach, expect, test } from "vitest";
import type { ProgramWithCloud } from "./program-with-cloud";
import { shareProgramWithCloud } from "./share-program-with-cloud";

let running: ProgramWithCloud;

shareProgramWithCloud({}, async (started) => {
  running = started;
  await running.signIn();
});
beforeEach(() => running.expectAccount("connected"));

const credentialFiles = () => readdir(path.join(running.userDataFolder, "cloud-auth-v1"));

test("a signed-in user stays signed in after a crash, even if the network comes later than the program", async () => {
  await running.controller.getByText("operator@example.com").first().waitFor();
  running.cloud.faults.break("token_refresh", { status: 503 });
  await running.restart();
  await running.expectAccount("offline");
  running.cloud.faults.mend("token_refresh");
  await running.expectAccount("connected");
  // The one page is from the sign-in during the setup, so reconnecting opened no other.
  expect(await running.openedPages()).toHaveLength(1);
});

test("cancelling while the code is redeemed keeps the previous account", async () => {
  running.cloud.faults.break("token_refresh", { status: 503 });
  await running.restart();
  await running.expectAccount("offline");
  running.cloud.faults.break("grant_redeem", { delayMs: 2000 });
  const page = await running.askToSignIn();

  // A callback with a state from another sign-in is rejected.
  const { searchParams } = new URL(page);
  const foreign = `code=${"c".repeat(43)}&state=${"s".repeat(43)}`;
  expect((await fetch(`${searchParams.get("callback_uri")}?${foreign}`)).status).toBe(400);
  await running.expectAccount("signing_in");

  // Fetching the page plays the browser's part. Redeeming then takes 2000 ms, which leaves time to
  // cancel it.
  await fetch(page);
  await running.controller.locator("#cancel-sign-in").click();
  await running.expectAccount("offline");
  running.cloud.faults.mend("token_refresh");
  // Connecting without another sign-in shows that the previous account's credentials are still
  // stored.
  await running.restart();
  await running.expectAccount("connected");
  expect(await running.openedPages()).toHaveLength(2);
});

test("an account that the service has signed out needs a new sign-in, and its file is deleted", async () => {
  running.cloud.faults.break("token_refresh", { status: 400 });
  await running.restart();
  await running.expectAccount("expired");
  await expect.poll(credentialFiles).toEqual([]);
  await running.signIn();
  await running.expectAccount("connected");
  await running.controller.locator("#sign-out").click();
  await running.expectAccount("signed_out");
  // Read without polling, so the file must be gone before the program shows the account as signed
  // out.
  expect(await credentialFiles()).toEqual([]);
});
