import path from "node:path";
import { BUILT_IN_UPDATE_TRUST_SET } from "../program/release-trust";
import { flushDurableState } from "../show/durable-state";
import { maintenanceBlocked } from "../show/locks";
import type { Program } from "../show/program";
import { NativeUpdateInstaller } from "./native-update-installer";
import { areUpdatesEnabled } from "./update-availability";
import { UpdateManager, type UpdateManagerOptions } from "./update-manager";

/** Keeps the program up to date, where this build may do that itself. */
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

function installation({ shell, show }: Program): Pick<UpdateManagerOptions, "install"> {
  const { application, updater } = shell;
  if (!updater) return {};
  // Also outside an installation.
  updater.on("failed", () => console.warn("[dodazezev-update] DODAZEZEV_UPDATE_NATIVE_FAILED"));
  const installer = new NativeUpdateInstaller({
    updater,
    application,
    blocked: () => maintenanceBlocked(show),
    flush: () => flushDurableState(show),
  });
  return { install: (...update) => installer.install(...update) };
}
