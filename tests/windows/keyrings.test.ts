/*
 * Tests the secure storage against real keyrings of GNOME and KDE. `logIn` plays a desktop
 * session: it starts a private message bus and the wanted keyrings, and returns a new storage.
 * `logOut` ends them, but their files stay in the shared folder, so a later log-in finds the same
 * keys. The last two tests use a virtual desktop instead, because they need a password dialog.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import path from "node:path";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { temporaryFolder } from "../builders/temporary-folder";
import { endProcess, firstLine, startVirtualDesktop } from "../desktop/virtual-desktop";
import { keyringQuestion, run } from "./keyring-question";
import { eventually } from "./running-program";

/** Program of KDE's keyring: the first one in Plasma 6, the second one in Plasma 5. */
const KDE_KEYRING = existsSync("/usr/bin/kwalletd6") ? "kwalletd6" : "kwalletd5";

const folder = temporaryFolder();
const busSettings = path.join(folder, "bus.conf");
writeFileSync(
  busSettings,
  // Without service folders, so that the bus can't start a keyring that should be missing.
  `<busconfig>
    <type>session</type>
    <listen>unix:tmpdir=/tmp</listen>
    <policy context="default"><allow send_destination="*"/><allow eavesdrop="true"/><allow own="*"/></policy>
  </busconfig>`,
);

/**
 * The bus comes first, followed by the keyrings. `logOut` relies on this order.
 */
let processes: ChildProcess[] = [];
afterEach(async () => {
  // Must come before the environment is restored, because closing KDE's wallets needs the address
  // of the bus.
  await logOut();
  vi.unstubAllEnvs();
});

/** Starts these keyrings on a new message bus. The first one becomes the desktop's standard keyring. */
async function logIn(...keyrings: readonly ("gnome" | "kde")[]): Promise<KeyringStorage> {
  await logOut();
  for (const name of ["DATA", "CONFIG", "CACHE"]) vi.stubEnv(`XDG_${name}_HOME`, path.join(folder, name));
  vi.stubEnv("XDG_RUNTIME_DIR", folder);
  vi.stubEnv("QT_QPA_PLATFORM", "offscreen");
  // The bus writes its address to file descriptor 3, the fourth entry of `stdio` in `start`.
  const bus = start("dbus-daemon", [`--config-file=${busSettings}`, "--nofork", "--print-address=3"]);
  // Has to be set before the keyrings start, because they inherit the environment and find the bus
  // through it.
  vi.stubEnv("DBUS_SESSION_BUS_ADDRESS", await firstLine(bus, 3));
  // One after the other, because the first to arrive on the bus becomes the standard keyring.
  for (const keyring of keyrings) await (keyring === "kde" ? openKdeKeyring() : openGnomeKeyring());
  return new KeyringStorage(() => "Orrivane Cue");
}

async function openGnomeKeyring(): Promise<void> {
  const daemon = start("gnome-keyring-daemon", ["--foreground", "--unlock", "--components=secrets"]);
  // Ending the input tells the daemon that the password is complete.
  daemon.stdin?.end("password");
  await eventually("GNOME's keyring", () => call("org.gnome.keyring", "/", "org.freedesktop.DBus.Peer.Ping"));
}

/** Passes on the password's hash, as KDE's log-in does. */
async function openKdeKeyring(): Promise<void> {
  start(KDE_KEYRING, []);
  // The same bytes at every log-in, so that the wallet created by the first one opens again later.
  const hash = `array:byte:${Array(56).fill(1)}`;
  await eventually("KDE's keyring", () => callKde("pamOpen", "string:kdewallet", hash, "int32:0"));
}

async function logOut(): Promise<void> {
  const [bus, ...keyrings] = processes;
  // Emptied before the first await, so that no process is ended twice.
  processes = [];
  // Otherwise the latest secrets would only be written after some seconds.
  if (keyrings.some(({ spawnfile }) => spawnfile === KDE_KEYRING)) await callKde("closeAllWallets");
  // The keyrings end before the bus on which they depend.
  for (const keyring of keyrings) await endProcess(keyring);
  if (bus) await endProcess(bus);
}

const callKde = (method: string, ...values: readonly string[]) =>
  call("org.kde.kwalletd5", "/modules/kwalletd5", `org.kde.KWallet.${method}`, ...values);

const call = (service: string, ...parameters: readonly string[]) =>
  run("dbus-send", ["--session", "--print-reply", `--dest=${service}`, ...parameters]);

function start(command: string, parameters: readonly string[]): ChildProcess {
  const child = spawn(command, parameters, { stdio: ["pipe", "ignore", "ignore", "pipe"] });
  processes.push(child);
  return child;
}

const decrypt = async (storage: KeyringStorage, sealed: readonly Uint8Array[]) =>
  Promise.all(sealed.map(async (value) => (await storage.decrypt(value)).plaintext));

