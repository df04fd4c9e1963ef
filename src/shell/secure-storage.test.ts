import { beforeEach, expect, test, vi } from "vitest";
import { KeyringStorage } from "./secure-storage";

const { getPassword, runProgram } = vi.hoisted(() => ({ getPassword: vi.fn(), runProgram: vi.fn() }));
vi.mock("@napi-rs/keyring", () => ({
  AsyncEntry: class {
    getPassword = getPassword;
  },
}));
vi.mock("./outside-programs", () => ({ runProgram }));

beforeEach(() => {
  runProgram.mockReset().mockResolvedValue({ status: 0, output: "", errors: "" });
});

test.each([
  {
    name: "after the user has refused to unlock the keyring, it isn't called again for a moment",
    code: "NoStorageAccess",
    asked: 1,
  },
  {
    name: "a keyring that hasn't started yet is called again immediately",
    code: "PlatformFailure",
    asked: 3,
  },
])("$name", async ({ code, asked }) => {
  vi.useFakeTimers();
  getPassword.mockReset().mockRejectedValue(Object.assign(new Error(), { code }));
  const storage = new KeyringStorage(() => "captions");
  for (let secret = 0; secret < 3; secret += 1) expect(await storage.isAvailable()).toBe(false);
  expect(getPassword).toHaveBeenCalledTimes(asked);

  getPassword.mockResolvedValue(Buffer.alloc(32).toString("base64"));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await storage.isAvailable()).toBe(true);
  vi.useRealTimers();
});

test("a keyring that hangs isn't called, because the library would block the main thread", async () => {
  getPassword.mockReset();
  runProgram.mockResolvedValue({ status: 1, output: "", errors: "Error org.freedesktop.DBus.Error.NoReply" });
  expect(await new KeyringStorage(() => "captions").isAvailable()).toBe(false);
  expect(getPassword).not.toHaveBeenCalled();
});
