import { useSyncExternalStore } from "react";
import { createRoot } from "react-dom/client";
import type { ControllerBridge } from "../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";
import { showEntryCopy } from "../../../common/texts/show-list-copy";
import { LibrarySection } from "./library/library-section";
import { OptionsSection } from "./placement/options-section";
import { StatusSection } from "./placement/status-section";
import { QlabPage } from "./qlab-page";

type QlabPanelOptions = {
  readonly root: HTMLElement;
  readonly bridge: Pick<ControllerBridge, "qlab">;
  readonly onShows: () => void;
};

/** Renders the QLab page. It stays in the window and keeps its choices while other pages are shown. */
export function createQlabPanel({ root, bridge, onShows }: QlabPanelOptions): {
  readonly sync: (snapshot: DodazezevSnapshot, active: boolean) => void;
} {
  const page = new QlabPage(bridge.qlab);
  const reactRoot = createRoot(root);
  const panel = <QlabPanel page={page} onShows={onShows} />;
  return {
    sync: (snapshot, active) => {
      page.sync(snapshot, active);
      // Not drawn before the operator opens it, because that would delay the list of shows at the start.
      if (active) reactRoot.render(panel);
    },
  };
}

function QlabPanel({ page, onShows }: { readonly page: QlabPage; readonly onShows: () => void }) {
  const view = useSyncExternalStore(page.subscribe, () => page.view);
  const { show, locale } = view;
  if (!show) return null;

  const copy = qlabPageCopy(locale);
  const { backToShows, prepareQlab } = showEntryCopy(locale);
  return (
    <div className="qlab-page">
      <header>
        <button
          type="button"
          id="qlab-back"
          className="button icon-button"
          aria-label={backToShows}
          title={backToShows}
          disabled={view.contextLocked}
          onClick={onShows}
        >
          <span aria-hidden="true">‹</span>
        </button>
        <div>
          <h1>{prepareQlab}</h1>
          <p className="muted">{copy.subtitle}</p>
        </div>
      </header>
      <StatusSection page={page} view={view} />
      <OptionsSection page={page} view={view} />
      {view.isLive && (
        <p className="qlab-note" role="status">
          {copy.liveLocked}
        </p>
      )}
      <LibrarySection page={page} view={view} />
    </div>
  );
}
