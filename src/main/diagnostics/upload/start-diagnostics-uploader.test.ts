/*
 * Checks under which conditions failures are uploaded, and that a cue change postpones the first
 * upload. Each row starts the uploader on a shell double under fake timers and counts reads of the
 * log, the first step of an upload. The mocked log is empty, so a run ends after reading it and
 * sends no request.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { emptyShow } from "../../../../tests/builders/running-show";
import { ShellDouble } from "../../../../tests/shell-double/shell-double";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import { applyProjection } from "../../show/actions/show-change";
import type { Stores } from "../../show/stores";
import { LocalDiagnostics } from "../local-diagnostics";
import { startDiagnosticsUploader } from "./start-diagnostics-uploader";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const released = {
  isPackaged: true,
  platform: "darwin",
  channel: "production",
  apiBaseUrl: "https://api.example.com",
} as const;

test.each([
  { name: "a released program on macOS", ...released, isReporting: true },
  { name: "Linux", ...released, platform: "linux", isReporting: false },
  { name: "a program that a developer runs", ...released, isPackaged: false, isReporting: false },
  { name: "a developer's build", ...released, channel: "development", isReporting: false },
  { name: "a build without a service", ...released, apiBaseUrl: "", isReporting: false },
] as const)(
  "$name reports: $isReporting",
  async ({ isPackaged, platform, channel, apiBaseUrl, isReporting }) => {
    const shell = new ShellDouble({ isPackaged, platform });
    const show = emptyShow({}, shell);
    const log = new LocalDiagnostics(shell.application.userDataFolder, "production · —");
    const read = vi.spyOn(log, "readUploadStorage").mockResolvedValue({ records: [], receipt: null });
    const uploader = startDiagnosticsUploader({ shell, show, stores: {} as Stores }, log, {
      ...BUILT_IN_DODAZEZEV_BUILD_PROFILE,
      channel,
      apiBaseUrl,
    });
    // A cue changes just before the first upload is due.
    await vi.advanceTimersByTimeAsync(9000);
    applyProjection(show, show.projectionState);
    await vi.advanceTimersByTimeAsync(1000);
    expect(read).not.toHaveBeenCalled();
    // The first run is due at 10 s. It finds the revision changed at 9 s, so it skips the log and
    // schedules another run 1 s later. At 11 s the revision is the same as at the last check, and
    // the log is read.
    await vi.advanceTimersByTimeAsync(1000);
    expect(read).toHaveBeenCalledTimes(isReporting ? 1 : 0);
    uploader.stop();
  },
);
