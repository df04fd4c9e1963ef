/**
 * What a profile keeps of the operator's work, in the order in which an import puts it in place. Each is a file
 * or a folder that belongs to another room; here they are moved whole.
 */
export const STORES = [
  "show-package-cache-v1",
  "projection-presets-v1",
  "locale-preference-v1.json",
  "projection-window-preferences-v1.json",
  "cloud-auth-v1",
  "subtitle-update-receipt-v1.json",
  // The pages' own storage. The engine names the folder.
  "Local Storage",
] as const;

export type StoreName = (typeof STORES)[number];
