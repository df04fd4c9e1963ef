/*
 * Checks which sign-in addresses the presenter accepts, and whether it hands them to the browser
 * or to the native module. `address` builds a valid address for the shared `attempt`, in which a
 * test can change single parts. `present` gives it to a presenter with a fake browser, window and
 * module, and returns the promise without awaiting it, so that tests can examine rejections too.
 */
import { expect, test, vi } from "vitest";
import { createDodazezevAuthenticationPresenter } from "./native-web-authentication";

const SERVICE = "https://captions.example.com";
/**
 * `callback` stays pending because the presenter never waits for it. It only compares the address,
 * state and challenge with the URL.
 */
const attempt = {
  callbackUri: "http://127.0.0.1:4321/callback",
  codeVerifier: "v".repeat(43),
  codeChallenge: "c".repeat(43),
  state: "s".repeat(43),
  callback: new Promise<never>(() => undefined),
  abort: () => undefined,
};

/**
 * Keys other than `origin` and `path` become query parameters. They are spread last, so `state`
 * replaces the attempt's value, while `more` adds a parameter.
 */
function address({ origin = SERVICE, path = "/auth/riduvedir-edovariru", ...query }: Record<string, string>) {
  const { callbackUri, codeChallenge, state } = attempt;
  const values = { callback_uri: callbackUri, code_challenge: codeChallenge, state, ...query };
  return `${origin}${path}?${new URLSearchParams(values)}`;
}

function present(
  url: string,
  { platform = "linux", service = SERVICE, allowLocalhost = false, module = {} as unknown } = {},
) {
  const openExternal = vi.fn(async () => undefined);
  const folders = { resources: "", mainScript: "", applicationData: "", home: "", temporary: "" };
  const presenter = createDodazezevAuthenticationPresenter({
    facts: { platform: platform as "linux" | "darwin", folders },
    allowedOrigin: service,
    allowLocalhost,
    openExternal,
    getWindow: () => ({ nativeHandle: Uint8Array.of(7) }),
    loadModule: () => module,
  });
  return { openExternal, presentation: presenter(url, attempt) };
}

test("on other systems, the browser opens the sign-in page", async () => {
  const { openExternal, presentation } = present(address({ more: "1" }));
  expect(await presentation).toBeUndefined();
  expect(openExternal).toHaveBeenCalledWith(address({ more: "1" }));
});

const LOCAL = "http://127.0.0.1:3000";

// Each row breaks one condition. `URL.origin` leaves out `user@`, so the second row passes the
// origin check and fails on the user name. The last row has the service's own origin, but plain
// HTTP needs `allowLocalhost`.
test.each<{ change: Record<string, string>; options?: { service: string } }>([
  { change: { origin: "https://elsewhere.test" } },
  { change: { origin: "https://user@captions.example.com" } },
  { change: { path: "/auth/other" } },
  { change: { state: "t".repeat(43) } },
  { change: { callback_uri: "http://127.0.0.1:9/callback" } },
  { change: { origin: LOCAL }, options: { service: LOCAL } },
])("opens no page with $change", async ({ change, options }) => {
  const { openExternal, presentation } = present(address(change), options);
  await expect(presentation).rejects.toThrow("Authentication presentation rejected.");
  expect(openExternal).not.toHaveBeenCalled();
});

test("a developer's service may run on this computer", async () => {
  const options = { service: LOCAL, allowLocalhost: true };
  await expect(present(address({ origin: LOCAL }), options).presentation).resolves.toBeUndefined();
});

test("on macOS the page is attached to the window until either side closes it", async () => {
  const cancel = vi.fn();
  const startWebAuthentication = vi.fn((_window, _url, onEnded: (code: string) => void) => {
    // Reports the end before the handle is returned. The presenter copes with that because it
    // creates `closed` before it calls the module.
    onEnded("cancelled");
    return { cancel };
  });
  const options = { platform: "darwin", module: { startWebAuthentication } };
  const sheet = await present(address({}), options).presentation;
  expect(startWebAuthentication).toHaveBeenCalledWith(Uint8Array.of(7), address({}), expect.any(Function));
  expect(await sheet?.closed).toBe("cancelled");
  sheet?.close();
  // The first call drops the native handle, so this one must not cancel again.
  sheet?.close();
  expect(cancel).toHaveBeenCalledOnce();
  await expect(present(address({}), { platform: "darwin" }).presentation).rejects.toThrow(
    "Native authentication unavailable.",
  );
});
