/*
 * Checks the application menu with a shell double: its commands, the language of its labels and
 * the conditions for the import. `install` starts from defaults that a test overrides in part, and
 * returns the parts of the double together with the mocked actions. Items are chosen by their id
 * or by their visible label.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { privacyPolicyUrl } from "../../../deployment.json";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import nativeLegalCopy from "../../../tools/native-legal-copy.json";
import type { ProcessFacts } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE, type BuildProfile } from "../program/build-profile";
import { type ApplicationMenuOptions, installDodazezevApplicationMenu } from "./application-menu";

// The menu's legal labels need this global constant, so each test gets it from the JSON file.
beforeEach(() => void vi.stubGlobal("__LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__", nativeLegalCopy));

function install(
  options: Partial<ApplicationMenuOptions> = {},
  facts: Partial<ProcessFacts> = {},
  profile: Partial<BuildProfile> = {},
) {
  const shell = new ShellDouble(facts);
  const actions = {
    onOpenFailure: vi.fn(),
    openDiagnostics: vi.fn(async () => ""),
    openMainWindow: vi.fn(),
  };
  // The options come after the mocks, so a test can replace an action. The mock of a replaced
  // action is still returned, but the menu doesn't call it.
  installDodazezevApplicationMenu(
    shell,
    { locale: "en", ...actions, ...options },
    { ...BUILT_IN_DODAZEZEV_BUILD_PROFILE, ...profile },
  );
  return { ...shell, ...actions };
}

test("each command works", () => {
  const { menu, desktop, openDiagnostics, openMainWindow } = install();
  menu.choose("dodazezev-open-main-window");
  menu.choose("Diagnostics");
  menu.choose("Privacy Policy");
  menu.choose("Delete account");
  expect(openMainWindow).toHaveBeenCalledOnce();
  expect(openDiagnostics).toHaveBeenCalledOnce();
  const accountUrl = "https://captions.example.com/dashboard/account#delete-account";
  expect(desktop.openedUrls).toEqual([privacyPolicyUrl, accountUrl]);
});

// The profile's `webBaseUrl` takes precedence over the origin from the deployment file.
test("deleting the account opens the service of this build", () => {
  const { menu, desktop } = install({}, {}, { webBaseUrl: "https://staging.example.com" });
  menu.choose("Delete account");
  expect(desktop.openedUrls).toEqual(["https://staging.example.com/dashboard/account#delete-account"]);
});

test("reports what could not be opened", async () => {
  const { menu, desktop, onOpenFailure } = install({ openDiagnostics: () => Promise.reject(new Error()) });
  desktop.failure = "No browser.";
  for (const label of ["Privacy Policy", "Delete account", "Diagnostics"]) menu.choose(label);
  // A command doesn't return its promise, so the failures arrive later and the test has to wait
  // for them.
  await vi.waitFor(() =>
    expect(onOpenFailure.mock.calls.flat()).toEqual([
      "DODAZEZEV_PRIVACY_BROWSER_OPEN_FAILED",
      "DODAZEZEV_ACCOUNT_DELETE_BROWSER_OPEN_FAILED",
      "DODAZEZEV_DIAGNOSTICS_OPEN_FAILED",
    ]),
  );
});

test("the labels are in the chosen language", () => {
  const { menu } = install({ locale: "ja" });
  expect(menu.locale).toBe("ja");
  menu.choose("プライバシーポリシー");
});

test("offers the import of App Store data in the direct build for macOS only", () => {
  const importStoreData = vi.fn();
  const direct = { distribution: "direct" } as const;
  const mac = { platform: "darwin", isPackaged: true } as const;
  install({ importStoreData }, mac, direct).menu.choose("Import App Store data…");
  expect(importStoreData).toHaveBeenCalledOnce();
  // Each case breaks one condition: there is no import function, the profile isn't a direct one,
  // the build is for the App Store, or the platform is Windows. The second case relies on the
  // built-in profile not having the direct distribution.
  for (const { menu } of [
    install({ importStoreData: null }, mac, direct),
    install({ importStoreData }, mac),
    install({ importStoreData }, { ...mac, isAppStoreBuild: true }, direct),
    install({ importStoreData }, { ...mac, platform: "win32" }, direct),
  ]) {
    // The standard File menu shows that no custom one with the import was built.
    expect(menu.menus).toContainEqual({ kind: "standard", menu: "file" });
  }
});
