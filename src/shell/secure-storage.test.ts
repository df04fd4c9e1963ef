import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { RefusedByUserError } from "./keyring/secret-service";
import { KeyringStorage } from "./secure-storage";

const { readStorageKeys, shareStorageKeys } = vi.hoisted(() => ({
  readStorageKeys: vi.fn(),
  shareStorageKeys: vi.fn(),
}));
vi.mock("./keyring/storage-keys", () => ({ readStorageKeys, shareStorageKeys }));

beforeEach(() => {
  readStorageKeys.mockReset();
  shareStorageKeys.mockReset().mockResolvedValue([]);
});

test.each([
  {
    name: "after the user has refused to unlock the keyring, it isn't called again for a moment",
    error: new RefusedByUserError(),
    asked: 1,
  },
  {
    name: "a keyring that hasn't started yet is called again immediately",
    error: new Error("There is no keyring."),
    asked: 3,
  },
])("$name", async ({ error, asked }) => {
  vi.useFakeTimers();
  readStorageKeys.mockRejectedValue(error);
  const storage = new KeyringStorage(() => "captions");
  for (let secret = 0; secret < 3; secret += 1) expect(await storage.isAvailable()).toBe(false);
  expect(readStorageKeys).toHaveBeenCalledTimes(asked);

  readStorageKeys.mockResolvedValue([Buffer.alloc(32)]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await storage.isAvailable()).toBe(true);
  vi.useRealTimers();
});

const [today, yesterday, damaged] = [Buffer.alloc(32, 1), Buffer.alloc(32, 2), Buffer.alloc(100, 1)];

function storageWith(key: Buffer): KeyringStorage {
  readStorageKeys.mockResolvedValue([key]);
  return new KeyringStorage(() => "captions");
}

test("after the user has refused to unlock another keyring, a later attempt asks again", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sealed = await storageWith(yesterday).encrypt("show");
  const storage = storageWith(today);
  let isRefused = true;
  shareStorageKeys.mockImplementation(async (_, mayAskUser) => {
    if (mayAskUser && isRefused) throw new RefusedByUserError();
    return mayAskUser ? [yesterday] : [];
  });
  await expect(storage.decrypt(sealed)).rejects.toThrow();
  isRefused = false;
  await expect(storage.decrypt(sealed)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(10_000);
  expect((await storage.decrypt(sealed)).plaintext).toBe("show");
});

test("the user is only asked to unlock another keyring if nothing could be decrypted yet", async () => {
  const sealed = await storageWith(yesterday).encrypt("show");
  const storage = storageWith(today);
  shareStorageKeys.mockImplementation(async (_, mayAskUser) => (mayAskUser ? [today, yesterday] : [today]));
  expect((await storage.decrypt(sealed)).plaintext).toBe("show");

  const isUserAsked = () => shareStorageKeys.mock.calls.some(([, mayAskUser]) => mayAskUser);
  expect(isUserAsked()).toBe(true);
  shareStorageKeys.mockClear();
  await expect(storage.decrypt(damaged)).rejects.toThrow();
  expect(isUserAsked()).toBe(false);
});
