import type { ProcessFacts } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { BUILT_IN_UPDATE_TRUST_SET } from "../program/release-trust";

/** Whether the program may update itself. Otherwise the system or a store does it. */
export function areUpdatesEnabled({ isPackaged, platform, isAppStoreBuild }: ProcessFacts): boolean {
  const { distribution, updaterEnabled } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  return (
    isPackaged &&
    platform === "darwin" &&
    !isAppStoreBuild &&
    distribution === "direct" &&
    updaterEnabled &&
    Object.keys(BUILT_IN_UPDATE_TRUST_SET).length > 0
  );
}
