import { execFile, spawn } from "node:child_process";
import { copyFileSync, realpathSync } from "node:fs";
import { open, readFile } from "node:fs/promises";
import path from "node:path";
import { promisify } from "node:util";
import { DISPLAY_SIZE } from "../desktop/virtual-desktop";
import { announceScale, type TestedDesktop } from "./audience-tests";
import { WaylandSession } from "./wayland-session";

const run = promisify(execFile);
const CAMERA = "org.kde.KWin.ScreenShot2";

/** Starts the window manager of KDE's Wayland desktop with two virtual displays. */
export async function startKdeDesktop(): Promise<TestedDesktop> {
  const size = ["--width", String(DISPLAY_SIZE.width), "--height", String(DISPLAY_SIZE.height)];
  const session = await WaylandSession.open((socket, folder) => {
    // The installed file has a capability that not every computer can grant. A copy doesn't have it.
    const command = path.join(folder, "kwin_wayland");
    copyFileSync(realpathSync("/usr/bin/kwin_wayland"), command);
    return {
      command,
      parameters: [
        ...["--virtual", ...size, "--output-count", "2"],
        ...["--xwayland", "--socket", socket, "--no-lockscreen"],
      ],
      environment: { KWIN_SCREENSHOT_NO_PERMISSION_CHECKS: "1", KWIN_WAYLAND_NO_PERMISSION_CHECKS: "1" },
    };
  });
  const env = { ...session.environment, QT_QPA_PLATFORM: "wayland" };

  return {
    environment: session.environment,
    close: () => session.close(),
    arrangeDisplays: async (arrangement) => {
      const { width } = DISPLAY_SIZE;
      const places = { both: [0, width], exchanged: [width, 0], mirrored: [0, 0] };
      const wishes =
        arrangement === "first"
          ? ["output.2.disable"]
          : [
              "output.2.enable",
              ...places[arrangement].map((x, index) => `output.${index + 1}.position.${x},0`),
            ];
      await run("kscreen-doctor", wishes, { env });
    },
    setScale: async (scale) => {
      // KDE enlarges the X server's pixels on all displays if one display has a larger scale.
      await run("kscreen-doctor", [`output.2.scale.${scale}`], { env });
      await announceScale(scale);
      return 1;
    },
    colorAt: async (x, y) => {
      // KWin writes the picture to an open file descriptor.
      const picture = path.join(session.folder, "pixel");
      const file = await open(picture, "w");
      const object = ["--dest", "org.kde.KWin", "--object-path", "/org/kde/KWin/ScreenShot2"];
      const method = ["--method", `${CAMERA}.CaptureArea`, String(x), String(y), "1", "1", "{}", "3"];
      const camera = spawn("gdbus", ["call", "--session", ...object, ...method], {
        stdio: ["ignore", "ignore", "ignore", file.fd],
        env,
      });
      await new Promise((resolve) => camera.once("exit", resolve));
      await file.close();
      const [blue = 0, green = 0, red = 0] = await readFile(picture);
      return `#${Buffer.from([red, green, blue]).toString("hex")}`;
    },
  };
}
