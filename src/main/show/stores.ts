import path from "node:path";
import type { EncryptedPackageStore } from "../packages/cache/encrypted-package-store";
import { PackageImportService } from "../packages/package-import";
import type { ShowPackageTrustSet } from "../packages/verification/package-verifier";
import type { ShowPackageVerifier } from "../packages/verification/verification-threads";
import { LocalePreference } from "../preferences/locale-preference";
import { OperatorPreferences } from "../preferences/operator-preferences";
import { NativeProjectionPresetStore } from "../projection/settings-on-disk";
import type { CachedPackages, RecoveryStateStore } from "./show-parts";

/** Settings and packages on this computer's disk, as far as the running show needs them. */
export interface ShowStores {
  readonly packageStore: RecoveryStateStore;
  readonly packageImporter: CachedPackages;
  readonly projectionPresetStore: Pick<
    NativeProjectionPresetStore,
    "load" | "loadForReplacement" | "save" | "delete" | "deleteReplaced"
  >;
  readonly localePreference: LocalePreference;
  readonly preferences: OperatorPreferences;
}

interface StoreOptions {
  readonly userDataFolder: string;
  readonly appVersion: string;
  readonly packageStore: EncryptedPackageStore;
  readonly trustSet: ShowPackageTrustSet;
  readonly verifier: ShowPackageVerifier;
}

export function openStores({ userDataFolder, appVersion, packageStore, trustSet, verifier }: StoreOptions) {
  return {
    packageStore,
    packageImporter: new PackageImportService({
      dodazezevVersion: appVersion,
      trustSet,
      verifier,
      store: packageStore,
    }),
    projectionPresetStore: new NativeProjectionPresetStore({
      rootDir: path.join(userDataFolder, "projection-presets-v1"),
      appBuildId: appVersion,
    }),
    localePreference: new LocalePreference(path.join(userDataFolder, "locale-preference-v1.json")),
    preferences: new OperatorPreferences(path.join(userDataFolder, "projection-window-preferences-v1.json")),
  } satisfies ShowStores;
}

/** All stores. The services that download packages need more of them than the running show. */
export type Stores = ReturnType<typeof openStores>;
