// @vitest-environment happy-dom
import { screen } from "@testing-library/dom";
import { afterEach, beforeEach, expect, test } from "vitest";
import { controllerSnapshot } from "../../../../tests/builders/snapshots";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { loadPageMarkup, scriptedBridge, settle, textOf } from "../controller-page.test-data";
import { createSoftwareUpdatePanel } from "./software-update-panel";

type Update = DodazezevSnapshot["update"];

/**
 * Candidate ids: `A` is the release on offer, `B` a newer one, `OLD` the previous version.
 */
const A = "a".repeat(64);
const B = "b".repeat(64);
const OLD = "c".repeat(64);

/**
 * Starting point of the tests: one release to install and one version to return to, with nothing
 * staged yet.
 */
const available: Update = {
  status: "available",
  availableVersion: "1.3.0",
  candidateId: A,
  rollbackVersion: "1.1.0",
  rollbackCandidateId: OLD,
  stagedVersion: null,
  stagedKind: null,
  canInstall: true,
};

/**
 * The requests that reached the bridge, in order, each as its name and arguments joined by spaces.
 */
let asked: string[];
/** Answers the pending request. */
let finish: (result: DodazezevActionResult) => Promise<void>;
let panel: ReturnType<typeof createSoftwareUpdatePanel>;

beforeEach(() => {
  loadPageMarkup();
  // `render` expects that the page has selected its surface already.
  document.body.dataset.surface = "bootstrap";
  asked = [];
  // Makes a bridge method whose promise stays open until the test calls `finish`, so a test can
  // look at the page in the middle of a request. Each call replaces `finish`, which therefore
  // answers only the latest request.
  const request =
    (name: string) =>
    (...values: readonly unknown[]) => {
      asked.push([name, ...values].join(" "));
      return new Promise<DodazezevActionResult>((resolve) => {
        finish = (result) => settle(() => resolve(result));
      });
    };
  // Has to follow `loadPageMarkup`, because the constructor looks up the dialog and the buttons at
  // once.
  panel = createSoftwareUpdatePanel({
    ...scriptedBridge().bridge,
    checkForUpdates: request("check"),
    downloadUpdate: request("download"),
    installUpdate: request("install"),
    revealStagedUpdate: request("reveal"),
  });
});

// The panel's listeners on the document stay, so leave it nothing to offer in the next test.
afterEach(() => show({ canInstall: false }));

/**
 * Renders a snapshot with no live show and no open projection. `update` is merged into
 * `available`, but `change` comes last and replaces whole fields of the snapshot.
 */
const show = (update: Partial<Update> = {}, change: Partial<DodazezevSnapshot> = {}) =>
  settle(() => {
    const snapshot = controllerSnapshot();
    panel.render({
      ...snapshot,
      phase: "no_package",
      projection: { ...snapshot.projection, open: false },
      update: { ...available, ...update },
      ...change,
    });
  });
/**
 * A disabled button ignores `click()`, as it would ignore the operator.
 */
const press = (id: string) => settle(() => document.getElementById(id)?.click());
const dialog = (id = "app-update-dialog") => document.getElementById(id) as HTMLDialogElement;
const pressEscape = () =>
  settle(() =>
    dialog().dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true, cancelable: true })),
  );

// "Later" puts `A` among the dismissed releases, so the second `show` leaves the dialog closed.
// Opening it by hand takes `A` out again, and Escape puts it back. The check takes it out once
// more, so the next snapshot offers it. Opening and closing the dialog sends no request, which
// leaves "check" as the only one.
test("offers a release once, and after Later only on request", async () => {
  await show();
  expect(dialog().open).toBe(true);
  expect(document.activeElement?.id).toBe("app-update-later");
  expect(textOf("app-update-body")).toContain("Version 1.3.0 is ready.");
  await press("app-update-later");
  await show();
  expect(dialog().open).toBe(false);
  await press("install-update");
  expect(dialog().open).toBe(true);
  await pressEscape();
  expect(dialog().open).toBe(false);
  await press("check-updates");
  await show();
  expect(dialog().open).toBe(true);
  expect(asked).toEqual(["check"]);
});

// The first confirmation stays unanswered, so Escape, "Later" and the second confirmation have no
// effect. After the failure the third one gets through, which makes two requests to install.
test("the dialog stays open during an installation, and a failed one can be retried", async () => {
  await show();
  await press("app-update-confirm");
  await pressEscape();
  await press("app-update-later");
  await press("app-update-confirm");
  expect(dialog().open).toBe(true);
  expect(screen.getByRole("progressbar", { hidden: true }).hidden).toBe(false);
  await show({ status: "installing" });
  await finish({ ok: false, code: "update_failed" });
  // The text in the dialog depends on the status in the snapshot, not on the answer to the
  // request.
  await show({ status: "error" });
  expect(textOf("app-update-error")).toMatch(/^The app update could not be completed\./);
  await press("app-update-confirm");
  expect(asked).toEqual([`install ${A} current`, `install ${A} current`]);
});

