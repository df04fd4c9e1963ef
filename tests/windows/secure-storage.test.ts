import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, expect, test } from "vitest";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { filesIn, StationWithCache } from "../builders/package-cache";

const rootDir = await mkdtemp(path.join(tmpdir(), "secure-storage-"));
afterAll(() => rm(rootDir, { recursive: true }));

const signingKey = createSigningKey();
const startProgram = (name: string) =>
  new StationWithCache({ rootDir, signingKey, keyring: new KeyringStorage(() => name) });

test("a show sealed with the desktop's keyring opens after a restart, for this program alone", async () => {
  const station = startProgram("Orrivane Cue");
  const { archive, verified } = station.publish("earnest");
  expect(await station.openStore().persist(archive, verified, "Earnest")).toMatchObject({ persisted: true });
  expect((await startProgram("Orrivane Cue").openStore().loadActive())?.verified).toEqual(verified);

  const sealed = (await filesIn(rootDir)).get("active.meta") ?? Buffer.alloc(0);
  await expect(startProgram("Another program").secrets.decrypt(sealed)).rejects.toMatchObject({
    reason: "native_operation_failed",
  });
});
