import { textsFor } from "@lanternquill/texts/texts";

export type ShowLifecycleCopy = ReturnType<typeof showLifecycleCopy>;

/** Translations for paging through the cues, and for the reasons why a show has to wait. */
export function showLifecycleCopy(locale: string) {
  const { common, console, showList } = textsFor(locale);
  const { pendingDownloadReady, openPendingDownload, pendingDownloadBlocked } = showList.cloudShows;
  return {
    ...console.paging,
    cancel: common.cancel,
    pendingDownloadReady,
    openPendingDownload,
    pendingDownloadBlocked,
  };
}
