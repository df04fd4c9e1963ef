// @vitest-environment happy-dom
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { de } from "@lanternquill/texts/locales/de";
import { fr } from "@lanternquill/texts/locales/fr";
import { expect, test, vi } from "vitest";
import { dodazezevCopy } from "../common/texts/dodazezev-copy";
import { inLoadedLanguages } from "./languages";
import { toolbarCopy } from "./projection/toolbar-labels";

// Replaces the module that `languages.ts` takes its initial translations from, so that German and
// French still have to be loaded by script.
vi.mock("@lanternquill/texts/translations", () => import("@lanternquill/texts/translations-in-pages"));

// Each case needs its own language, because `languages.ts` remembers settled locales for as long
// as the module lives.
test.each([
  { name: "first", locale: "de", translation: de, isPushed: false },
  { name: "later", locale: "fr", translation: fr, isPushed: true },
])(
  "a translation of the $name language that takes long to load replaces the English texts when it arrives",
  async ({ locale, translation, isPushed }) => {
    vi.useFakeTimers();
    const scripts: HTMLScriptElement[] = [];
    // The script never reaches the page, so the test alone decides when its `onload` runs.
    vi.spyOn(document.head, "append").mockImplementation((script) => {
      scripts.push(script as HTMLScriptElement);
    });
    let push = (_snapshot: { readonly locale: string }) => {};
    const { getSnapshot, onSnapshot } = inLoadedLanguages({
      getSnapshot: async () => ({ locale }),
      onSnapshot: (listener) => {
        push = listener;
        return () => undefined;
      },
    });
    const drawn: string[][] = [];
    const draw = (snapshot: { readonly locale: string }) => {
      const { endShow } = getDozCopy(snapshot.locale).projectionV1.operatorShell.header;
      drawn.push([
        endShow,
        dodazezevCopy(snapshot.locale).cancelQuit,
        toolbarCopy(snapshot.locale).closeWindow,
      ]);
    };
    // This comes before the first snapshot because `onSnapshot` also registers the listener that
    // redraws after a late translation.
    onSnapshot(draw);

    if (isPushed) push({ locale });
    else void getSnapshot().then(draw);
    // Exactly the longest wait passes, so the locale counts as settled and is drawn once, without
    // its translation.
    await vi.advanceTimersByTimeAsync(1000);
    expect(drawn).toHaveLength(1);

    Object.assign(globalThis.lanternquillTranslations ?? {}, { [locale]: translation });
    // The locale is already settled, so `onload` sends the newest snapshot again and causes the
    // second drawing.
    scripts[0]?.onload?.(new Event("load"));
    expect(drawn[1]).toEqual([
      translation.console?.header?.endShow,
      translation.console?.quitting?.cancelQuit,
      translation.projectionWindow?.toolbar?.closeWindow,
    ]);
  },
);
