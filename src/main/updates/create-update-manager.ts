import path from "node:path";
import { compareExactSemver } from "@lanternquill/updates/exact-version";
import type { UpdateRelease } from "@lanternquill/updates/update-feed";
import type { Shell } from "../../shell/contract";
import { createPackageStorage } from "../packages/package-storage";
import { VerificationThreads } from "../packages/verification/verification-threads";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { BUILT_IN_PACKAGE_TRUST_SET, BUILT_IN_UPDATE_TRUST_SET } from "../program/release-trust";
import { KeychainSecretStorage } from "../secrets/keychain-secret-storage";
import { maintenanceBlocked } from "../show/locks";
import type { Program } from "../show/program";
import { flushDurableState } from "../show/recovery/durable-state";
import { NativeUpdateInstaller } from "./native-update-installer";
import { isProfileRollbackCompatible } from "./profile-rollback";
import { areUpdatesEnabled } from "./update-availability";
import { UpdateManager, type UpdateManagerOptions } from "./update-manager";

/** Creates the update manager. It only works in builds that may update themselves. */
export function createUpdateManager(program: Program): UpdateManager {
  const { shell, show } = program;
  const { application, desktop, facts } = shell;
  const enabled = areUpdatesEnabled(facts);
  return new UpdateManager({
    rootDir: path.join(application.userDataFolder, "app-updates-v1"),
    currentVersion: facts.applicationVersion,
    trustSet: BUILT_IN_UPDATE_TRUST_SET,
    enabled,
    isLive: () => maintenanceBlocked(show),
    revealFile: (filePath) => desktop.revealFile(filePath),
    onChanged: () => {
      show.services.qlabWorkspace.reconcile();
      show.windows.broadcastSnapshot();
    },
    ...(enabled && installation(program)),
  });
}

function installation({
  shell,
  show,
}: Program): Pick<UpdateManagerOptions, "install" | "isRollbackCompatible"> {
  const { application, facts, updater } = shell;
  if (!updater) return {};
  const canReadProfile = (release: UpdateRelease) => isReleaseRollbackCompatible(shell, release);
  // The system's updater may also fail when no installation is in progress.
  updater.on("failed", () => console.warn("[dodazezev-update] DODAZEZEV_UPDATE_NATIVE_FAILED"));
  const installer = new NativeUpdateInstaller({
    updater,
    application,
    blocked: () => maintenanceBlocked(show),
    flush: () => flushDurableState(show),
    // Check again, because the flush may have written data that the older release can't read.
    validateAfterFlush: async (release) =>
      compareExactSemver(release.version, facts.applicationVersion) >= 0 || canReadProfile(release),
  });
  return {
    install: (...update) => installer.install(...update),
    isRollbackCompatible: canReadProfile,
  };
}

function isReleaseRollbackCompatible(
  { application, facts, secureStorage }: Shell,
  release: UpdateRelease,
): Promise<boolean> {
  const secrets = new KeychainSecretStorage(
    BUILT_IN_DODAZEZEV_BUILD_PROFILE.keychainNamespace,
    secureStorage,
  );
  const verifier = new VerificationThreads();
  return isProfileRollbackCompatible({
    root: application.userDataFolder,
    release,
    shellVersion: facts.shellVersion,
    trust: BUILT_IN_PACKAGE_TRUST_SET,
    secrets,
    cacheCompatible: (rootDir, appVersion) => {
      const { isPackaged } = facts;
      const { store } = createPackageStorage({ rootDir, appVersion, isPackaged, secrets, verifier });
      return store.compatibleWithReader(appVersion);
    },
  });
}
