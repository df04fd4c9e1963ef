/*
 * Fills the software update section of the page from a controller snapshot. `renderUpdateSection`
 * is the entry point and the part that touches the page. It takes the status line from
 * `updateStateText` and the button states from `sectionControls`, which both work only from their
 * arguments. Nothing is kept between renders, so the page shows the state of the last snapshot
 * passed in, and a change of surface or of `isInstalling` needs another call. The rule for when
 * installing is forbidden comes from `areUpdatesBlocked`, so the install button follows the same
 * rule as the offer.
 */
import { colon } from "@lanternquill/texts/colon";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { buttonById, byId, setText } from "../page/page-elements";
import { areUpdatesBlocked } from "./update-offer";

/**
 * Taken from the return type of `dodazezevCopy`, so using a text here that it doesn't supply fails
 * to compile.
 */
type Copy = ReturnType<typeof dodazezevCopy>;

/**
 * All three values are required, so each render overwrites whatever the previous one left on a
 * button.
 */
type Control = { readonly text: string; readonly isShown: boolean; readonly isEnabled: boolean };

/**
 * The keys double as the element ids of the buttons, so renaming one means renaming it in the page
 * too. `Record` demands an entry for each key, so a forgotten button is a compile error.
 */
type SectionControls = Readonly<
  Record<
    "check-updates" | "install-update" | "download-update" | "download-rollback" | "reveal-update",
    Control
  >
>;

/** Renders the update section below the show list. */
export function renderUpdateSection(snapshot: DodazezevSnapshot, copy: Copy, isInstalling: boolean): void {
  const { phase, projection, update } = snapshot;
  // The surface is read from the body's data attribute, not from the snapshot, so it must be set
  // before this runs.
  const isInShowList = document.body.dataset.surface === "bootstrap";
  // Any one of these conditions hides the whole section, whatever the buttons below come out as.
  // With the status `restart_required` it still shows in the show list while no show is live and
  // no output is open, so the user can read that message.
  byId("software-updates").hidden =
    !isInShowList || phase === "live" || projection.open || update.status === "unavailable";
  setText("software-updates-label", copy.softwareUpdates);
  setText("update-state", updateStateText(snapshot, copy));
  // `Object.entries` gives the keys back as plain strings, so the compiler no longer checks here
  // that an id belongs to a known button.
  for (const [id, control] of Object.entries(sectionControls(snapshot, copy, isInstalling))) {
    const button = buttonById(id);
    setText(id, control.text);
    // Hidden and disabled are set independently. With no candidate, for example, the install
    // button is hidden yet may count as enabled, so hiding is what keeps it out of reach.
    button.hidden = !control.isShown;
    button.disabled = !control.isEnabled;
  }
}

/**
 * Chooses the line by the status alone. An open output or a live phase changes it only if the
 * snapshot's status says so.
 */
function updateStateText({ update, appVersion, locale }: DodazezevSnapshot, copy: Copy): string {
  const { status, availableVersion, stagedVersion } = update;
  switch (status) {
    case "restart_required":
      return copy.updateRestartRequired;
    case "unavailable":
      return copy.updateUnavailable;
    case "checking":
      return copy.checkingUpdates;
    case "up_to_date":
      return copy.updateUpToDate;
    case "available":
      // The dash replaces only a null or undefined version; an empty string would be shown as it
      // is.
      return `${copy.updateAvailable}${colon(locale)} ${availableVersion ?? "—"}`;
    case "downloading":
      return copy.downloadingUpdate;
    case "ready":
      // Names the staged version, not the available one, because the staged download may be the
      // earlier release. With 2.0 available and 1.8 staged as `previous`, the line must say 1.8.
      return `${copy.updateReady}${colon(locale)} ${stagedVersion ?? "—"}`;
    case "installing":
      return copy.installingUpdate;
    case "blocked_live":
      return copy.updateBlockedLive;
    // Catches each status without a case of its own, so a newly added status shows the running
    // version until it gets a case here.
    default:
      return `${copy.updateCurrent}${colon(locale)} ${appVersion}`;
  }
}

/**
 * Works out text, visibility and enabled state together. `canInstall` splits the buttons into two
 * modes: with it the app offers to install and restart, without it the app offers a download that
 * the user then reveals. `isInstalling` comes from the caller and locks checking, installing,
 * rolling back and revealing.
 */
function sectionControls(snapshot: DodazezevSnapshot, copy: Copy, isInstalling: boolean): SectionControls {
  const { update, phase } = snapshot;
  const { status, canInstall, stagedKind } = update;
  // Narrower than `areUpdatesBlocked`, which also counts an open output and two statuses. Checking
  // and downloading test only this, while installing needs the wider rule.
  const isLive = phase === "live";
  const needsRestart = status === "restart_required";
  const isDownloading = status === "downloading";
  // Both conditions matter: a staged kind counts only while the status is `ready`. It is compared
  // by kind so that a staged `previous` release hides the rollback download but leaves the
  // download of the current one on offer.
  const isStaged = (kind: typeof stagedKind) => status === "ready" && stagedKind === kind;
  // The install and download buttons never show together, since they need opposite values of
  // `canInstall`; the rollback button serves both modes and changes its text. Suppose `canInstall`
  // is false, the status is `ready`, the staged kind is `current`, and the versions are 2.0
  // available and 1.8 for rollback. Then the download button is hidden because 2.0 is already
  // staged, the rollback download is shown for 1.8, and the reveal button is shown. If
  // `canInstall` were true, the reveal button would show only for a staged `previous` release.
  return {
    "check-updates": {
      text: status === "checking" ? copy.checkingUpdates : copy.checkUpdates,
      isShown: true,
      isEnabled:
        !isLive &&
        !isInstalling &&
        !["unavailable", "checking", "downloading", "restart_required"].includes(status),
    },
    "install-update": {
      text: copy.updateAndRestart,
      isShown: canInstall && update.candidateId !== null,
      isEnabled: !areUpdatesBlocked(snapshot) && !isInstalling,
    },
    "download-update": {
      text: copy.downloadUpdate,
      isShown: !needsRestart && !canInstall && update.availableVersion !== null && !isStaged("current"),
      isEnabled: !isLive && !isDownloading,
    },
    "download-rollback": {
      text: canInstall ? copy.rollbackAndRestart : copy.downloadRollback,
      isShown:
        !needsRestart &&
        (canInstall
          ? update.rollbackCandidateId !== null
          : update.rollbackVersion !== null && !isStaged("previous")),
      isEnabled: !isLive && !isDownloading && !isInstalling,
    },
    "reveal-update": {
      text: copy.revealUpdate,
      isShown: status === "ready" && (!canInstall || stagedKind === "previous"),
      isEnabled: !isLive && !isInstalling,
    },
  };
}
