import { translations } from "@lanternquill/texts/translations";
import { languageScript } from "../common/page-address";

/** Longest time that a caption waits for the translations of the toolbar. Until they arrive, the toolbar is in English. */
const LONGEST_WAIT_MS = 1000;

/** Languages whose translations are loaded, took too long, or failed to load. */
const settled = new Set(["en", ...Object.keys(translations)]);
const waits = new Map<string, Promise<void>>();
let onLateTranslation = (): void => undefined;

/** Loads the translations of a locale if the page doesn't have them yet. Never rejects. */
export async function loadLanguage(locale: string): Promise<void> {
  if (settled.has(locale)) return;
  const wait = waits.get(locale) ?? startLoading(locale);
  waits.set(locale, wait);
  await wait;
  settled.add(locale);
}

function startLoading(locale: string): Promise<void> {
  return new Promise((resolve) => {
    const script = document.createElement("script");
    script.src = `../${languageScript(locale)}`;
    script.onload = () => (settled.has(locale) ? onLateTranslation() : resolve());
    script.onerror = () => resolve();
    document.head.append(script);
    setTimeout(resolve, LONGEST_WAIT_MS);
  });
}

interface SnapshotSource<Snapshot> {
  readonly getSnapshot: () => Promise<Snapshot>;
  readonly onSnapshot: (listener: (snapshot: Snapshot) => void) => () => void;
}

/**
 * Delays a snapshot in another language until its translations are loaded, because drawing needs them. If they take too
 * long, sends the newest snapshot again when they arrive.
 */
export function inLoadedLanguages<Snapshot extends { readonly locale: string }>({
  getSnapshot,
  onSnapshot,
}: SnapshotSource<Snapshot>): SnapshotSource<Snapshot> {
  let newest: Snapshot | null = null;
  return {
    getSnapshot: async () => {
      const snapshot = await getSnapshot();
      newest ??= snapshot;
      await loadLanguage(snapshot.locale);
      return snapshot;
    },
    onSnapshot: (listener) => {
      onLateTranslation = () => {
        if (newest && settled.has(newest.locale)) listener(newest);
      };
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
