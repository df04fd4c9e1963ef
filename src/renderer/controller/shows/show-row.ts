import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import type { ExpiredCopyAction } from "../../../common/texts/failure-messages";
import { formatExpiry } from "../page/format-expiry";
import type { ListMoment } from "./list-moment";

/** Actions for a show in the list. Each button has its action as a data attribute. */
export type ShowAction =
  | "sync"
  | "resync"
  | "activate-update"
  | "activate-pending"
  | "cancel-download"
  | "console"
  | "cached-console"
  | "open-console"
  | "open-qlab"
  | "editor"
  | ExpiredCopyAction;

export interface ShowButton {
  readonly action: ShowAction;
  readonly label: string;
  readonly disabled: boolean;
  /** "→" opens the show, "⟳" downloads or refreshes something. */
  readonly sign?: "→" | "⟳";
  /** Tooltip: what the button does, or why it is disabled. */
  readonly hint?: string | undefined;
}

export interface ShowBadge {
  readonly kind: "ready" | "warning" | "update";
  readonly text: string;
}

/** View model of one row in the show list. */
export interface ShowRow {
  readonly kind: "cloud" | "cached" | "undeployed";
  readonly jobId: string | null;
  readonly projectId: string | null;
  /** Copy of the show on this computer. */
  readonly cached: CachedPackageSummary | null;
  readonly title: string;
  readonly badges: readonly ShowBadge[];
  /** Button beside the badge that announces a new revision. */
  readonly update: ShowButton | null;
  readonly notes: readonly string[];
  /** The first button is the row's main one. */
  readonly buttons: readonly ShowButton[];
  /** Further actions, in the menu beside the main button. */
  readonly menu: readonly ShowButton[];
  readonly marks: Readonly<Record<`data-${string}`, string | boolean | undefined>>;
  /** Progress of the current download from 0 to 1, or null if it isn't known yet. */
  readonly downloadedShare?: number | null;
}

/** Describes the show's length, its languages and its expiry date. */
export function describeShow(
  {
    cueCount,
    languages,
    notAfter,
  }: { readonly cueCount: number | null; readonly languages: readonly string[]; readonly notAfter: string },
  { copy, snapshot: { locale } }: ListMoment,
): string {
  const expiry = `${copy.expiresAt} ${formatExpiry(notAfter, locale)}`;
  return `${cueCount ?? "—"} ${copy.cuesLabel} · ${languages.join(", ")} · ${expiry}`;
}

/** Menu entries that open the copy on this computer. They are disabled together with the main button. */
export function copyEntries(
  cached: CachedPackageSummary,
  main: ShowButton | undefined,
  { openLabel, isQlabSupported, prepareQlabLabel }: ListMoment,
): readonly ShowButton[] {
  const disabled = !main || main.disabled || main.action === "activate-update";
  return [
    { action: "open-console", label: openLabel(cached), disabled },
    ...(isQlabSupported ? [{ action: "open-qlab", label: prepareQlabLabel, disabled } as const] : []),
  ];
}
