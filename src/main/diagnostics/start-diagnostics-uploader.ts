import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { isSelfCheckRun } from "../program/self-check-run";
import type { Program } from "../show/program";
import {
  type DiagnosticsUploader as DiagnosticsUpload,
  idleDiagnosticsUploader,
} from "../show/services/diagnostics-uploader";
import { DiagnosticsUploader, type UploadStorage } from "./diagnostics-uploader";

/** For so long after a cue nothing is read or sent: the next one may come at any moment. */
const CUE_REST_MS = 3000;

/** Reports to the service where this build may do that. Elsewhere the log stays on the computer. */
export function startDiagnosticsUploader(
  { shell: { facts, desktop, power }, show }: Pick<Program, "shell" | "show">,
  store: UploadStorage,
): DiagnosticsUpload {
  const { channel, apiBaseUrl } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  const mayReport =
    facts.isPackaged &&
    facts.platform === "darwin" &&
    !isSelfCheckRun() &&
    channel !== "development" &&
    apiBaseUrl !== "";
  if (!mayReport) return idleDiagnosticsUploader;

  const uploader = new DiagnosticsUploader({
    store,
    apiOrigin: apiBaseUrl,
    isOnline: () => desktop.isOnline,
    isShowMoving: () => performance.now() - show.pictureChangedAt < CUE_REST_MS,
  });
  power.on("resumed", () => uploader.wake());
  uploader.start();
  return uploader;
}
