import { translations } from "@lanternquill/texts/translations";
import { languageScript } from "../common/page-address";

/** Longest time that a caption waits for the translations of the toolbar. After that the toolbar is in English. */
const LONGEST_WAIT_MS = 1000;

/** Languages whose translations are loaded, or failed to load. */
const settled = new Set(["en", ...Object.keys(translations)]);

/** Loads the translations of a locale if the page doesn't have them yet. Never rejects. */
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

/** Delays a snapshot in another language until its translations are loaded, because drawing needs them. */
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
