import { isAnyOutputOpen, type ShowState } from "./show-state";

// What is locked now. A lock is asked anew at every use, and again after every wait.

export type Lock = (show: ShowState) => boolean;

const anyOf =
  (...locks: readonly Lock[]): Lock =>
  (show) =>
    locks.some((lock) => lock(show));

// What can be going on that something else has to wait for

const liveShow: Lock = ({ showLive }) => showLive;
const quit: Lock = ({ quitDraining }) => quitDraining;
const unlock: Lock = ({ dozAccess }) => dozAccess.unlockPending();
const endCleanup: Lock = ({ dozAccess }) => dozAccess.endCleanupPending();
/** It runs, or may be tried again. When it no longer can, the next show is not to wait for it. */
const phonesEnd: Lock = ({ services }) => services.connectedControl.endBlocksMutation();
const activation: Lock = ({ packageActivationRunning }) => packageActivationRunning;
const correction: Lock = ({ services }) => services.subtitleUpdates.busy;
/** While a correction is on its way. One that gets stuck does not hold up the running show for long. */
const correctionPause: Lock = ({ services }) => services.subtitleUpdates.pausesShow;
const installation: Lock = ({ services }) => services.updates.installationBusy();
const download: Lock = ({ services }) => services.cloudPackages.snapshot().status === "downloading";
export const qlabTransfer: Lock = ({ services }) => services.qlabWorkspace.isAuthoringBusy();

/** The audience sees what this computer does. */
export const onView = anyOf(liveShow, isAnyOutputOpen);
/** The last performance has ended, but not yet for everyone. */
export const endUnfinished = anyOf(endCleanup, phonesEnd);
const inUse = anyOf(onView, quit, unlock, endCleanup);

// What is locked meanwhile

/** The operator's actions, and opening an output: the show itself is being replaced. */
export const activationBlocked = anyOf(activation, correctionPause, installation);
/** Every change of an output's look. */
export const settingsLocked = installation;
export const unlockLocked = anyOf(activationBlocked, quit);
export const goLiveLocked = anyOf(liveShow, unlock, qlabTransfer);
export const leaveLocked = anyOf(phonesEnd, endCleanup);

/** Opening another show from the cache. */
export const cachedShowLocked = anyOf(inUse, activationBlocked, correction, phonesEnd, download);
/** Opening a show that was downloaded: it waits. */
export const downloadedShowLocked = anyOf(inUse, correction, installation, phonesEnd, qlabTransfer);
/** Corrected texts, which may reach a live show. */
export const correctionLocked = anyOf(activation, installation, quit, unlock, endCleanup, qlabTransfer);

/** Another account, and work on the script: the audience could notice it. */
export const accountLockedLive = anyOf(onView, endUnfinished);
/** Another account, and downloads: to be asked for again in a moment. */
export const accountBusy = anyOf(activationBlocked, unlock, endCleanup);
/** All that is asked about the account's shows. */
export const cloudPackagesLocked = anyOf(activationBlocked, correction, quit);

/** All that changes cues in QLab. */
export const qlabPreparationLocked = anyOf(liveShow, activationBlocked, quit);

/** Replacing or moving the program. */
export const maintenanceBlocked = anyOf(inUse, activation, correction, phonesEnd, qlabTransfer);
