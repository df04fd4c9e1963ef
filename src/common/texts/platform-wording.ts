/** Title of native message boxes. A product name, which is never translated. */
export const DODAZEZEV_WINDOW_TITLE = "Orrivane Cue Vezevod";

/** Returns the current platform. Pages have no `process` and use the browser's value. */
export function nativeCopyPlatform(): string {
  return globalThis.process?.platform || globalThis.navigator?.platform || "darwin";
}

/** Texts are written for macOS. On other platforms, "Mac" is replaced by "PC". */
export function platformDisplayText(text: string, platform = nativeCopyPlatform()): string {
  return isPc(platform) ? text.replace(/\bMac\b/g, "PC") : text;
}

/** Adapts the texts of a record to the platform. Nested records are unchanged. */
export function platformDisplayCopy<Copy extends object>(copy: Copy, platform = nativeCopyPlatform()): Copy {
  if (!isPc(platform)) return copy;
  const worded = Object.entries(copy).map(([key, value]) => [
    key,
    typeof value === "string" ? platformDisplayText(value, platform) : value,
  ]);
  return Object.fromEntries(worded) as Copy;
}

/** Accepts the platform names of Node.js ("darwin") and of browsers ("MacIntel"). */
export function isPc(platform: string): boolean {
  return platform !== "" && !/^(?:darwin|mac)/i.test(platform);
}
