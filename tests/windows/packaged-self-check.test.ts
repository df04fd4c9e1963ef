import { cp, mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildProgram, PACKAGED_PROGRAM_FOLDER } from "../../tools/build-program";
import { RunningProgram } from "./running-program";

const BROKEN_PROGRAM_FOLDER = "build/broken-program";
const SEALED = "DODAZEZEV_PACKAGED_STORAGE_ROUNDTRIP_OK\n";

let applicationData = "";
beforeAll(async () => {
  applicationData = await mkdtemp(path.join(tmpdir(), "self-check-"));
  await buildProgram({ isPackaged: true });
});
afterAll(async () => {
  await rm(applicationData, { recursive: true, force: true });
  await rm(BROKEN_PROGRAM_FOLDER, { recursive: true, force: true });
});

/** Runs the check to its end; the program must leave nothing behind. */
async function checkItself(programFolder: string, environment: Readonly<Record<string, string>> = {}) {
  const program = await RunningProgram.start({
    programFolder,
    environment: {
      LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE: "1",
      LANG: "de_DE.UTF-8",
      XDG_CONFIG_HOME: applicationData,
      ...environment,
    },
  });
  const status = await program.ended();
  await program.remove();
  const profiles = (await readdir(applicationData)).filter((name) => name.includes("smoke"));
  return { status, output: program.output, profiles };
}

test("a sound program passes its own check on a German system", async () => {
  expect(await checkItself(PACKAGED_PROGRAM_FOLDER)).toEqual({
    status: 0,
    output: `${SEALED}LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE_OK:production\n`,
    profiles: [],
  });
});

test("without a keyring the check fails", async () => {
  const environment = { DBUS_SESSION_BUS_ADDRESS: "unix:path=/nowhere" };
  expect(await checkItself(PACKAGED_PROGRAM_FOLDER, environment)).toEqual({
    status: 1,
    output: "DODAZEZEV_PACKAGED_STORAGE_NATIVE_OPERATION_FAILED\n",
    profiles: [],
  });
});

test("without the page of the projection windows the check fails", async () => {
  await cp(PACKAGED_PROGRAM_FOLDER, BROKEN_PROGRAM_FOLDER, { recursive: true });
  await rm(`${BROKEN_PROGRAM_FOLDER}/renderer/projection/index.html`);
  expect(await checkItself(BROKEN_PROGRAM_FOLDER)).toEqual({
    status: 1,
    output: `${SEALED}Packaged smoke window failed to load (404): The page was answered with status 404.\n`,
    profiles: [],
  });
});
