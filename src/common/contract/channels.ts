/**
 * The names under which requests and pushes travel. The diagnostics log keeps a request under its name and
 * tells the area of a failure by the words in it, so a new name needs words that lead to the right area.
 */
export const DODAZEZEV_IPC = Object.freeze({
  // Requests of the controller window.
  getSnapshot: "show:get-snapshot",
  openCachedPackage: "show:open-cached-package",
  retryLocalCache: "show:retry-local-cache",
  searchCues: "show:search-cues",
  openProjection: "show:open-projection",
  closeProjection: "show:close-projection",
  applyOperatorAction: "show:apply-operator-action",
  confirmQuit: "application:confirm-quit",
  cancelQuit: "application:cancel-quit",
  setLocale: "application:set-locale",
  rememberProjectionPreferences: "show:remember-projection-preferences",
  reactivateProjection: "show:reactivate-projection",
  updateProjectionSettings: "projection-settings:update",
  getProjectionSettingsPreview: "projection-settings:get-preview",
  endProjectionSettingsPreview: "projection-settings:end-preview",
  saveProjectionSettings: "projection-settings:save",
  exportProjectionSettings: "projection-settings:export",
  importProjectionSettings: "projection-settings:import",
  restoreProjectionSettings: "projection-settings:restore",
  signIn: "account:sign-in",
  cancelSignIn: "account:cancel-sign-in",
  signOut: "account:sign-out",
  refreshCloudPackages: "cloud:refresh-packages",
  downloadCloudPackage: "cloud:download-package",
  cancelCloudDownload: "cloud:cancel-download",
  activatePendingCloudPackage: "cloud:activate-pending-package",
  openCloudWorkspace: "cloud:open-workspace",
  unlockShow: "access:unlock-show",
  cancelUnlockShow: "access:cancel-unlock-show",
  connectPhoneControl: "phone-control:connect",
  recoverPhoneControl: "phone-control:recover",
  disconnectPhoneControl: "phone-control:disconnect",
  resyncPhoneControl: "phone-control:resync",
  refreshAudienceUrl: "audience:refresh-url",
  copyAudienceUrl: "audience:copy-url",
  checkForUpdates: "software-update:check",
  downloadUpdate: "software-update:download",
  installUpdate: "software-update:install",
  revealStagedUpdate: "software-update:reveal-staged",
  // Pushes to the controller window.
  controllerSnapshot: "show:snapshot",
  // Requests and messages of a projection window.
  getProjectionSnapshot: "projection-window:get-snapshot",
  acknowledgeRender: "projection-window:acknowledge-render",
  toggleFullscreen: "projection-window:toggle-fullscreen",
  closeWindow: "projection-window:close",
  applyQuickAction: "projection-window:apply-quick-action",
  setControlsMenuOpen: "projection-window:set-controls-menu-open",
  // Pushes to a projection window.
  projectionSnapshot: "projection-window:snapshot",
  closeControlsMenu: "projection-window:close-controls-menu",
});

export type DodazezevIpcName = (typeof DODAZEZEV_IPC)[keyof typeof DODAZEZEV_IPC];
