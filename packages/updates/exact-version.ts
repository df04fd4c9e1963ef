import { UpdateContractError } from "./update-contract-error";

/** Exactly three numbers, because releases have no pre-release or build suffix. */
export const EXACT_SEMVER = /^(?:0|[1-9][0-9]{0,8})\.(?:0|[1-9][0-9]{0,8})\.(?:0|[1-9][0-9]{0,8})$/;

/** Returns -1, 0 or 1 if the left version is older than, equal to or newer than the right one. */
export function compareExactSemver(left: string, right: string): -1 | 0 | 1 {
  const [leftMajor, leftMinor, leftPatch] = versionParts(left);
  const [rightMajor, rightMinor, rightPatch] = versionParts(right);
  const difference = leftMajor - rightMajor || leftMinor - rightMinor || leftPatch - rightPatch;
  return difference < 0 ? -1 : difference > 0 ? 1 : 0;
}

function versionParts(version: string): [major: number, minor: number, patch: number] {
  if (!EXACT_SEMVER.test(version)) throw new UpdateContractError("update_version_invalid");
  const [major, minor, patch] = version.split(".").map(Number);
  return [major ?? 0, minor ?? 0, patch ?? 0];
}
