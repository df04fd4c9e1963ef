import path from "node:path";
import { ProfileMigrationError } from "./profile-migration-error";

/** Whether the source profile exists. If macOS refuses access, it exists, and the operator can allow the access. */
export async function migrationSourcePresent(probe: () => Promise<boolean>): Promise<boolean> {
  try {
    return await probe();
  } catch (error) {
    if (isPermissionRefused(error)) return true;
    throw error;
  }
}

/**
 * Gets access to another application's data. macOS allows it after the operator has chosen exactly this folder in a
 * dialog. Resolves to false if the operator cancels.
 */
export async function authorizeMigrationSource(
  source: string,
  probe: () => Promise<unknown>,
  choose: () => Promise<string | null>,
): Promise<boolean> {
  try {
    await probe();
    return true;
  } catch (error) {
    if (!isPermissionRefused(error)) throw error;
  }
  const chosen = await choose();
  if (chosen === null) return false;
  if (path.resolve(chosen) !== path.resolve(source)) throw new ProfileMigrationError("WRONG_FOLDER");
  await probe();
  return true;
}

export function isPermissionRefused(error: unknown): boolean {
  const { code } = error as NodeJS.ErrnoException;
  return code === "EPERM" || code === "EACCES";
}
