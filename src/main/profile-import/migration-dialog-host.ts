import { DODAZEZEV_WINDOW_TITLE } from "../../common/texts/platform-wording";
import type { Rectangle, Shell, ShellWindow, WindowOptions } from "../../shell/contract";

const HOST_SIZE = { width: 620, height: 220 };

/** Options of an empty window in the centre of the operator's display. */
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
 * Opens a window that the import's dialogs belong to. Without it, the system might show them on the audience's
 * display. The caller has to destroy it.
 */
export function createMigrationDialogHost({
  application,
  displays,
  windows,
}: Pick<Shell, "application" | "displays" | "windows">): ShellWindow {
  const display = displays.list().find(({ isInternal }) => isInternal) ?? displays.primary();
  const host = windows.open(migrationDialogWindowOptions(display.workArea));
  host.page.refuseNewWindows();
  // The user can't close the window, but it must not prevent the program from quitting.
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
