import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Rectangle, Shell, ShellWindow, WindowOptions } from "../../shell/contract";

const HOST_SIZE = { width: 620, height: 220 };

/** An empty window in the middle of the operator's display. */
export function migrationDialogWindowOptions(workArea: Rectangle): WindowOptions {
  const width = Math.min(HOST_SIZE.width, workArea.width);
  const height = Math.min(HOST_SIZE.height, workArea.height);
  return {
    title: DODAZEZEV_WINDOW_TITLE,
    backgroundColor: "#111111",
    bounds: {
      x: workArea.x + Math.floor((workArea.width - width) / 2),
      y: workArea.y + Math.floor((workArea.height - height) / 2),
      width,
      height,
    },
    hasFrame: true,
    hasShadow: true,
    isTransparent: false,
    isForAudience: false,
    isMinimizable: false,
    menuBar: "on-call",
    bridgeScript: null,
  };
}

/**
 * Carries the dialogs of the import. Without it the system would show them where it likes, also before the audience.
 * Whoever makes it destroys it.
 */
export function createMigrationDialogHost({
  application,
  displays,
  windows,
}: Pick<Shell, "application" | "displays" | "windows">): ShellWindow {
  const display = displays.list().find(({ isInternal }) => isInternal) ?? displays.primary();
  const host = windows.open(migrationDialogWindowOptions(display.workArea));
  host.page.refuseNewWindows();
  // The user can't close it, but it must not keep the program from ending either.
  let isEnding = false;
  const stopListening = application.on("quitRequested", () => {
    isEnding = true;
  });
  host.on("closeRequested", (request) => {
    if (!isEnding) request.refuse();
  });
  host.on("closed", stopListening);
  host.show();
  host.focus();
  return host;
}
