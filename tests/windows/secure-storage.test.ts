/*
 * Checks that a cached show stays readable when its secrets depend on the desktop's keyring. The
 * first test works directly on the storage: a second station with the same name and folder plays
 * the restarted program. The second test runs the real program three times on one folder, so its
 * steps build on each other: fill the cache, start with a locked keyring and quit, then start
 * again and unlock.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, expect, test } from "vitest";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { filesIn, StationWithCache } from "../builders/package-cache";
import { KEYRING_PASSWORD } from "../desktop/virtual-desktop";
import { keyringQuestion, run } from "./keyring-question";
import { startSampleShow } from "./running-sample-show";

const rootDir = await mkdtemp(path.join(tmpdir(), "secure-storage-"));
afterAll(() => rm(rootDir, { recursive: true }));

const signingKey = createSigningKey();
const startProgram = (name: string) =>
  new StationWithCache({ rootDir, signingKey, keyring: new KeyringStorage(() => name) });

test("a show encrypted with the desktop's keyring opens after a restart, but only in this program", async () => {
  const station = startProgram("Orrivane Cue");
  const { archive, verified } = station.publish("earnest");
  expect(await station.openStore().persist(archive, verified, "Earnest")).toMatchObject({ persisted: true });
  expect((await startProgram("Orrivane Cue").openStore().loadActive())?.verified).toEqual(verified);

  const sealed = (await filesIn(rootDir)).get("active.meta") ?? Buffer.alloc(0);
  // Folder and signing key are the same as before. Only the name given to the keyring storage
  // differs, and that has to be enough to make decryption fail.
  await expect(startProgram("Another program").secrets.decrypt(sealed)).rejects.toMatchObject({
    reason: "native_operation_failed",
  });
});

test("a locked keyring delays neither the start nor the end, and the show appears after unlocking it", async () => {
  let program = await startSampleShow();
  await program.page("controller");
  await program.kill("SIGTERM");

  await lockKeyring();
  const startedAt = Date.now();
  // The folder of the first run already holds the show, so this start has to deal with encrypted
  // data while the keyring is locked.
  program = await startSampleShow(program.userDataFolder);
  await program.page("controller");
  expect(Date.now() - startedAt).toBeLessThan(12_000);
  await keyringQuestion();
  // Instead of answering, the operator closes the program.
  await program.kill("SIGTERM");

  // Nobody has answered the question, so the keyring is still locked and the program has to ask
  // again.
  program = await startSampleShow(program.userDataFolder);
  const controller = await program.page("controller");
  await keyringQuestion();
  // The keys go to whichever window has the focus, so the question must be on the screen before
  // typing starts.
  await run("xdotool", ["type", KEYRING_PASSWORD]);
  await run("xdotool", ["key", "Return"]);
  await controller.getByRole("button", { name: "Open Live Console" }).waitFor();
  await program.remove();
});

async function lockKeyring(): Promise<void> {
  const keyring = "/org/freedesktop/secrets";
  const call = ["--session", "--print-reply", "--dest=org.freedesktop.secrets", keyring];
  const login = `array:objpath:${keyring}/collection/login`;
  await run("dbus-send", [...call, "org.freedesktop.Secret.Service.Lock", login]);
}
