import { isSameTime, MAX_CLOCK_SKEW_MS } from "../verification/package-admission";
import type { PackageCache } from "./package-cache";
import { createLibrary } from "./package-library";

/**
 * Corrects the latest seen time in the library. That time prevents an expired show from running with the clock set
 * back. But if the computer's date was wrong for an evening, every show would be refused until that date. If the
 * cloud service's time agrees with the computer's, a later time in the library must be wrong and is replaced.
 * Resolves to true if anything was corrected.
 */
export async function correctTrustedClock(
  { library: sealed, now }: PackageCache,
  serviceTimeMs: number,
): Promise<boolean> {
  const nowMs = now();
  if (!isSameTime(nowMs, serviceTimeMs)) return false;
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
