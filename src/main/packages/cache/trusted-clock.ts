import { MAX_CLOCK_SKEW_MS } from "../verification/package-admission";
import type { PackageCache } from "./package-cache";
import { createLibrary } from "./package-library";

/**
 * The library remembers the latest time that this computer has seen, so that an expired show can't be run with the
 * clock set back. After an evening with a wrong date, it would refuse every show until that date. When the cloud
 * service's own time agrees with the computer's, a later time in the library can't have been true, and is put right.
 *
 * Returns whether anything was.
 */
export async function correctTrustedClock(
  { library: sealed, now }: PackageCache,
  serviceTimeMs: number,
): Promise<boolean> {
  const nowMs = now();
  if (!(Math.abs(nowMs - serviceTimeMs) <= MAX_CLOCK_SKEW_MS)) return false;
  const library = await sealed.readAgain();
  const isAhead = (time: string) => Date.parse(time) > nowMs + MAX_CLOCK_SKEW_MS;
  if (!library?.packages.some(({ trustedWallClock }) => isAhead(trustedWallClock))) return false;
  const trustedWallClock = new Date(nowMs).toISOString();
  const packages = library.packages.map((entry) =>
    isAhead(entry.trustedWallClock) ? { ...entry, trustedWallClock } : entry,
  );
  await sealed.write(createLibrary(library.activePackageId, packages));
  return true;
}
