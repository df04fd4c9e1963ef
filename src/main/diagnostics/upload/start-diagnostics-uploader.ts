/*
 * Decides whether this run of the program uploads failures, and connects the uploader to the shell
 * and the show. The caller gets either the idle uploader or one that is already started, which
 * asks for the network state and the projection's revision again whenever it needs them.
 */
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import { isSelfCheckRun } from "../../program/self-check-run";
import type { Program } from "../../show/program";
import {
  type DiagnosticsUploader as DiagnosticsUploaderService,
  idleDiagnosticsUploader,
} from "../../show/services/diagnostics-uploader";
import type { LocalDiagnostics } from "../local-diagnostics";
import { DiagnosticsUploader } from "./diagnostics-uploader";

/** Starts uploading failures, but only in a released program on macOS. Elsewhere the log stays on the computer. */
export function startDiagnosticsUploader(
  { shell, show }: Program,
  store: LocalDiagnostics,
  { channel, apiBaseUrl } = BUILT_IN_DODAZEZEV_BUILD_PROFILE,
): DiagnosticsUploaderService {
  const { facts, desktop, power } = shell;
  const isReleased = facts.isPackaged && channel !== "development" && apiBaseUrl !== "";
  if (!isReleased || facts.platform !== "darwin" || isSelfCheckRun()) return idleDiagnosticsUploader;

  let seenRevision = show.projectionRenderRevision;
  const uploader = new DiagnosticsUploader({
    store,
    apiOrigin: apiBaseUrl,
    isOnline: () => desktop.isOnline,
    // Each call also moves the mark. If the revision went from 7 to 8, the first call returns
    // false and the next one true, unless it has changed again.
    isStageQuiet: () => {
      const isQuiet = seenRevision === show.projectionRenderRevision;
      seenRevision = show.projectionRenderRevision;
      return isQuiet;
    },
  });
  power.on("resumed", () => uploader.wake());
  uploader.start();
  return uploader;
}