test.each<{ name: string; update?: Partial<Update>; change?: Partial<DodazezevSnapshot> }>([
  { name: "the show goes live", change: { phase: "live" } },
  { name: "an update is pending in the system", update: { status: "restart_required", canInstall: false } },
  { name: "the release is withdrawn", update: { candidateId: null, availableVersion: null } },
])("withdraws the offer when $name", async ({ update, change }) => {
  await show();
  await show(update, change);
  expect(dialog().open).toBe(false);
  // Leaves time for the dialog's `close` event, which renders the panel once more. That mustn't
  // bring the offer back.
  await settle();
  expect(dialog().open).toBe(false);
});

test("a newer release opens the dialog again", async () => {
  await show();
  // Listens before the newer snapshot comes, or the event could be missed. That snapshot only
  // closes the dialog for `A`; the one for `B` opens when `close` has been handled.
  const closed = new Promise((resolve) => dialog().addEventListener("close", resolve, { once: true }));
  await show({ candidateId: B, availableVersion: "1.4.0" });
  await settle(() => closed);
  expect(dialog().open).toBe(true);
  expect(textOf("app-update-body")).toContain("Version 1.4.0 is ready.");
});

test("waits until other dialogs are closed", async () => {
  dialog("quit-confirmation").showModal();
  await show();
  expect(dialog().open).toBe(false);
  // No new snapshot is needed here: the panel hears the other dialog close and renders the last
  // one again.
  await settle(() => dialog("quit-confirmation").close());
  expect(dialog().open).toBe(true);
});

test("after choosing the previous version, the operator isn't offered the update", async () => {
  await show();
  await press("app-update-later");
  // `canInstall` is true, so this asks a question instead of starting a download. Opening it also
  // dismisses `A`, and "Later" on the previous version adds nothing to that.
  await press("download-rollback");
  expect(textOf("app-update-title")).toBe("Return to a previous app version?");
  await press("app-update-later");
  await show();
  expect(dialog().open).toBe(false);
});

// The first and the last case have the same code. Only the status differs, and `restart_required`
// outranks whatever the code says.
test.each<{ code: DodazezevActionResult["code"]; status?: Update["status"]; text: RegExp }>([
  { code: "update_blocked_live", text: /^Updates are blocked/ },
  { code: "update_unavailable", text: /^Updates are not enabled/ },
  { code: "invalid_request", text: /^The app update could not be completed/ },
  { code: "update_blocked_live", status: "restart_required", text: /^The updater could not confirm/ },
])("the message for $code with the status $status", async ({ code, status = "idle", text }) => {
  await show({ candidateId: null });
  await press("check-updates");
  // The status changes while the request is still open, because the message goes by the latest
  // snapshot at the time of the answer.
  await show({ candidateId: null, status });
  await finish({ ok: false, code } as DodazezevActionResult);
  expect(textOf("update-error")).toMatch(text);
});

/**
 * Ids of the buttons in page order, the disabled ones in parentheses. Only a button's own `hidden`
 * attribute counts, not that of an element around it.
 */
const shownButtons = () =>
  [...document.querySelectorAll<HTMLButtonElement>("#software-updates button:not([hidden])")].map(
    ({ id, disabled }) => (disabled ? `(${id})` : id),
  );

// A button can be left out or merely disabled, and the lists tell these apart. With an archive
// ready, `reveal-update` takes the place of `download-update`; during a download the three buttons
// stay where they are but can't be pressed.
test.each<{ name: string; update: Partial<Update>; state: string; buttons: readonly string[] }>([
  {
    name: "it can install",
    update: { candidateId: null, availableVersion: null, status: "up_to_date" },
    state: "This app is up to date.",
    buttons: ["check-updates", "download-rollback"],
  },
  {
    name: "it can only download",
    update: { canInstall: false },
    state: "Signed update available: 1.3.0",
    buttons: ["check-updates", "download-update", "download-rollback"],
  },
  {
    name: "an archive is ready",
    update: { canInstall: false, status: "ready", stagedKind: "current", stagedVersion: "1.3.0" },
    state: "Verified update ready for manual install: 1.3.0",
    buttons: ["check-updates", "download-rollback", "reveal-update"],
  },
  {
    name: "it downloads",
    update: { canInstall: false, status: "downloading" },
    state: "Downloading and verifying…",
    buttons: ["(check-updates)", "(download-update)", "(download-rollback)"],
  },
])("the update section when $name", async ({ update, state, buttons }) => {
  await show(update);
  expect(textOf("update-state")).toBe(state);
  expect(shownButtons()).toEqual(buttons);
});
