import { constants } from "node:fs";
import { access } from "node:fs/promises";
import path from "node:path";
import { nativeUiCopy } from "../../common/texts/native-copy";
import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { MessageBoxOptions, Shell } from "../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import {
  type ApplicationsFolderOutcome,
  applicationsMoveBlocked,
  offerApplicationsFolderMove,
  offerMoveThenCheckForUpdates,
  pathEntryExists,
  type RunningWork,
} from "./applications-folder-prompt";
import type { UpdateManager } from "./update-manager";

export type ApplicationsMoveOptions = {
  readonly shell: Pick<Shell, "facts" | "dialogs" | "applicationsFolder">;
  readonly locale: () => string;
  readonly maintenanceBlocked: () => boolean;
  readonly updates: Pick<UpdateManager, "snapshot" | "installationBusy" | "check">;
  /** The state of the cloud's packages, to check for running downloads. */
  readonly cloudPackages: () => RunningWork["sync"];
  readonly flush: () => Promise<void>;
  readonly record: (outcome: ApplicationsFolderOutcome) => void;
};

/**
 * Offers to move the program to the Applications folder, then checks for updates. Runs at the end of the start, and
 * nothing waits for it.
 */
export function startApplicationsMoveThenUpdateCheck(
  { shell, locale, maintenanceBlocked, updates, cloudPackages, flush, record }: ApplicationsMoveOptions,
  { distribution } = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): Promise<void> {
  const { facts, dialogs, applicationsFolder: folder } = shell;
  const ask = (detail: string, box: Pick<MessageBoxOptions, "kind" | "buttons" | "cancelButton">) =>
    dialogs.messageBox({
      ...box,
      title: DODAZEZEV_WINDOW_TITLE,
      message: nativeUiCopy(locale()).moveToApplicationsTitle,
      detail,
      defaultButton: 0,
    });
  const offerMove = async (): Promise<ApplicationsFolderOutcome> => {
    if (!folder) return "not_needed";
    return offerApplicationsFolderMove({
      enabled: facts.isPackaged && !facts.isAppStoreBuild && distribution === "direct",
      // The executable is in "Contents/MacOS" within the bundle.
      bundlePath: path.resolve(facts.executablePath, "../../.."),
      applicationsDirectory: folder.path,
      isInApplicationsFolder: () => folder.holdsApplication,
      busy: () =>
        applicationsMoveBlocked({
          maintenanceBlocked: maintenanceBlocked(),
          updateInstalling: updates.installationBusy(),
          update: updates.snapshot(),
          sync: cloudPackages(),
        }),
      confirm: async () => {
        const copy = nativeUiCopy(locale());
        const buttons = [copy.moveToApplicationsConfirm, copy.moveToApplicationsLater];
        return (
          (await ask(copy.moveToApplicationsDetail, { kind: "question", buttons, cancelButton: 1 })) === 0
        );
      },
      exists: pathEntryExists,
      writable: (place) =>
        access(place, constants.W_OK).then(
          () => true,
          () => false,
        ),
      flush,
      move: (mayReplace) => folder.moveApplicationThere({ mayReplace }),
      explain: async (obstacle) => {
        const copy = nativeUiCopy(locale());
        const detail = obstacle === "exists" ? copy.moveToApplicationsExists : copy.moveToApplicationsManual;
        await ask(detail, { kind: "info", buttons: ["OK"] });
      },
    });
  };
  return offerMoveThenCheckForUpdates(offerMove, () => updates.check(), record);
}
