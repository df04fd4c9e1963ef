import { createHash, createPublicKey } from "node:crypto";
import path from "node:path";
import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
import type { UpdateRelease } from "@lanternquill/updates/update-feed";
import {
  CREDENTIAL_FILE,
  MAX_CREDENTIAL_FILE_BYTES,
  StoredCredentialSchema,
} from "../cloud/sign-in/cloud-credential-store";
import { SUBTITLE_RECEIPT_FILE } from "../control/subtitle-updates/subtitle-receipt";
import { isUnfinished } from "../disk/unfinished-files";
import { profileMigrationSettled } from "../profile-import/migration-journal";
import { assertOwnedProfileRoot, exists, readOwnedProfileFile } from "../profile-import/owned-files";
import { FILE_MANAGER_TRACE } from "../profile-import/retained-attempts";
import { checkPresetFile, checkSettingsFiles, listPresetFolder } from "../profile-import/settings-files";
import { checkStoreTrees } from "../profile-import/store-hashes";
import { PRESET_RECORD_NAME } from "../projection/preset-record";
import type { SecretStorage } from "../secrets/secret-storage";
import { PROFILE_COMPATIBILITY_CONTRACT } from "./profile-contract";

export type RollbackQuestion = {
  /** Folder of the profile. */
  readonly root: string;
  /** The older release to which the operator wants to return. */
  readonly release: UpdateRelease;
  readonly shellVersion: string;
  /** This build's public keys for show packages, as PEM texts by key id. */
  readonly trust: Readonly<Record<string, string>>;
  readonly secrets: Pick<SecretStorage, "isAvailable" | "decrypt">;
  /** Whether that program version can read a package cache. */
  readonly cacheCompatible: (folder: string, version: string) => Promise<boolean>;
};

/** Whether an older release can use the current profile. Anything that can't be checked counts as incompatible. */
export async function isProfileRollbackCompatible(question: RollbackQuestion): Promise<boolean> {
  try {
    return hasCompatibleBuild(question) && (await isProfileReadable(question));
  } catch {
    return false;
  }
}

function hasCompatibleBuild({ release, shellVersion, trust }: RollbackQuestion): boolean {
  const { profileCompatibility } = release;
  if (!profileCompatibility) return false;
  const { contract, electronMajor, showPackagePublicKeySha256 } = profileCompatibility;
  const ownKeys = Object.entries(trust).map(([keyId, pem]) => [keyId, publicKeyDigest(pem)] as const);
  return (
    contract === PROFILE_COMPATIBILITY_CONTRACT &&
    electronMajor === Number.parseInt(shellVersion, 10) &&
    ownKeys.length > 0 &&
    canonicalizeJson(Object.fromEntries(ownKeys)) === canonicalizeJson(showPackagePublicKeySha256)
  );
}

function publicKeyDigest(pem: string): string {
  const key = createPublicKey(pem).export({ type: "spki", format: "der" });
  return createHash("sha256").update(key).digest("hex");
}

async function isProfileReadable(question: RollbackQuestion): Promise<boolean> {
  const { root, release, cacheCompatible } = question;
  await assertOwnedProfileRoot(root);
  if (!(await profileMigrationSettled(root))) return false;
  await checkStoreTrees(root);
  // A correction of the running show's script is unfinished, and the older program wouldn't complete it.
  if (await exists(path.join(root, SUBTITLE_RECEIPT_FILE))) return false;
  await checkSettingsFiles(root);
  for (const name of await listPresetFolder(root)) {
    if (name === FILE_MANAGER_TRACE || isUnfinished(name)) continue;
    if (!PRESET_RECORD_NAME.test(name)) return false;
    await checkPresetFile(root, name);
  }
  const cache = path.join(root, "show-package-cache-v1");
  return (
    (await isCredentialReadable(question)) &&
    (await cacheCompatible(cache, release.version)) &&
    (await cacheCompatible(path.join(cache, "pending-content"), release.version))
  );
}

async function isCredentialReadable({ root, secrets }: RollbackQuestion): Promise<boolean> {
  const file = path.join(root, "cloud-auth-v1", CREDENTIAL_FILE);
  if (!(await exists(file))) return true;
  if (!(await secrets.isAvailable())) return false;
  const sealed = await readOwnedProfileFile(file, MAX_CREDENTIAL_FILE_BYTES);
  const { plaintext, shouldReEncrypt } = await secrets.decrypt(sealed).finally(() => sealed.fill(0));
  return !shouldReEncrypt && StoredCredentialSchema.safeParse(JSON.parse(plaintext)).success;
}
