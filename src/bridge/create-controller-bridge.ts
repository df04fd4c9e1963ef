import { DODAZEZEV_IPC } from "../common/contract/channels";
import type { ControllerBridge } from "../common/contract/controller-bridge";
import { DodazezevSnapshotSchema } from "../common/contract/controller-snapshot";
import { CueSearchRequestSchema, CueSearchResponseSchema } from "../common/contract/cue-search";
import { DodazezevOperatorActionSchema } from "../common/contract/operator-action";
import {
  CloseProjectionRequestSchema,
  CopyAudienceUrlRequestSchema,
  DownloadCloudPackageRequestSchema,
  DownloadUpdateRequestSchema,
  InstallUpdateRequestSchema,
  OpenCachedPackageRequestSchema,
  OpenCloudWorkspaceRequestSchema,
  OpenProjectionRequestSchema,
  ProjectionPreferencesRequestSchema,
  ProjectionSettingsFileRequestSchema,
  RestoreProjectionSettingsRequestSchema,
  SetLocaleRequestSchema,
  UnlockShowRequestSchema,
  UpdateProjectionSettingsRequestSchema,
} from "../common/contract/requests";
import {
  ProjectionSettingsPreviewRequestSchema,
  ProjectionSettingsPreviewResultSchema,
} from "../common/contract/settings-preview";
import { createCheckedChannel } from "./checked-channel";
import { createQlabBridge } from "./create-qlab-bridge";
import type { PageChannel } from "./page-channel";

const ipc = DODAZEZEV_IPC;

export function createControllerBridge(channel: PageChannel): ControllerBridge {
  const { ask, askWith, act, actWith, subscribe } = createCheckedChannel(channel);
  return Object.freeze<ControllerBridge>({
    qlab: createQlabBridge(channel),

    getSnapshot: () => ask(ipc.getSnapshot, DodazezevSnapshotSchema),
    onSnapshot: (listener) => subscribe(ipc.controllerSnapshot, DodazezevSnapshotSchema, listener),

    openCachedPackage: (packageId) =>
      actWith(ipc.openCachedPackage, OpenCachedPackageRequestSchema, { packageId }),
    retryLocalCache: () => act(ipc.retryLocalCache),
    searchCues: (query, window) =>
      askWith(
        ipc.searchCues,
        CueSearchRequestSchema,
        { query, ...(window !== undefined && { window }) },
        CueSearchResponseSchema,
      ),
    applyOperatorAction: (action) => actWith(ipc.applyOperatorAction, DodazezevOperatorActionSchema, action),
    setLocale: (locale) => actWith(ipc.setLocale, SetLocaleRequestSchema, { locale }),
    confirmQuit: () => act(ipc.confirmQuit),
    cancelQuit: () => act(ipc.cancelQuit),

    openProjection: (outputId, displayId) =>
      actWith(ipc.openProjection, OpenProjectionRequestSchema, { outputId, displayId }),
    closeProjection: (outputId) => actWith(ipc.closeProjection, CloseProjectionRequestSchema, { outputId }),
    reactivateProjection: () => act(ipc.reactivateProjection),
    rememberProjectionDisplay: (outputId, displayId) =>
      actWith(ipc.rememberProjectionPreferences, ProjectionPreferencesRequestSchema, {
        type: "display",
        outputId,
        displayId,
      }),
    rememberProjectionSettingsView: (view) =>
      actWith(ipc.rememberProjectionPreferences, ProjectionPreferencesRequestSchema, {
        type: "settings_view",
        view,
      }),

    updateProjectionSettings: (request) =>
      actWith(ipc.updateProjectionSettings, UpdateProjectionSettingsRequestSchema, request),
    saveProjectionSettings: (outputId) =>
      actWith(ipc.saveProjectionSettings, ProjectionSettingsFileRequestSchema, { outputId }),
    exportProjectionSettings: (outputId) =>
      actWith(ipc.exportProjectionSettings, ProjectionSettingsFileRequestSchema, { outputId }),
    importProjectionSettings: (outputId) =>
      actWith(ipc.importProjectionSettings, ProjectionSettingsFileRequestSchema, { outputId }),
    restoreProjectionSettings: (outputId) =>
      actWith(ipc.restoreProjectionSettings, RestoreProjectionSettingsRequestSchema, { outputId }),
    getProjectionSettingsPreview: (
      outputId,
      target,
      contentLane,
      presentation,
      safeAreaGuideActive,
      presentOnOutput,
      language,
    ) =>
      askWith(
        ipc.getProjectionSettingsPreview,
        ProjectionSettingsPreviewRequestSchema,
        {
          outputId,
          target,
          contentLane,
          presentation,
          safeAreaGuideActive,
          presentOnOutput,
          ...(language !== undefined && { language }),
        },
        ProjectionSettingsPreviewResultSchema,
      ),
    endProjectionSettingsPreview: () => act(ipc.endProjectionSettingsPreview),

    signIn: () => act(ipc.signIn),
    cancelSignIn: () => act(ipc.cancelSignIn),
    signOut: () => act(ipc.signOut),
    refreshCloudPackages: () => act(ipc.refreshCloudPackages),
    downloadCloudPackage: (jobId, requireFullSync) =>
      actWith(ipc.downloadCloudPackage, DownloadCloudPackageRequestSchema, { jobId, requireFullSync }),
    cancelCloudDownload: () => act(ipc.cancelCloudDownload),
    activatePendingCloudPackage: (jobId, pendingId) =>
      actWith(ipc.activatePendingCloudPackage, DownloadCloudPackageRequestSchema, {
        jobId,
        ...(pendingId !== undefined && { pendingId }),
      }),
    openCloudWorkspace: (jobId, destination) =>
      actWith(ipc.openCloudWorkspace, OpenCloudWorkspaceRequestSchema, { jobId, destination }),
    openCloudDeployment: (projectId) =>
      actWith(ipc.openCloudWorkspace, OpenCloudWorkspaceRequestSchema, {
        projectId,
        destination: "deployment",
      }),
    openCloudDashboard: () =>
      actWith(ipc.openCloudWorkspace, OpenCloudWorkspaceRequestSchema, { destination: "dashboard" }),

    unlockShow: (password) => actWith(ipc.unlockShow, UnlockShowRequestSchema, { password }),
    cancelUnlockShow: () => act(ipc.cancelUnlockShow),
    connectPhoneControl: () => act(ipc.connectPhoneControl),
    recoverPhoneControl: () => act(ipc.recoverPhoneControl),
    disconnectPhoneControl: () => act(ipc.disconnectPhoneControl),
    resyncPhoneControl: () => act(ipc.resyncPhoneControl),
    refreshAudienceUrl: () => act(ipc.refreshAudienceUrl),
    copyAudienceUrl: (url) => actWith(ipc.copyAudienceUrl, CopyAudienceUrlRequestSchema, { url }),

    checkForUpdates: () => act(ipc.checkForUpdates),
    downloadUpdate: (kind) => actWith(ipc.downloadUpdate, DownloadUpdateRequestSchema, { kind }),
    installUpdate: (candidateId, kind) =>
      actWith(ipc.installUpdate, InstallUpdateRequestSchema, { candidateId, kind }),
    revealStagedUpdate: () => act(ipc.revealStagedUpdate),
  });
}
