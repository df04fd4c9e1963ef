/*
 * Tests the language request from the controller's message down to the file on disk. Each case
 * starts the program on a fresh temporary profile, sends a choice through the registered handler,
 * and reads back the current language, the reply and the saved file. Starting again on the same
 * file stands for a restart.
 */
import { mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import path from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import type { RequestHandler, RequestSender } from "../../shell/contract";
import { LocalePreference } from "../preferences/locale-preference";
import { currentUiLocale } from "../show/show-state";
import { createWindowAnswers } from "./answer";
import { registerLocaleIpc } from "./locale-request";

/**
 * The sender check below compares identity, so a copy of this object counts as another sender,
 * whatever its fields.
 */
const CONTROLLER: RequestSender = { pageId: 1, frameUrl: "" };
let folder = "";
let file = "";

beforeEach(() => {
  folder = temporaryFolder();
  // The "profile" folder doesn't exist yet. The first save has to create it, and a test that
  // writes the file itself must make the folder first.
  file = path.join(folder, "profile", "locale-preference-v1.json");
});

/** Starts the program with the same profile. */
function start(systemLocale = "fr-CA") {
  // Every start builds a new preference, so a second start knows only what the first one wrote to
  // the file.
  const preference = new LocalePreference(file);
  const onChanged = vi.fn();
  // Replaced by the real handler during registration below. choose() looks it up at each call.
  let answer: RequestHandler = () => undefined;
  registerLocaleIpc({
    ...createWindowAnswers(
      {
        handle: (name, handler) => {
          // Fails the test if a request is registered under any other name.
          expect(name).toBe(DODAZEZEV_IPC.setLocale.name);
          answer = handler;
        },
      },
      { isTrustedSender: (sender) => sender === CONTROLLER, getProjectionOutputId: () => null },
    ),
    preference,
    onChanged,
  });
  return {
    locale: () => currentUiLocale({ localePreference: preference, systemLocale: () => systemLocale }),
    choose: (request: unknown, sender = CONTROLLER) => answer(sender, request),
    onChanged,
  };
}

test("a chosen language is used at once, and after a restart", async () => {
  const run = start();
  expect(run.locale()).toBe("fr");
  expect(await run.choose({ locale: "zh-TW" })).toEqual({ ok: true, code: "ok" });
  expect(run.onChanged).toHaveBeenCalledOnce();
  expect(run.locale()).toBe("zh-TW");
  // Compares the exact text, including the newline at the end.
  expect(readFileSync(file, "utf8")).toBe('{"schemaVersion":1,"locale":"zh-TW"}\n');
  // The system is German this time, so "zh-TW" can only come from the saved file.
  expect(start("de-AT").locale()).toBe("zh-TW");
});

test("if the language can't be saved, the previous one is kept", async () => {
  const run = start();
  // This choice succeeds, so there is a file to replace below and an earlier language to keep.
  await run.choose({ locale: "ja" });
  // A folder can't be replaced by a file, so saving fails.
  rmSync(file);
  mkdirSync(file);
  expect(await run.choose({ locale: "ko" })).toEqual({ ok: false, code: "local_storage_failed" });
  expect(run.locale()).toBe("ja");
  // The one call belongs to "ja". The failed "ko" must not refresh the screen.
  expect(run.onChanged).toHaveBeenCalledOnce();
});

// The first two cases leave out the sender, so choose() falls back to the controller and only the
// request is at fault.
test.each([
  { name: "an unsupported language", request: { locale: "pt-BR" } },
  { name: "an unknown field", request: { locale: "pt", region: "BR" } },
  { name: "another window", request: { locale: "pt" }, sender: { ...CONTROLLER, pageId: 2 } },
])("refuses $name", async ({ request, sender }) => {
  const run = start();
  expect(await run.choose(request, sender)).toEqual({ ok: false, code: "invalid_request" });
  expect(run.locale()).toBe("fr");
});

// Hong Kong Chinese maps to the Traditional Chinese locale, a region is dropped when only the
// language is supported, and an unsupported language falls back to English.
test.each([
  { systemLocale: "zh-HK", locale: "zh-TW" },
  { systemLocale: "pt-BR", locale: "pt" },
  { systemLocale: "nb-NO", locale: "en" },
])("a new profile on a $systemLocale system starts in $locale", ({ systemLocale, locale }) => {
  expect(start(systemLocale).locale()).toBe(locale);
});

// The contents are an empty file, broken JSON, a locale in the wrong case and another schema
// version.
test.each(["", "{", '{"schemaVersion":1,"locale":"DE"}', '{"schemaVersion":2,"locale":"de"}'])(
  "follows the system when the file holds %j, and leaves the file",
  (content) => {
    mkdirSync(path.dirname(file));
    writeFileSync(file, content);
    expect(start().locale()).toBe("fr");
    expect(readFileSync(file, "utf8")).toBe(content);
  },
);
