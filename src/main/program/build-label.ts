/*
 * Makes a short label from the build profile and, in a packaged program, from an identity file in
 * its resources. Reading the file gives an unchecked value or null. Its format and whether it
 * belongs to this build are checked only when the label is composed. Problems with the file don't
 * throw but shorten the label to the channel.
 */
import { readFileSync, statSync } from "node:fs";
import path from "node:path";
import * as z from "zod";
import type { ProcessFacts } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE, type BuildProfile } from "./build-profile";

/** File that the build adds to the packaged program's resources. */
export const BUILD_IDENTITY_FILE = "dodazezev-build-identity.json";

const MAX_BUILD_IDENTITY_BYTES = 8192;

export const BuildIdentitySchema = z.object({
  schemaVersion: z.literal(1),
  channel: z.string(),
  bundleId: z.string(),
  appVersion: z.string(),
  internalBuild: z.int().min(1),
  sourceCommit: z.string().regex(/^[0-9a-f]{40}$/),
});

export type BuildIdentity = Readonly<z.infer<typeof BuildIdentitySchema>>;

/** Returns a label that identifies the build for support: "production · 42 · 0123456789ab". */
export function readDodazezevBuildLabel(facts: ProcessFacts): string {
  const identity = facts.isPackaged ? readBuildIdentity(facts.folders.resources) : null;
  return dodazezevBuildLabel(identity, BUILT_IN_DODAZEZEV_BUILD_PROFILE, facts.applicationVersion);
}

/** Only contains the channel if the identity is missing or belongs to another build. */
export function dodazezevBuildLabel(
  rawIdentity: unknown,
  { channel, bundleId }: Pick<BuildProfile, "channel" | "bundleId">,
  appVersion: string,
): string {
  // Gives undefined for null or a malformed identity, so the comparison below fails without a
  // separate check.
  const identity = BuildIdentitySchema.safeParse(rawIdentity).data;
  const isOfThisBuild =
    identity?.channel === channel && identity.bundleId === bundleId && identity.appVersion === appVersion;
  if (!isOfThisBuild) return `${channel} · —`;
  return `${channel} · ${identity.internalBuild} · ${identity.sourceCommit.slice(0, 12)}`;
}

function readBuildIdentity(resourcesFolder: string): unknown {
  const file = path.join(resourcesFolder, BUILD_IDENTITY_FILE);
  try {
    // Checked before reading, so that a huge file is never loaded.
    if (statSync(file).size > MAX_BUILD_IDENTITY_BYTES) return null;
    return JSON.parse(readFileSync(file, "utf8"));
  } catch {
    // A missing file, an unreadable one and broken JSON all count as no identity.
    return null;
  }
}
