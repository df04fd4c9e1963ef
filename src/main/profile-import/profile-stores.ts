/**
 * The files and folders of a profile that contain the operator's work, in the order in which an import installs them.
 * Their formats belong to other modules, so they are moved as a whole.
 */
export const STORES = [
  "show-package-cache-v1",
  "projection-presets-v1",
  "locale-preference-v1.json",
  "projection-window-preferences-v1.json",
  "cloud-auth-v1",
  "subtitle-update-receipt-v1.json",
  // Local storage of the program's pages. The browser engine defines the name.
  "Local Storage",
] as const;

export type StoreName = (typeof STORES)[number];
