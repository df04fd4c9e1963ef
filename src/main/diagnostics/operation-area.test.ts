import { expect, test } from "vitest";
import { DODAZEZEV_IPC } from "../../common/contract/channels";
import { QLAB_IPC } from "../../common/qlab/window-contract";
import { diagnosticArea } from "./operation-area";

const ipc = DODAZEZEV_IPC;

test.each([
  { area: "qlab", operations: [...Object.values(QLAB_IPC), "console:qlab"] },
  { area: "login", operations: [ipc.signIn, ipc.cancelSignIn, ipc.signOut, "console:cloud-auth"] },
  {
    area: "settings",
    operations: [
      ipc.updateProjectionSettings,
      ipc.saveProjectionSettings,
      ipc.exportProjectionSettings,
      ipc.importProjectionSettings,
      ipc.restoreProjectionSettings,
      ipc.getProjectionSettingsPreview,
      ipc.endProjectionSettingsPreview,
    ],
  },
  {
    area: "projection",
    operations: [
      ipc.openProjection,
      ipc.closeProjection,
      ipc.reactivateProjection,
      ipc.rememberProjectionPreferences,
      ipc.getProjectionSnapshot,
      ipc.acknowledgeRender,
      ipc.toggleFullscreen,
      ipc.closeWindow,
      ipc.setControlsMenuOpen,
      ipc.closeControlsMenu,
      ipc.applyQuickAction,
    ],
  },
  {
    area: "renderer",
    operations: ["uncaught_exception", "unhandled_rejection", "child_gone", "window_unresponsive"],
  },
  {
    area: "doz",
    operations: [
      ipc.unlockShow,
      ipc.cancelUnlockShow,
      ipc.connectPhoneControl,
      ipc.recoverPhoneControl,
      ipc.disconnectPhoneControl,
      ipc.resyncPhoneControl,
      ipc.applyOperatorAction,
      "state:phone",
    ],
  },
  { area: "cache", operations: [ipc.openCachedPackage, ipc.retryLocalCache, "console:cache"] },
  {
    area: "sync",
    operations: [
      ipc.refreshCloudPackages,
      ipc.downloadCloudPackage,
      ipc.cancelCloudDownload,
      ipc.activatePendingCloudPackage,
      ipc.downloadUpdate,
      "console:package",
    ],
  },
  { area: "cloud", operations: [ipc.openCloudWorkspace, "state:cloud", "console:cloud"] },
  { area: "startup", operations: ["startup"] },
  { area: "shutdown", operations: [ipc.confirmQuit, ipc.cancelQuit, "quit", "quit_request"] },
  {
    area: "other",
    operations: [
      ipc.getSnapshot,
      ipc.setLocale,
      ipc.copyAudienceUrl,
      ipc.refreshAudienceUrl,
      ipc.searchCues,
      ipc.checkForUpdates,
      ipc.revealStagedUpdate,
      ipc.installUpdate,
      "console:startup",
      "",
    ],
  },
])("reports failures of the $area area as such", ({ area, operations }) => {
  expect(operations.map((operation) => [operation, diagnosticArea(operation)])).toEqual(
    operations.map((operation) => [operation, area]),
  );
});

test("no two requests share a name", () => {
  const names = [...Object.values(ipc), ...Object.values(QLAB_IPC)];
  expect(new Set(names).size).toBe(names.length);
});
