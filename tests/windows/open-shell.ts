import { execFile } from "node:child_process";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { promisify } from "node:util";
import { afterAll, vi } from "vitest";
import type { SchemeAnswer, ShellWindow, WindowOptions } from "../../src/shell/contract";
import { createShell } from "../../src/shell/create-shell";

export const run = promisify(execFile);

export const PAGE = "lanternquill-app://app/page.html";
/** A page that the engine hasn't drawn yet when two animation frames have passed. */
export const SLOW_PAGE = "lanternquill-app://app/slow-page.html";

const bridge = `
  globalThis.bridge = globalThis.__lanternquillPageChannel;
  globalThis.scriptsBefore = document.scripts.length;
`;

const files: Readonly<Record<string, SchemeAnswer>> = {
  "page.html": {
    status: 200,
    headers: {
      "content-type": "text/html",
      "content-security-policy": "default-src 'none'; script-src 'self'",
    },
    body: `<!doctype html><title>Page</title><body bgcolor="#008080"><script src="page.js"></script>
      <a href="other.html">Another page</a> <a href="page.html" target="_blank">A new window</a> <input>`,
  },
  "slow-page.html": {
    status: 200,
    headers: { "content-type": "text/html" },
    body: `<!doctype html><title>Slow page</title><script defer blocking="render" src="page.js"></script>
      <body bgcolor="#008080"><svg width="1500" height="900">
      <filter id="noise"><feTurbulence baseFrequency="0.1" numOctaves="9" /></filter>
      <rect width="100%" height="100%" filter="url(#noise)" /></svg>`,
  },
  "page.js": {
    status: 200,
    headers: { "content-type": "text/javascript" },
    body: `globalThis.seen = { bridge: typeof bridge, channel: typeof __lanternquillPageChannel,
      leftovers: Object.getOwnPropertyNames(globalThis).filter(name => /lanternquill/i.test(name)) };`,
  },
};

/** Starts the real shell on the virtual desktop of this test file. All windows show a teal page. */
export async function openShell() {
  // The shell finds its files beside the main script, and ends its process when it quits.
  process.argv[1] = path.resolve("build/program/main/index.mjs");
  vi.spyOn(process, "exit").mockImplementation((() => undefined) as never);
  const folder = await mkdtemp(path.join(tmpdir(), "shell-test-"));
  const bridgeScript = path.join(folder, "bridge.js");
  await writeFile(bridgeScript, bridge);
  const shell = await createShell();
  shell.application.setUserDataFolder(folder);
  shell.session.registerPrivateScheme("lanternquill-app");
  await shell.application.whenReady();
  const notFound: SchemeAnswer = { status: 404, headers: {}, body: "" };
  await shell.session.servePrivateScheme(
    "lanternquill-app",
    async (url) => files[url.slice("lanternquill-app://app/".length)] ?? notFound,
  );
  afterAll(async () => {
    shell.application.exit(0);
    // When the desktop ends, the program quits, which would also end the test runner.
    for (const way of ["quit", "exit"] as const) {
      vi.spyOn(shell.application, way).mockImplementation(() => undefined);
    }
    await rm(folder, { recursive: true, force: true, maxRetries: 10 });
  });

  const consoleOptions: WindowOptions = {
    title: "Console",
    backgroundColor: "#0b0d10",
    hasFrame: true,
    hasShadow: true,
    isTransparent: false,
    isForAudience: false,
    menuBar: "on-call",
    bridgeScript,
  };
  /** Opens and shows a window, and resolves when its page has painted. */
  const openWindow = async (
    {
      isFullScreen = false,
      url = PAGE,
      ...options
    }: Partial<WindowOptions> & { readonly isFullScreen?: boolean; readonly url?: string } = {},
    onOpened: (window: ShellWindow) => void = () => undefined,
  ): Promise<ShellWindow> => {
    const window = shell.windows.open({ ...consoleOptions, ...options });
    onOpened(window);
    if (isFullScreen) window.setFullScreen(true);
    const painted = new Promise((resolve) => window.on("firstPaintReady", () => resolve(undefined)));
    await Promise.all([painted, window.page.load(url)]);
    window.show();
    return window;
  };
  /** Opens an output that fills the display whose left edge is at `x`. */
  const openProjection = (
    x: number,
    onOpened?: (window: ShellWindow) => void,
    url?: string,
  ): Promise<ShellWindow> =>
    openWindow(
      {
        title: "Projection",
        isForAudience: true,
        hasFrame: false,
        bounds: { x: x + 160, y: 90, width: 1600, height: 900 },
        isFullScreen: true,
        backgroundColor: "#000000",
        ...(url && { url }),
      },
      onOpened,
    );
  return { shell, openWindow, openProjection, consoleOptions, folder };
}

/** Resolves to the next event with this name. */
export function next<Name extends string, Notice>(
  source: { on(name: Name, listener: (notice: Notice) => void): unknown },
  name: Name,
): Promise<Notice> {
  return new Promise((resolve) => source.on(name, resolve));
}
