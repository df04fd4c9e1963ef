// @vitest-environment happy-dom
import { screen } from "@testing-library/dom";
import { beforeEach, expect, test, vi } from "vitest";
import { openPage, settle, textOf } from "./controller-page.test-data";
import { OPERATOR_SHORTCUT_STORAGE_KEY } from "./keys/shortcut-bindings";
import { changed, liveAt, preparedShow } from "./prepared-show.test-data";

localStorage.setItem(
  OPERATOR_SHORTCUT_STORAGE_KEY,
  JSON.stringify({
    schemaVersion: 2,
    bindings: { previous: "ArrowLeft", next: "KeyN", blackout: "Space" },
  }),
);
let isQuitAccepted = false;
const { page, asked, push, pressInOutput } = await openPage({
  unlockShow: async (password) =>
    password === "elsinore" ? { ok: true, code: "ok" } : { ok: false, code: "doz_unlock_failed" },
  confirmQuit: async () =>
    isQuitAccepted ? { ok: true, code: "ok" } : { ok: false, code: "invalid_request" },
});

beforeEach(async () => {
  await push(preparedShow());
  await settle(() => page.selectSurface("console"));
  asked.length = 0;
});

const press = (code: string, key: string, target: Element = document.body, more: KeyboardEventInit = {}) =>
  settle(() =>
    target.dispatchEvent(
      new KeyboardEvent("keydown", { code, key, bubbles: true, cancelable: true, ...more }),
    ),
  );

function addDialog(attributes: string): Element {
  const holder = document.createElement("div");
  holder.innerHTML = `<div role="dialog" ${attributes}></div>`;
  document.body.append(holder);
  return holder;
}

test("the operator's own shortcuts run the live show", async () => {
  await push(liveAt(3));
  await press("KeyN", "n");
  await press("Space", " ");
  await press("ArrowRight", "ArrowRight");
  expect(asked).toEqual([
    'applyOperatorAction {"type":"next"}',
    'applyOperatorAction {"type":"toggle_blackout"}',
  ]);
});

test("a step is sent even if the page hasn't rendered the previous one yet", async () => {
  const last = 249;
  await push(liveAt(last));
  expect(element("next-cue").getAttribute("aria-disabled")).toBe("true");
  await press("ArrowLeft", "ArrowLeft");
  await press("KeyN", "n");
  expect(asked).toEqual(['applyOperatorAction {"type":"previous"}', 'applyOperatorAction {"type":"next"}']);
});

test("End Show stands out while the phones haven't confirmed the end of the last show", async () => {
  const hasAttention = () =>
    screen.getByRole("button", { name: "End Show" }).classList.contains("doz-end-show-attention");
  await push(liveAt(3));
  expect(hasAttention()).toBe(false);
  await push(liveAt(3, preparedShow({ cloudEnd: { unconfirmed: true } })));
  expect(hasAttention()).toBe(true);
});

test("Space on End Show triggers a blackout and never ends the show", async () => {
  await push(liveAt(3));
  const endShow = screen.getByRole("button", { name: "End Show" });
  endShow.focus();
  await press("Space", " ", endShow);
  expect(asked).toEqual(['applyOperatorAction {"type":"toggle_blackout"}']);
});

test("the shortcuts also work in an output's window, whatever has the focus in the console", async () => {
  await push(liveAt(3));
  element("next-cue").focus();
  await pressInOutput("KeyN");
  await pressInOutput("Space");
  element("next-cue").blur();
  expect(asked).toEqual([
    'applyOperatorAction {"type":"next"}',
    'applyOperatorAction {"type":"toggle_blackout"}',
  ]);
});

test("each show starts with the brightness of its own low glare option, and keeps it after a correction", async () => {
  const openShow = (showId: string, lowGlareMode: boolean, revisionId = "first") => {
    const { projection } = preparedShow();
    const operatorOptions = { ...projection.operatorOptions, lowGlareMode };
    return push(preparedShow({ package: { showId, revisionId }, projection: { operatorOptions } }));
  };
  const brightness = () => document.body.style.getPropertyValue("--operator-console-brightness");
  await openShow("macbeth", false);
  expect(brightness()).toBe("1");
  await openShow("hamlet", true);
  expect(brightness()).toBe("0.65");
  // A newly mounted control would start from the option again.
  await openShow("hamlet", false, "corrected");
  expect(brightness()).toBe("0.65");
  await openShow("macbeth", false);
  expect(brightness()).toBe("1");
});

