import { SyncedPackages } from "../../show/activation/synced-packages";
import type { Program } from "../../show/program";
import type { CloudAuthClient } from "../client/cloud-auth-client";
import type { CloudAuthManager } from "../sign-in/cloud-auth-manager";
import { CloudPackageSync } from "./cloud-package-sync";

export function startCloudPackages(
  { show, stores: { packageImporter } }: Program,
  { client, auth }: { readonly client: CloudAuthClient; readonly auth: CloudAuthManager },
): CloudPackageSync {
  return new CloudPackageSync({
    client,
    auth,
    shows: new SyncedPackages(show, packageImporter),
    verifyArchive: (archive, context) => packageImporter.verifyArchive(archive, context),
    onChanged: () => {
      show.services.qlabWorkspace.reconcile();
      show.windows.broadcastSnapshot();
    },
  });
}
