import type { ProcessFacts, SecureStorage } from "../../shell/contract";
import { PRODUCTION_NAMESPACE } from "../program/maker-namespace";
import { loadNativeModule } from "../program/native-module";
import { KeychainSecretStorage, type LegacyDecrypter } from "./keychain-secret-storage";

/** The functions of the application's native macOS module that decrypt data of earlier editions. */
type LegacyModule = {
  readonly decryptLegacyStorage: LegacyDecrypter;
  readonly decryptAppStoreStorage: LegacyDecrypter;
};

type Surroundings = {
  readonly secureStorage: SecureStorage;
  readonly facts: Pick<ProcessFacts, "platform" | "folders">;
};

/**
 * Creates the application's secret storage. In production on macOS, it can also decrypt values of the previous
 * edition.
 */
export function createSecretStorage(
  namespace: string,
  { secureStorage, facts }: Surroundings,
): KeychainSecretStorage {
  const decrypter = hasEarlierEditions(namespace, facts)
    ? (sealed: Uint8Array) => decryptLegacyMacStorage(sealed, facts.folders)
    : null;
  return new KeychainSecretStorage(namespace, secureStorage, decrypter);
}

/** Creates a secret storage that can also decrypt values of the App Store edition. */
export function createAppStoreMigrationStorage(
  namespace: string,
  { secureStorage, facts }: Surroundings,
): KeychainSecretStorage {
  if (!hasEarlierEditions(namespace, facts)) {
    throw new Error("App Store migration storage is unavailable for this channel.");
  }
  return new KeychainSecretStorage(namespace, secureStorage, async (sealed) =>
    legacyModule(facts.folders).decryptAppStoreStorage(sealed),
  );
}

export async function decryptLegacyMacStorage(
  sealed: Uint8Array,
  folders: ProcessFacts["folders"],
): Promise<Uint8Array> {
  return legacyModule(folders).decryptLegacyStorage(sealed);
}

function hasEarlierEditions(namespace: string, { platform }: Surroundings["facts"]): boolean {
  return platform === "darwin" && namespace === PRODUCTION_NAMESPACE;
}

function legacyModule(folders: ProcessFacts["folders"]): LegacyModule {
  return loadNativeModule(folders) as LegacyModule;
}
