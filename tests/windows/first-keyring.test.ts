/*
 * Checks the first use of secure storage on a desktop without a keyring: the user chooses a
 * password, and a value sealed with the new key can be read again. The desktop's environment is
 * stubbed into the test process, because the storage runs there.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { startVirtualDesktop, type VirtualDesktop } from "../desktop/virtual-desktop";
import { keyringQuestion, run } from "./keyring-question";

// A separate file, because a process keeps using the first keyring that it has called.

let desktop: VirtualDesktop;
beforeAll(async () => {
  desktop = await startVirtualDesktop({ hasKeyring: false });
  for (const [name, value] of Object.entries(desktop.environment)) vi.stubEnv(name, value);
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await desktop.close();
});

test("without a keyring, the desktop asks for a password and creates one", async () => {
  // Awaited only at the end, because it can't finish before the dialog has been answered.
  const sealed = new KeyringStorage(() => "Orrivane Cue").encrypt("secret");
  await keyringQuestion();
  // Types the password, moves to the second field, repeats it and confirms.
  for (const key of ["Tab", "Return"]) {
    await run("xdotool", ["type", "chosen"]);
    await run("xdotool", ["key", key]);
  }
  const afterRestart = new KeyringStorage(() => "Orrivane Cue");
  expect((await afterRestart.decrypt(await sealed)).plaintext).toBe("secret");
});
