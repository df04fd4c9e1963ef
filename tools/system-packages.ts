import { execFileSync } from "node:child_process";
import { accessSync, constants, existsSync } from "node:fs";
import path from "node:path";

interface SystemPackage {
  readonly name: string;
  /** Other packages that serve the same purpose. If one of them is installed, this one isn't needed. */
  readonly alternatives?: readonly string[];
  /** Command or absolute path that exists once the package is installed. */
  readonly proof: string;
  readonly purpose: string;
}

const forNode: readonly SystemPackage[] = [
  {
    name: "libatomic1",
    proof: `/usr/lib/${process.arch === "arm64" ? "aarch64" : "x86_64"}-linux-gnu/libatomic.so.1`,
    purpose: "a library of the delivered Node.js",
  },
];

const forTheProgram: readonly SystemPackage[] = [
  { name: "chromium", proof: "chromium", purpose: "draws the windows" },
  {
    name: "gnome-keyring",
    // KDE's keyring, in Plasma 5 and in Plasma 6.
    alternatives: ["libkf5wallet-bin", "kwallet6"],
    proof: "gnome-keyring-daemon",
    purpose: "keeps the keys of the cached shows",
  },
  { name: "dbus", proof: "dbus-daemon", purpose: "leads to the keyring" },
  { name: "zenity", proof: "zenity", purpose: "shows file dialogs" },
  { name: "xdg-utils", proof: "xdg-open", purpose: "opens links and folders" },
  {
    name: "fonts-noto-core",
    proof: "/usr/share/fonts/truetype/noto/NotoSansArabic-Regular.ttf",
    purpose: "captions",
  },
  {
    name: "fonts-noto-cjk",
    proof: "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
    purpose: "captions in Chinese, Japanese and Korean",
  },
  {
    name: "fonts-noto-color-emoji",
    proof: "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf",
    purpose: "emoji in captions",
  },
];

const forTheVirtualDesktop: readonly SystemPackage[] = [
  { name: "xserver-xorg-core", proof: "Xorg", purpose: "the display server" },
  {
    name: "xserver-xorg-video-dummy",
    proof: "/usr/lib/xorg/modules/drivers/dummy_drv.so",
    purpose: "displays without hardware",
  },
  { name: "x11-xserver-utils", proof: "xrandr", purpose: "plugs displays in and out" },
  { name: "x11-xkb-utils", proof: "setxkbmap", purpose: "gives the keyboard its layout" },
  { name: "x11-utils", proof: "xprop", purpose: "looks at windows from outside" },
  { name: "openbox", proof: "openbox", purpose: "the window manager" },
  { name: "xdotool", proof: "xdotool", purpose: "presses keys as an operator does" },
  { name: "wmctrl", proof: "wmctrl", purpose: "closes windows as an operator does" },
  {
    name: "libkf5wallet-bin",
    // Both versions have this file. The program has another name in Plasma 6.
    proof: "/usr/share/dbus-1/services/org.kde.kwalletd5.service",
    purpose: "is KDE's keyring",
  },
  { name: "curl", proof: "/usr/bin/curl", purpose: "posts a GO as QLab does" },
  {
    name: "fonts-dejavu-core",
    proof: "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf",
    purpose: "a desktop font with wide letters",
  },
  { name: "python3", proof: "/usr/bin/python3", purpose: "reads property lists as QLab does" },
];

const forOtherDesktops: readonly SystemPackage[] = [
  { name: "gnome-shell", proof: "gnome-shell", purpose: "GNOME's desktop" },
  { name: "kwin-wayland", proof: "kwin_wayland", purpose: "KDE's window manager" },
  { name: "kscreen", proof: "kscreen-doctor", purpose: "plugs displays in and out on KDE" },
  {
    name: "qtwayland5",
    proof: "/usr/share/doc/qtwayland5",
    purpose: "lets KDE's programs reach its desktop",
  },
  {
    name: "qt6-wayland",
    proof: "/usr/share/doc/qt6-wayland",
    purpose: "lets the programs of Plasma 6 reach its desktop",
  },
  { name: "libglib2.0-bin", proof: "gdbus", purpose: "speaks with these desktops" },
  { name: "xwayland", proof: "Xwayland", purpose: "shows the program's windows on Wayland" },
  { name: "mutter", proof: "mutter", purpose: "GNOME's window manager by itself" },
  { name: "metacity", proof: "metacity", purpose: "an older window manager" },
  { name: "i3-wm", proof: "i3", purpose: "a desktop that tiles its windows" },
  { name: "xfwm4", proof: "xfwm4", purpose: "XFCE's window manager" },
];

const forTheDebianPackage: readonly SystemPackage[] = [
  { name: "dpkg-dev", proof: "dpkg-shlibdeps", purpose: "finds the libraries that the program needs" },
];

const forTheInstallation: readonly SystemPackage[] = [
  { name: "debootstrap", proof: "/usr/sbin/debootstrap", purpose: "makes a fresh Debian in a folder" },
  { name: "lintian", proof: "lintian", purpose: "checks the package as Debian does" },
];

export const systemPackages = {
  forNode,
  forTheProgram,
  forTheVirtualDesktop,
  forOtherDesktops,
  forTheDebianPackage,
  forTheInstallation,
};

/** Installs missing packages if this user may do so. Otherwise ends the process and names the command to run. */
export function installSystemPackages(packages: readonly SystemPackage[]): void {
  const missing = packages.filter((entry) => !isThere(entry.proof));
  if (missing.length === 0) return;
  try {
    install(missing);
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  }
}

function install(missing: readonly SystemPackage[]): void {
  const names = missing.map((entry) => entry.name);
  const command = ["apt-get", "install", "-y", "--no-install-recommends", ...names];
  const asRoot = rootPrefix();
  if (!isThere("apt-get") || asRoot === null) {
    const list = missing.map((entry) => `  ${entry.name} (${entry.purpose})`).join("\n");
    throw new Error(`These programs are missing:\n${list}\nInstall them with: sudo ${command.join(" ")}`);
  }
  console.log(`Installing ${names.join(", ")} …`);
  run([...asRoot, "apt-get", "update", "-qq"]);
  // The variable comes after sudo, which doesn't pass on the others. Without it, a package asks for the keyboard's layout.
  run([...asRoot, "env", "DEBIAN_FRONTEND=noninteractive", ...command]);
}

function run([command = "", ...parameters]: readonly string[]): void {
  execFileSync(command, parameters, { stdio: ["ignore", "ignore", "inherit"] });
}

/** Prefix for commands that need root, or null if this user can't become root. */
function rootPrefix(): readonly string[] | null {
  if (process.getuid?.() === 0) return [];
  try {
    execFileSync("sudo", ["-n", "true"], { stdio: "ignore" });
    return ["sudo", "-n"];
  } catch {
    return null;
  }
}

function isThere(proof: string): boolean {
  if (path.isAbsolute(proof)) return existsSync(proof);
  return (process.env.PATH ?? "").split(path.delimiter).some((folder) => {
    try {
      accessSync(path.join(folder, proof), constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}
