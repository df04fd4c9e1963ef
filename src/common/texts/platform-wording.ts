/** The title of native message boxes. A product name: it is never translated. */
export const DODAZEZEV_WINDOW_TITLE = "Orrivane Cue Vezevod";

/** The platform that texts are worded for. Pages have no process and ask their browser. */
export function nativeCopyPlatform(): string {
  return globalThis.process?.platform || globalThis.navigator?.platform || "darwin";
}

/** Texts are written for macOS; every other computer is a PC. */
export function platformDisplayText(text: string, platform = nativeCopyPlatform()): string {
  return isPc(platform) ? text.replace(/\bMac\b/g, "PC") : text;
}

/** Words the texts of a record for the platform. Nested records stay as they are. */
export function platformDisplayCopy<Copy extends object>(copy: Copy, platform = nativeCopyPlatform()): Copy {
  if (!isPc(platform)) return copy;
  const worded = Object.entries(copy).map(([key, value]) => [
    key,
    typeof value === "string" ? platformDisplayText(value, platform) : value,
  ]);
  return Object.fromEntries(worded) as Copy;
}

/** Accepts the word of the operating system ("darwin") and that of a browser ("MacIntel"). */
export function isPc(platform: string): boolean {
  return platform !== "" && !/^(?:darwin|mac)/i.test(platform);
}
