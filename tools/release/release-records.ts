import { execFileSync } from "node:child_process";
import { readFileSync, writeFileSync } from "node:fs";
import manifest from "../../package.json";
import { BUILD_IDENTITY_FILE, type BuildIdentity } from "../../src/main/program/build-label";
import { type BuildProfile, BuildProfileSchema } from "../../src/main/program/build-profile";
import { parseReleaseTrust, type ReleaseTrust } from "../../src/main/program/release-trust";

interface ReleaseRecords {
  readonly buildProfile: BuildProfile;
  readonly releaseTrust: ReleaseTrust;
}

/** Fails for invalid records, with which the program would refuse to start. */
export function readReleaseRecords(deploymentFile: string): ReleaseRecords {
  const deployment = JSON.parse(readFileSync(deploymentFile, "utf8"));
  const buildProfile = BuildProfileSchema.parse(deployment.buildProfile);
  return { buildProfile, releaseTrust: parseReleaseTrust(deployment.releaseTrust, buildProfile.channel) };
}

/** Writes the files from which a packaged program reads its own version and build. */
export function writeResources(folder: string, { channel, bundleId }: BuildProfile): void {
  const { name, productName, version, type } = manifest;
  const identity: BuildIdentity = {
    schemaVersion: 1,
    channel,
    bundleId,
    appVersion: version,
    // Tests also build the program from sources without history.
    ...(readSourceState() ?? { internalBuild: 1, sourceCommit: "0".repeat(40) }),
  };
  writeJson(`${folder}/package.json`, { name, productName, version, type, main: "main/index.mjs" });
  writeJson(`${folder}/${BUILD_IDENTITY_FILE}`, identity);
}

/**
 * Returns null if git can't read the whole history: in a downloaded archive or a shallow clone, without git, or if the
 * folder belongs to another user.
 */
export function readSourceState(): Pick<BuildIdentity, "internalBuild" | "sourceCommit"> | null {
  try {
    if (git("rev-parse", "--is-shallow-repository") === "true") return null;
    return {
      // The number of commits, because it has to increase with every build.
      internalBuild: Number(git("rev-list", "--count", "HEAD")),
      sourceCommit: git("rev-parse", "HEAD"),
    };
  } catch {
    return null;
  }
}

function git(...command: readonly string[]): string {
  return execFileSync("git", command, { encoding: "utf8", stdio: "pipe" }).trim();
}

function writeJson(file: string, record: object): void {
  writeFileSync(file, `${JSON.stringify(record, null, 2)}\n`);
}
