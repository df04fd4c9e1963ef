import { isAnyOutputOpen, type ShowState } from "./show-state";

// Each lock returns true while something is locked. Check it before every use, and again after every `await`.

export type Lock = (show: ShowState) => boolean;

const anyOf =
  (...locks: readonly Lock[]): Lock =>
  (show) =>
    locks.some((lock) => lock(show));

// Operations that others have to wait for

const liveShow: Lock = ({ showLive }) => showLive;
const quit: Lock = ({ quitDraining }) => quitDraining;
const unlock: Lock = ({ dozAccess }) => dozAccess.unlockPending();
const endCleanup: Lock = ({ dozAccess }) => dozAccess.endCleanupPending();
/** End Show is in progress or can be repeated. Once it can't be repeated, the next show needn't wait. */
const phonesEnd: Lock = ({ services }) => services.connectedControl.endBlocksMutation();
const activation: Lock = ({ packageActivationRunning }) => packageActivationRunning;
const unfinishedCorrection: Lock = ({ services }) => services.subtitleUpdates.busy;
/** Ends when a region doesn't reply, because that region may be down for the whole evening. */
const correction: Lock = (show) =>
  unfinishedCorrection(show) && !show.services.subtitleUpdates.snapshot()?.error;
const installation: Lock = ({ services }) => services.updates.installationBusy();
const download: Lock = ({ services }) => services.cloudPackages.snapshot().status === "downloading";
export const qlabTransfer: Lock = ({ services }) => services.qlabWorkspace.isAuthoringBusy();
/** The open show or the program is being replaced. */
const replacement = anyOf(activation, installation);

/** The audience can see the outputs of this computer. */
export const onView = anyOf(liveShow, isAnyOutputOpen);
/** The last show hasn't ended everywhere yet. */
export const endUnfinished = anyOf(endCleanup, phonesEnd);
const inUse = anyOf(onView, quit, unlock, endCleanup);

// Locked operations

/**
 * The operator's actions, and opening an output. In a live show, only the script can be replaced. That happens at once
 * and keeps the current cue, so the operator needn't wait for it.
 */
export const activationBlocked: Lock = (show) => replacement(show) && !liveShow(show);
/** Changing the look of an output. */
export const settingsLocked = installation;
export const unlockLocked = anyOf(replacement, unfinishedCorrection, quit);
export const goLiveLocked = anyOf(liveShow, unlock, qlabTransfer);
export const leaveLocked = anyOf(phonesEnd, endCleanup);

/** Opening another show from the cache. */
export const cachedShowLocked = anyOf(inUse, replacement, correction, phonesEnd, download);
/** Opening a downloaded show. */
export const downloadedShowLocked = anyOf(inUse, correction, installation, phonesEnd, qlabTransfer);
/** Applying a correction of the script, which is also possible during a live show. */
export const correctionLocked = anyOf(activation, installation, quit, unlock, endCleanup, qlabTransfer);

/** Changing the account, and editing the script in the cloud, because the audience could notice it. */
export const accountLockedLive = anyOf(onView, endUnfinished);
/** Changing the account, and downloads, for a short time. */
export const accountBusy = anyOf(replacement, correction, unlock, endCleanup);
/** All requests for the account's list of shows. */
export const cloudPackagesLocked = anyOf(replacement, correction, quit);

/** Changing cues in QLab. */
export const qlabPreparationLocked = anyOf(liveShow, replacement, correction, quit);

/** Updating or moving the program. */
export const maintenanceBlocked = anyOf(inUse, activation, unfinishedCorrection, phonesEnd, qlabTransfer);
