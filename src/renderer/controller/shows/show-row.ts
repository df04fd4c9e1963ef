import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import type { ExpiredCopyAction } from "../../../common/texts/failure-messages";
import { formatExpiry } from "../format-expiry";
import type { ListMoment } from "./list-moment";

/** All that can be done with a show of the list. The row's buttons are marked with it. */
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
  /** → leads into the show, ⟳ fetches something for it. */
  readonly sign?: "→" | "⟳";
  /** Why it is disabled, or what it means. */
  readonly hint?: string | undefined;
}

export interface ShowBadge {
  readonly kind: "ready" | "warning" | "update";
  readonly text: string;
}

/** One row of the list, ready to be drawn. */
export interface ShowRow {
  readonly kind: "cloud" | "cached" | "undeployed";
  readonly jobId: string | null;
  readonly projectId: string | null;
  /** The copy on this computer. */
  readonly cached: CachedPackageSummary | null;
  readonly title: string;
  readonly badges: readonly ShowBadge[];
  /** Beside the badge that tells of a new revision. */
  readonly update: ShowButton | null;
  readonly notes: readonly string[];
  /** The first one is the row's main button. */
  readonly buttons: readonly ShowButton[];
  /** What else can be done, behind the main button. */
  readonly menu: readonly ShowButton[];
  readonly marks: Readonly<Record<`data-${string}`, string | boolean | undefined>>;
  /** Of a download that is under way: from 0 to 1, or null while it is not known. */
  readonly downloadedShare?: number | null;
}

/** How long it is, in which languages, and until when it can be run. */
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

/** The ways into a copy that are behind the main button, too. */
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