test("before the show is live, the shortcuts only change the preview", async () => {
  await press("KeyN", "n");
  expect(page.lane.previewCueIndex).toBe(1);
  await press("Space", " ");
  expect(element("blackout").getAttribute("aria-pressed")).toBe("true");
  expect(asked).toEqual([]);
});

test.each<{ readonly name: string; readonly act: () => Promise<void> }>([
  { name: "a held key", act: () => press("KeyN", "n", document.body, { repeat: true }) },
  { name: "a key with Shift", act: () => press("KeyN", "N", document.body, { shiftKey: true }) },
  {
    name: "a letter typed into the jump box",
    act: async () => {
      element("jump-cue").focus();
      await press("KeyN", "n", element("jump-cue"));
      element("jump-cue").blur();
    },
  },
  {
    name: "Space on a focused button, which it presses",
    act: async () => {
      element("next-cue").focus();
      await press("Space", " ", element("next-cue"));
      element("next-cue").blur();
    },
  },
  {
    name: "any key while a dialog is open",
    act: async () => {
      const dialog = addDialog("");
      await press("Space", " ");
      dialog.remove();
    },
  },
  {
    name: "any key on another surface",
    act: async () => {
      await settle(() => page.selectSurface("settings"));
      await press("Space", " ");
    },
  },
])("$name isn't a shortcut", async ({ act }) => {
  await push(liveAt(3));
  await act();
  expect(asked).toEqual([]);
});

test("the blackout shortcut works while a countdown is open", async () => {
  await push(liveAt(3));
  const countdown = addDialog('data-operator-shortcut-pass="true"');
  await press("Space", " ");
  countdown.remove();
  expect(asked).toEqual(['applyOperatorAction {"type":"toggle_blackout"}']);
});

test("opening a locked show from the show list requires its password", async () => {
  await settle(() => page.selectSurface("bootstrap"));
  await push(preparedShow({ dozAccess: "locked" }));
  await settle(() => screen.getByRole("button", { name: "Open Live Console Hamlet" }).click());
  const password = element("doz-unlock-password") as HTMLInputElement;
  const submit = () => settle(() => element("submit-doz-unlock").click());
  expect((element("doz-unlock-dialog") as HTMLDialogElement).open).toBe(true);

  password.value = "wittenberg";
  await submit();
  expect(textOf("doz-unlock-error")).toContain("The DOZ password was not accepted.");
  expect([password.value, page.selectedSurface]).toEqual(["", "bootstrap"]);

  password.value = "elsinore";
  await push(preparedShow());
  await submit();
  expect((element("doz-unlock-dialog") as HTMLDialogElement).open).toBe(false);
  expect(page.selectedSurface).toBe("console");
});

