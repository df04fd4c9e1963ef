import {
  buildDefaultQlabDisplayStyle,
  normalizeQlabDisplayStyle,
  type QlabDisplayStyle,
} from "@lanternquill/runtime-client/qlab/display-style";

export const TEXT_ALIGNMENTS = ["left", "center", "right"] as const;
export type TextAlignment = (typeof TEXT_ALIGNMENTS)[number];

export type AlignedStyle = QlabDisplayStyle & { readonly textAlignment: TextAlignment };

/** The style of the captions in QLab by language, including languages that aren't in use at the moment. */
export type DisplaySettings = ReadonlyMap<string, AlignedStyle>;

/** Distributes the languages over the height of the canvas. */
export function defaultStyle(position: number, languageCount: number): AlignedStyle {
  return { ...buildDefaultQlabDisplayStyle(position, languageCount), textAlignment: "center" };
}

const MAX_STORED_LANGUAGES = 32;

/** All shows of a project use the same styles. */
export function displayStorageKey(projectId: string): string {
  return `qlab-display:${projectId}`;
}

/** Returns an empty map if nothing valid is stored. */
export function readDisplaySettings(projectId: string): DisplaySettings {
  try {
    const stored = JSON.parse(localStorage.getItem(displayStorageKey(projectId)) ?? "{}");
    const members = Object.entries(stored).slice(0, MAX_STORED_LANGUAGES);
    return new Map(
      members.flatMap(([language, value]) => {
        const style = normalizeQlabDisplayStyle(value);
        return style ? [[language, alignedStyle(style, value)] as const] : [];
      }),
    );
  } catch {
    return new Map();
  }
}

/** Rounds the canvas size, because QLab only accepts whole pixels. */
function alignedStyle(style: QlabDisplayStyle, stored: unknown): AlignedStyle {
  const { textAlignment } = stored as { readonly textAlignment?: unknown };
  return {
    ...style,
    canvasWidth: Math.round(style.canvasWidth),
    canvasHeight: Math.round(style.canvasHeight),
    textAlignment: TEXT_ALIGNMENTS.find((alignment) => alignment === textAlignment) ?? "center",
  };
}

export function storeDisplaySettings(projectId: string, settings: DisplaySettings): void {
  try {
    localStorage.setItem(displayStorageKey(projectId), JSON.stringify(Object.fromEntries(settings)));
  } catch {
    // Without storage, the settings are kept until the window closes.
  }
}
