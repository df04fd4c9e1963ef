/*
 * Builds the package sync and connects it to the running show. The sync and its content update
 * handlers share one SyncedPackages and one archive check, so both work on the same shows. Service
 * time and change notices come back through the two callbacks.
 */
import { SyncedPackages } from "../../show/activation/synced-packages";
import { reopenAfterWrongDate } from "../../show/activation/wrong-date";
import type { Program } from "../../show/program";
import type { PhoneScript } from "../../show/services/phone-script";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import { CloudPackageSync, type CloudPackageSyncOptions } from "./cloud-package-sync";
import { createContentUpdateHandlers } from "./content-update-handlers";

interface CloudPackageServices {
  readonly client: CloudAuthClient;
  readonly auth: CloudPackageSyncOptions["auth"];
  readonly phoneScript: PhoneScript;
}

export function startCloudPackages(
  { show, stores: { packageImporter, packageStore } }: Program,
  { client, auth, phoneScript }: CloudPackageServices,
): CloudPackageSync {
  const shows = new SyncedPackages(show, packageImporter);
  // Calls the importer's method on the importer itself, because a bare reference to it would lose
  // `this`.
  const verifyArchive: typeof packageImporter.verifyArchive = (archive, context) =>
    packageImporter.verifyArchive(archive, context);
  return new CloudPackageSync({
    client,
    auth,
    shows,
    verifyArchive,
    handlers: createContentUpdateHandlers({ show, shows, phoneScript, verifyArchive }),
    candidateStore: packageStore,
    // The callback returns nothing, so the sync can't wait for the reopening.
    onServiceTime: (serviceTimeMs) => void reopenAfterWrongDate(show, packageStore, serviceTimeMs),
    onChanged: () => {
      show.services.qlabWorkspace.reconcile();
      show.windows.broadcastControllerSnapshot();
    },
  });
}
