import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { ShowPackageVerificationError } from "./show-package-verification-error";

/** How far the clocks of the publisher and of this station may disagree. */
export const MAX_CLOCK_SKEW_MS = 10 * 60 * 1000;

/** What a genuine package is admitted by. */
export type Admission = {
  readonly dodazezevVersion: string;
  /** In ms since 1970, like the next. */
  readonly now: number;
  /** The latest time that this machine has surely seen. */
  readonly trustedWallClock: number | null;
};

/** Refuses a package that this station may not run, or not now. */
export function admitPackage(manifest: ShowPackageManifestV1, admission: Admission): void {
  requireStationVersion(manifest, admission.dodazezevVersion);
  validateClock(manifest, admission.now, admission.trustedWallClock);
}

const VERSION = /^(0|[1-9]\d*)\.(0|[1-9]\d*)\.(0|[1-9]\d*)/;

/** Refuses a package that needs a newer station. */
export function requireStationVersion(
  { minimumDodazezevVersion }: ShowPackageManifestV1,
  dodazezevVersion: string,
): void {
  if (!versionAtLeast(dodazezevVersion, minimumDodazezevVersion)) {
    throw new ShowPackageVerificationError(
      "package_dodazezev_too_old",
      "Package requires a newer Orrivane Cue Vezevod.",
    );
  }
}

/** Compares major, minor and patch; a test build of a version counts as that version. */
function versionAtLeast(version: string, minimum: string): boolean {
  const actual = parseVersion(version);
  const wanted = parseVersion(minimum);
  const difference = actual.map((part, index) => part - (wanted[index] ?? 0)).find((part) => part !== 0);
  return (difference ?? 0) >= 0;
}

function parseVersion(version: string): readonly number[] {
  const parts = VERSION.exec(version)?.slice(1);
  if (!parts) {
    throw new ShowPackageVerificationError(
      "dodazezev_version_invalid",
      "The Orrivane Cue Vezevod version is not a valid semantic version.",
    );
  }
  return parts.map(Number);
}

/** All times in ms since 1970. The trusted wall clock is the latest time this machine has surely seen. */
export function validateClock(
  { createdAt, notAfter }: ShowPackageManifestV1,
  now: number,
  trustedWallClock: number | null,
): void {
  if (now >= Date.parse(notAfter)) {
    throw new ShowPackageVerificationError("package_expired", "Show package has expired.");
  }
  if (now + MAX_CLOCK_SKEW_MS < Date.parse(createdAt)) {
    throw new ShowPackageVerificationError(
      "package_clock_before_creation",
      "System clock predates package creation.",
    );
  }
  // Else an expired show could be run for ever by setting the clock back.
  if (trustedWallClock !== null && now + MAX_CLOCK_SKEW_MS < trustedWallClock) {
    throw new ShowPackageVerificationError(
      "package_clock_rollback",
      "System clock moved backward beyond the accepted skew.",
    );
  }
}
