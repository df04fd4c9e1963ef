import path from "node:path";

/** What the system keeps from the program is there all the same: the operator can allow it. */
export async function migrationSourcePresent(probe: () => Promise<boolean>): Promise<boolean> {
  try {
    return await probe();
  } catch (error) {
    if (isPermissionRefused(error)) return true;
    throw error;
  }
}

/**
 * Gets at another application's data. The system allows it when the operator has chosen that very folder in its own
 * dialog. False when the operator doesn't want to.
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
  if (path.resolve(chosen) !== path.resolve(source)) throw new Error("PROFILE_MIGRATION_WRONG_FOLDER");
  await probe();
  return true;
}

export function isPermissionRefused(error: unknown): boolean {
  const { code } = error as NodeJS.ErrnoException;
  return code === "EPERM" || code === "EACCES";
}