test.each([
  { name: "has expired", notAfter: "2026-01-01T00:00:00.000Z", warning: /has expired.* \(.*2026/ },
  { name: "is refused because of the date", notAfter: "2131-01-01T00:00:00.000Z", warning: /again\.$/ },
])("a warning explains that the open show $name", async ({ notAfter, warning }) => {
  const { showReadiness } = preparedShow();
  const checks = { ...showReadiness.checks, packageValidated: false };
  await push(preparedShow({ package: { notAfter }, showReadiness: { checks } }));
  expect(textOf("package-window-warning")).toMatch(warning);
});

test("if an expired copy keeps the phones from reconnecting to a live show, the console shows why", async () => {
  const live = liveAt(3);
  const { showReadiness } = live;
  const checks = { ...showReadiness.checks, packageValidated: false };
  await push({ ...live, showReadiness: { ...showReadiness, checks } });
  page.requestShowUnlock("console", true);
  expect([textOf("phone-error"), textOf("cloud-action-error")]).toEqual([expect.stringMatching(/./), ""]);
});

test("the dialog before quitting stays usable until the program ends", async () => {
  const dialog = element("quit-confirmation") as HTMLDialogElement;
  const confirm = element("confirm-quit") as HTMLButtonElement;
  await push(preparedShow({ liveSafety: { quitConfirmationRequired: true } }));
  expect(dialog.open).toBe(true);

  await press("Escape", "Escape");
  await press("Escape", "Escape");
  expect([dialog.open, asked]).toEqual([true, ["cancelQuit", "cancelQuit"]]);

  await settle(() => confirm.click());
  expect(confirm.disabled).toBe(false);
  isQuitAccepted = true;
  await settle(() => confirm.click());
  expect(confirm.disabled).toBe(true);

  await push(preparedShow());
  expect(dialog.open).toBe(false);
  await push(preparedShow({ liveSafety: { quitConfirmationRequired: true } }));
  expect(confirm.disabled).toBe(false);
});

test("Escape closes the dialog before quitting, but not the password dialog below it", async () => {
  await push(preparedShow({ dozAccess: "locked" }));
  page.requestShowUnlock("console");
  await push(preparedShow({ dozAccess: "locked", liveSafety: { quitConfirmationRequired: true } }));
  asked.length = 0;
  await press("Escape", "Escape", element("cancel-quit"));
  expect([asked, (element("doz-unlock-dialog") as HTMLDialogElement).open]).toEqual([["cancelQuit"], true]);

  await push(preparedShow({ dozAccess: "locked" }));
  await press("Escape", "Escape", element("doz-unlock-password"));
  expect((element("doz-unlock-dialog") as HTMLDialogElement).open).toBe(false);
});

test("a screen reader announces the page that opens, and finds one main part on it", async () => {
  const seen = [];
  for (const surface of ["settings", "bootstrap", "console"] as const) {
    await settle(() => page.selectSurface(surface));
    const mainParts = [...document.querySelectorAll("main")].filter(({ hidden }) => !hidden);
    seen.push([element("announcements").lastElementChild?.textContent, mainParts.length]);
  }
  expect(seen).toEqual([
    ["Projector Settings", 1],
    ["Choose a show", 1],
    ["Audience cannot see subtitles - Click 'Go Live' to start", 1],
  ]);
});

test("a screen reader announces what the show does, but not its cues", async () => {
  const announced = async (snapshot: ReturnType<typeof preparedShow>) => {
    element("announcements").replaceChildren();
    await push(snapshot);
    return [...element("announcements").children].map(({ textContent }) => textContent);
  };
  const live = liveAt(3);
  const dark = changed(live, { projection: { blackoutActive: true } });
  const intermission = (minutes: number) =>
    changed(live, { phoneControl: { intermissionUntil: Date.now() + minutes * 60_000 + 900 } });
  expect(await announced(live)).toEqual(["Show is Live"]);
  expect(await announced(liveAt(4))).toEqual([]);
  // The control bar announces the blackout.
  expect(await announced(dark)).toEqual([]);
  expect(await announced(live)).toEqual(["Blackout is off"]);
  expect(await announced(intermission(20))).toEqual(["Intermission 20:00"]);
  expect(await announced(intermission(25))).toEqual(["Intermission 25:00"]);
  expect(await announced(live)).toEqual(["Show is Live"]);
  const replaced = changed(live, { phoneControl: { status: "replaced" } });
  expect(await announced(replaced)).toEqual(["Another controller took over"]);
  await push(live);
  expect(await announced(preparedShow())).toEqual([
    "Audience cannot see subtitles - Click 'Go Live' to start",
  ]);
});

test("failure messages move into the console while it is shown", async () => {
  const isInConsole = () => element("operator-console-root").contains(element("action-error"));
  expect(isInConsole()).toBe(true);
  await settle(() => page.selectSurface("settings"));
  expect(isInConsole()).toBe(false);
});

test("the console follows the show even if a notice of the page can't be drawn", async () => {
  const reportError = vi.fn();
  vi.stubGlobal("reportError", reportError);
  const notice = element("cloud-end-warning");
  notice.id = "";
  await push(liveAt(3));
  await press("KeyN", "n");
  notice.id = "cloud-end-warning";
  vi.unstubAllGlobals();
  expect(reportError).toHaveBeenCalled();
  expect(asked).toEqual(['applyOperatorAction {"type":"next"}']);
});

test("the operator can sign out of an account that the keyring doesn't return", async () => {
  const signedOut = preparedShow({ cloudStatus: "signed_out" });
  await push(signedOut);
  expect(element("sign-out").hidden).toBe(true);
  await push({ ...signedOut, cloudAuthRestoreFailure: "secure_storage_unavailable" });
  expect(element("sign-out").hidden).toBe(false);
});

function element(id: string): HTMLElement {
  const found = document.getElementById(id);
  if (!found) throw new Error(`There is no ${id}.`);
  return found;
}
