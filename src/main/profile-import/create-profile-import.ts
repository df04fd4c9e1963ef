import type { Shell } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { loadNativeModule } from "../program/native-module";
import { DirectProfileImport } from "./direct-profile-import";

/** The function of the native macOS module that detects another running edition. */
type EditionModule = { readonly otherProductionInstanceRunning: () => boolean };

export function createProfileImport(shell: Shell): DirectProfileImport {
  return new DirectProfileImport({
    shell,
    profile: BUILT_IN_DODAZEZEV_BUILD_PROFILE,
    isOtherEditionRunning: () =>
      (loadNativeModule(shell.facts.folders) as EditionModule).otherProductionInstanceRunning(),
    validate: async (stage) => {
      // Loaded when it is needed, because every start of the program waits for the other imports.
      const { validateProfileCopy } = await import("./validate-profile-copy");
      await validateProfileCopy(shell, stage);
    },
  });
}
