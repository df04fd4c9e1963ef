import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { DodazezevUiLocale } from "../ui-locale";
import type { DodazezevActionResult } from "./action-result";
import type { DodazezevSnapshot } from "./controller-snapshot";
import type { CueSearchResponse, CueSearchWindow } from "./cue-search";
import type { DodazezevOperatorAction } from "./operator-action";
import type { QlabBridge } from "./qlab-bridge";
import type { UpdateKind, UpdateProjectionSettingsRequest } from "./requests";
import type { ProjectionSettingsPreviewRequest, ProjectionSettingsPreviewResult } from "./settings-preview";
import type { ProjectionSettingsView } from "./settings-view";

type Result = Promise<DodazezevActionResult>;

/** All that the page of the controller window can reach. */
export interface ControllerBridge {
  readonly qlab: QlabBridge;

  getSnapshot(): Promise<DodazezevSnapshot>;
  /** Gives back the function that ends the subscription. */
  onSnapshot(listener: (snapshot: DodazezevSnapshot) => void): () => void;

  openCachedPackage(packageId: string): Result;
  retryLocalCache(): Result;
  searchCues(query: string, window?: CueSearchWindow): Promise<CueSearchResponse>;
  applyOperatorAction(action: DodazezevOperatorAction): Result;
  setLocale(locale: DodazezevUiLocale): Result;
  confirmQuit(): Result;
  cancelQuit(): Result;

  openProjection(outputId: ProjectionOutputId, displayId: string): Result;
  closeProjection(outputId: ProjectionOutputId): Result;
  reactivateProjection(): Result;
  rememberProjectionDisplay(outputId: ProjectionOutputId, displayId: string): Result;
  rememberProjectionSettingsView(view: ProjectionSettingsView): Result;

  updateProjectionSettings(request: UpdateProjectionSettingsRequest): Result;
  saveProjectionSettings(outputId: ProjectionOutputId): Result;
  exportProjectionSettings(outputId: ProjectionOutputId): Result;
  importProjectionSettings(outputId: ProjectionOutputId): Result;
  restoreProjectionSettings(outputId: ProjectionOutputId): Result;
  getProjectionSettingsPreview(
    outputId: ProjectionOutputId,
    target: ProjectionSettingsPreviewRequest["target"],
    contentLane?: ProjectionSettingsPreviewRequest["contentLane"],
    presentation?: ProjectionSettingsPreviewRequest["presentation"],
    safeAreaGuideActive?: boolean,
    presentOnOutput?: boolean,
    language?: string,
  ): Promise<ProjectionSettingsPreviewResult>;
  endProjectionSettingsPreview(): Result;

  signIn(): Result;
  cancelSignIn(): Result;
  signOut(): Result;
  refreshCloudPackages(): Result;
  downloadCloudPackage(jobId: string, requireFullSync?: boolean): Result;
  cancelCloudDownload(): Result;
  activatePendingCloudPackage(jobId: string, pendingId?: string): Result;
  openCloudWorkspace(jobId: string, destination: "editor"): Result;
  openCloudDeployment(projectId: string): Result;
  openCloudDashboard(): Result;

  unlockShow(password: string): Result;
  cancelUnlockShow(): Result;
  connectPhoneControl(): Result;
  recoverPhoneControl(): Result;
  disconnectPhoneControl(): Result;
  resyncPhoneControl(): Result;
  refreshAudienceUrl(): Result;
  copyAudienceUrl(url: string): Result;

  checkForUpdates(): Result;
  downloadUpdate(kind: UpdateKind): Result;
  installUpdate(candidateId: string, kind?: UpdateKind): Result;
  revealStagedUpdate(): Result;
}

declare global {
  var lanternquillDodazezev: ControllerBridge | undefined;
}