test("with the keyrings of GNOME and KDE, all values stay readable, whichever the desktop uses", async () => {
  // KDE only offers a keyring to other programs after the log-in that follows its creation.
  await logIn("kde");
  // Each value is sealed while a single keyring runs, so at first each keyring has just its own
  // key.
  const values = [await (await logIn("gnome")).encrypt("one"), await (await logIn("kde")).encrypt("two")];
  // The pairs come first, because keys can only be copied while both keyrings run. The last two
  // log-ins then show that either keyring alone opens both values.
  for (const keyrings of [["kde", "gnome"], ["gnome", "kde"], ["gnome"], ["kde"]] as const) {
    expect(await decrypt(await logIn(...keyrings), values), keyrings.join()).toEqual(["one", "two"]);
  }
});

test.each(["gnome", "kde"] as const)(
  "two programs that use the keyring of %s for the first time at the same moment both keep their key",
  async (keyring) => {
    // KDE only offers a keyring to other programs after the log-in that follows its creation.
    await logIn(keyring);
    await logIn(keyring);
    // Hides the outer `start`. Each call makes a separate storage, like another program. The name
    // differs for each keyring, so no earlier test has created its key.
    const start = () => new KeyringStorage(() => `At once in ${keyring}`);
    // If one storage replaced the other's new key, one of the two values could no longer be
    // opened.
    const sealed = await Promise.all(["one", "two"].map((text) => start().encrypt(text)));
    expect(await decrypt(start(), sealed)).toEqual(["one", "two"]);
  },
);

test("no key is copied into a keyring that GNOME stores unencrypted, because its password is empty", async () => {
  const keyrings = path.join(folder, "DATA", "keyrings");
  // Removes the encrypted keyring of earlier tests, so that the plain one below is GNOME's
  // default.
  rmSync(keyrings, { recursive: true, force: true });
  mkdirSync(keyrings, { recursive: true });
  writeFileSync(path.join(keyrings, "my_own.keyring"), "[keyring]\ndisplay-name=My own\n");
  writeFileSync(path.join(keyrings, "default"), "my_own");
  await logIn("kde");
  const storage = await logIn("kde", "gnome");
  const service = "/org/freedesktop/secrets";
  // In D-Bus paths an underscore is written as _5f, its hexadecimal code, so "my_own" becomes
  // "my_5fown".
  const unencrypted = `array:objpath:${service}/collection/my_5fown`;
  await call("org.gnome.keyring", service, "org.freedesktop.Secret.Service.Unlock", unencrypted);
  await storage.encrypt("secret");
  // Waits until the keys are copied, because one of them could open this value.
  await expect(storage.decrypt(Buffer.alloc(100, 1))).rejects.toThrow("damaged");
  // A copied key would have left the program's name in this file, which is plain text.
  expect(readFileSync(path.join(keyrings, "my_own.keyring"), "utf8")).not.toContain("Orrivane Cue");
});

test("without a keyring, the desktop asks for a password and creates one", async () => {
  const desktop = await startVirtualDesktop({ displays: 1, hasKeyring: false });
  onTestFinished(desktop.close);
  for (const [name, value] of Object.entries(desktop.environment)) vi.stubEnv(name, value);
  // Left pending while the dialog is answered below, and awaited in the last line.
  const sealed = new KeyringStorage(() => "Orrivane Cue").encrypt("secret");
  await keyringQuestion();
  for (const key of ["Tab", "Return"]) {
    await run("xdotool", ["type", "chosen"]);
    await run("xdotool", ["key", key]);
  }
  // A new storage has nothing in memory and must get the key from the keyring.
  const afterRestart = new KeyringStorage(() => "Orrivane Cue");
  expect((await afterRestart.decrypt(await sealed)).plaintext).toBe("secret");
});

test("a keyring that crashes while it asks for a password is reported", async () => {
  const desktop = await startVirtualDesktop({ displays: 1, hasKeyring: false });
  onTestFinished(desktop.close);
  for (const [name, value] of Object.entries(desktop.environment)) vi.stubEnv(name, value);
  const isAvailable = new KeyringStorage(() => "Orrivane Cue").isAvailable();
  await keyringQuestion();
  const member = "org.freedesktop.DBus.GetConnectionUnixProcessID";
  // Asks the bus for the process behind the keyring's service. The reply ends with the number, as
  // in "uint32 1234", and the expression below takes those last digits.
  const { stdout } = await call("org.freedesktop.DBus", "/", member, "string:org.gnome.keyring");
  process.kill(Number(/\d+$/.exec(stdout.trim())?.[0]), "SIGKILL");
  // The pending question must end with false instead of hanging or throwing.
  expect(await isAvailable).toBe(false);
});
