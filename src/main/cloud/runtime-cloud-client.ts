/*
 * Builds the cloud client for this run. `isPackaged` decides both values together: a packaged
 * program takes its origins and its expected project from the same build profile, so the two
 * match.
 */
import type { ProcessFacts } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { CloudAuthClient } from "./client/cloud-auth-client";
import { resolveDodazezevRuntimeCloudOrigins } from "./runtime-cloud-origins";

/** Client for the cloud service that this run uses. */
export function createCloudAuthClient({ isPackaged }: Pick<ProcessFacts, "isPackaged">): CloudAuthClient {
  return new CloudAuthClient({
    origins: resolveDodazezevRuntimeCloudOrigins(isPackaged),
    expectedProjectId: isPackaged ? BUILT_IN_DODAZEZEV_BUILD_PROFILE.firebaseProjectId : "",
  });
}
