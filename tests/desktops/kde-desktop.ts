import { execFile, spawn } from "node:child_process";
import { copyFileSync, realpathSync } from "node:fs";
import { open, readdir, readFile, readlink, stat } from "node:fs/promises";
import path from "node:path";
import { promisify } from "node:util";
import { createSocketFolder, DISPLAY_SIZE } from "../desktop/virtual-desktop";
import { announceScale, type TestedDesktop } from "./audience-tests";
import { WaylandSession } from "./wayland-session";

const run = promisify(execFile);
const CAMERA = "org.kde.KWin.ScreenShot2";

/** Starts the window manager of KDE's Wayland desktop with two virtual displays. */
export async function startKdeDesktop(): Promise<TestedDesktop> {
  const { width, height } = DISPLAY_SIZE;
  await createSocketFolder();
  const session = await WaylandSession.open((socket, folder) => {
    // The installed file has a capability that not every computer can grant. A copy doesn't have it.
    const command = path.join(folder, "kwin_wayland");
    copyFileSync(realpathSync("/usr/bin/kwin_wayland"), command);
    return {
      command,
      parameters: [
        ...["--virtual", "--width", String(width), "--height", String(height), "--output-count", "2"],
        ...["--xwayland", "--socket", socket, "--no-lockscreen"],
        // Plasma 6 only starts the X server when a program connects to it.
        "xprop -root -spy",
      ],
      environment: { KWIN_SCREENSHOT_NO_PERMISSION_CHECKS: "1", KWIN_WAYLAND_NO_PERMISSION_CHECKS: "1" },
    };
  });
  const env = { ...session.environment, QT_QPA_PLATFORM: "wayland" };
  let displays = [0, width].map((left) => ({ left, scale: 1 }));

  return {
    environment: session.environment,
    close: () => session.close(),
    arrangeDisplays: async (arrangement) => {
      const places = { first: [0], both: [0, width], exchanged: [width, 0], mirrored: [0, 0] }[arrangement];
      const wishes = [
        arrangement === "first" ? "output.2.disable" : "output.2.enable",
        ...places.map((x, index) => `output.${index + 1}.position.${x},0`),
      ];
      await run("kscreen-doctor", wishes, { env });
      displays = places.map((left) => ({ left, scale: 1 }));
    },
    setScale: async (scale) => {
      // KDE enlarges the X server's pixels on all displays if one display has a larger scale.
      await run("kscreen-doctor", [`output.2.scale.${scale}`], { env });
      await announceScale(scale);
      displays = displays.map((display, index) => (index === 1 ? { ...display, scale } : display));
      return 1;
    },
    colorAt: async (x, y) => {
      const index = displays.findIndex(({ left, scale }) => x >= left && x < left + width / scale);
      const { left = 0, scale = 1 } = displays[index] ?? {};
      const [column, row] = [Math.floor((x - left) * scale), Math.floor(y * scale)];
      const pixel = await readPixel(session.compositorId, index, row * width + column);
      const [blue = 0, green = 0, red = 0] = pixel ?? (await photographPixel(session, x, y));
      return `#${Buffer.from([red, green, blue]).toString("hex")}`;
    },
  };
}

/**
 * Reads a pixel from the file in memory into which Plasma 6 draws a display if there is no graphics card. It can't take
 * pictures of the screen then. Returns null if there are no such files.
 */
async function readPixel(compositor: number, display: number, pixel: number): Promise<Buffer | null> {
  const folder = `/proc/${compositor}/fd`;
  const files = await Promise.all(
    (await readdir(folder)).map(async (name) => {
      const file = `${folder}/${name}`;
      const isPicture = (await readlink(file).catch(() => "")).startsWith("/memfd:shm ");
      return isPicture ? { file, inode: (await stat(file)).ino } : null;
    }),
  );
  // Inode numbers increase, and the first display is drawn first.
  const picture = files.filter((file) => file !== null).sort((a, b) => a.inode - b.inode)[display];
  if (!picture) return null;
  const file = await open(picture.file);
  const { buffer } = await file.read(Buffer.alloc(4), 0, 4, pixel * 4);
  await file.close();
  return buffer;
}

async function photographPixel(
  { folder, environment }: WaylandSession,
  x: number,
  y: number,
): Promise<Buffer> {
  // KWin writes the picture to an open file descriptor.
  const picture = path.join(folder, "pixel");
  const file = await open(picture, "w");
  const object = ["--dest", "org.kde.KWin", "--object-path", "/org/kde/KWin/ScreenShot2"];
  const method = ["--method", `${CAMERA}.CaptureArea`, String(x), String(y), "1", "1", "{}", "3"];
  const camera = spawn("gdbus", ["call", "--session", ...object, ...method], {
    stdio: ["ignore", "ignore", "ignore", file.fd],
    env: environment,
  });
  await new Promise((resolve) => camera.once("exit", resolve));
  await file.close();
  return readFile(picture);
}
