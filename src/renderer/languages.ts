import { translations } from "@lanternquill/texts/translations";
import { languageScript } from "../common/page-address";

/** A caption never waits longer than this for the toolbar's language. English stands in. */
const LONGEST_WAIT_MS = 1000;

/** The languages whose texts can be looked up, or could not be loaded. */
const settled = new Set(["en", ...Object.keys(translations)]);

/** Loads the texts of a locale, unless the page has them. Never rejects. */
export async function loadLanguage(locale: string): Promise<void> {
  if (settled.has(locale)) return;
  await new Promise<unknown>((resolve) => {
    const script = document.createElement("script");
    script.src = `../${languageScript(locale)}`;
    script.onload = resolve;
    script.onerror = resolve;
    document.head.append(script);
    setTimeout(resolve, LONGEST_WAIT_MS);
  });
  settled.add(locale);
}

interface SnapshotSource<Snapshot> {
  readonly getSnapshot: () => Promise<Snapshot>;
  readonly onSnapshot: (listener: (snapshot: Snapshot) => void) => () => void;
}

/** Holds back a snapshot in another language until the page has its texts, because drawing looks them up. */
export function inLoadedLanguages<Snapshot extends { readonly locale: string }>({
  getSnapshot,
  onSnapshot,
}: SnapshotSource<Snapshot>): SnapshotSource<Snapshot> {
  return {
    getSnapshot: async () => {
      const snapshot = await getSnapshot();
      await loadLanguage(snapshot.locale);
      return snapshot;
    },
    onSnapshot: (listener) => {
      let newest: Snapshot | null = null;
      return onSnapshot((snapshot) => {
        newest = snapshot;
        if (settled.has(snapshot.locale)) return listener(snapshot);
        void loadLanguage(snapshot.locale).then(() => {
          if (newest === snapshot) listener(snapshot);
        });
      });
    },
  };
}
