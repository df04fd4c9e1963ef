/*
 * Checks which area each operation of the log is assigned to. The table mixes window requests,
 * which are objects with a name, with the plain names of console areas, states and process events.
 * Both are reduced to names before they are compared. A second test makes sure that these names
 * identify a request.
 */
import { expect, test } from "vitest";
import { DODAZEZEV_IPC } from "../../common/contract/requests/controller-requests";
import { PROJECTION_WINDOW_REQUESTS } from "../../common/contract/requests/projection-window-requests";
import { QLAB_IPC } from "../../common/qlab/qlab-requests";
import { diagnosticArea } from "./operation-area";
import { WINDOW_REQUESTS } from "./recordable-words";

const ipc = DODAZEZEV_IPC;

// Similar names can belong to different areas. "startup" has its own area, but "console:startup"
// is "other"; downloading an update belongs to "sync", while checking for it and installing it are
// "other". An empty name is also "other" and not an error.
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
      ...Object.values(PROJECTION_WINDOW_REQUESTS),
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
  const names = operations.map((operation) => (typeof operation === "string" ? operation : operation.name));
  // Compares pairs of name and area, so that a failure shows which operation is assigned wrongly.
  expect(names.map((name) => [name, diagnosticArea(name)])).toEqual(names.map((name) => [name, area]));
});

// The log remembers failed requests by name. With a shared name, the success of one request would
// be recorded as the recovery of another.
test("no two requests share a name", () => {
  const names = WINDOW_REQUESTS.map(({ name }) => name);
  expect(new Set(names).size).toBe(names.length);
});
