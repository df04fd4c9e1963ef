import { ownEntry } from "@lanternquill/texts/text-table";
import { resolveDodazezevUiLocale } from "../ui-locale";

export type NativeLegalCopy = { readonly privacyPolicy: string; readonly deleteAccount: string };

/** Legal texts by locale, inserted by the build. */
declare const __LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__:
  | { readonly [locale: string]: Partial<NativeLegalCopy> }
  | undefined;

/**
 * Returns the legal entries of the Help menu. Throws if they are missing, because a build without them must not start.
 */
export function nativeLegalCopy(languageTag: string): NativeLegalCopy {
  const byLocale =
    typeof __LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__ === "undefined" ? {} : __LNQ_DODAZEZEV_NATIVE_LEGAL_COPY__;
  const { privacyPolicy, deleteAccount } = ownEntry(byLocale, resolveDodazezevUiLocale(languageTag)) ?? {};
  if (!privacyPolicy?.trim() || !deleteAccount?.trim()) {
    throw new Error("Native legal menu labels are missing from the build.");
  }
  return { privacyPolicy, deleteAccount };
}
