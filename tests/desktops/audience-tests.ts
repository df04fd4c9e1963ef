import { spawn } from "node:child_process";
import { afterAll, expect, onTestFinished, test, vi } from "vitest";
import type { ShellWindow } from "../../src/shell/contract";
import { Backstage } from "../../src/shell/x11/backstage";
import { ask, XServer } from "../../src/shell/x11/x-server";
import { openShell, run } from "../windows/open-shell";

/** Only the first display, both side by side, the second one on the left, or both mirrored. */
export type DisplayArrangement = "first" | "both" | "exchanged" | "mirrored";

/** Two displays of 1920 by 1080 pixels, side by side. */
export interface TestedDesktop {
  readonly environment: Readonly<Record<string, string>>;
  /** Returns the visible colour as "#rrggbb". */
  colorAt(x: number, y: number): Promise<string>;
  arrangeDisplays(arrangement: DisplayArrangement): Promise<void>;
  /** Changes the size of texts and controls. Resolves to the number of `colorAt`'s pixels in one unit of a window. */
  setScale(scale: number): Promise<number>;
  close(): Promise<void>;
}

const [CAPTION, CONSOLE, BLACK] = ["#008080", "#800000", "#000000"];
const patience = { timeout: 15_000, interval: 50 };

/** Writes the scale to the setting that programs read, as the desktops' own services do. */
export async function announceScale(scale: number): Promise<void> {
  const writing = run("xrdb", ["-merge", "-nocpp"]);
  writing.child.stdin?.end(`Xft.dpi: ${96 * scale}\n`);
  await writing;
}

/**
 * Checks everything that a desktop has to do for the audience. On a tiling desktop, an output leaves full screen when
 * the console is focused on the same display.
 */
export async function testAudienceDisplays(desktop: TestedDesktop, { isTiling = false } = {}): Promise<void> {
  Object.assign(process.env, desktop.environment);
  // Registered here so that the program ends before its desktop.
  afterAll(desktop.close);
  const { shell, openWindow, openProjection } = await openShell();

  const place = { x: 100, y: 100, width: 800, height: 600 };
  const console = await openWindow({ bounds: place });
  await console.page.evaluate(`document.body.bgColor = "${CONSOLE}"`);

  /**
   * Checks the colours in the middle of the display that begins at `x`, and in its corner, which only a full-screen
   * window covers.
   */
  const expectColors = async (x: number, middle: string, corner?: string) => {
    const look = async () => {
      expect(await desktop.colorAt(x + 600, 450)).toBe(middle);
      if (corner) expect(await desktop.colorAt(x + 1900, 1060)).toBe(corner);
    };
    await vi.waitFor(look, patience);
    // The colours must still be right after a while. A window that moves may be redrawn meanwhile.
    await new Promise((resolve) => setTimeout(resolve, 500));
    await vi.waitFor(look, patience);
  };
  const expectActive = (title: string) =>
    vi.waitFor(async () => {
      const { stdout } = await run("xdotool", ["getactivewindow", "getwindowname"]);
      expect(stdout.trim()).toBe(title);
    }, patience);

  let projection: ShellWindow;

  test("a caption fills its display, and the operator keeps the keyboard", async () => {
    projection = await openProjection(1920);
    for (const isFullScreen of [true, false, true, false, true]) {
      projection.setFullScreen(isFullScreen);
      await vi.waitFor(() => expect(projection.isFullScreen).toBe(isFullScreen), patience);
      await expectColors(1920, CAPTION, isFullScreen ? CAPTION : undefined);
    }
    await expectColors(0, CONSOLE);
    await expectActive("Console");
  });

  test("a new page is hidden even if the engine was faster to show its window", async () => {
    const server = await XServer.connect();
    const backstage = await Backstage.open(server);
    backstage.watchProcess(process.pid);
    // Connects last, so that the display server already reports new windows to the backstage.
    const engine = await XServer.connect();
    onTestFinished(() => {
      server.close();
      engine.close();
    });
    const { client, root } = engine;
    for (const _ of [1, 2, 3]) {
      const opened = backstage.nextWindow();
      const id = client.AllocID();
      client.CreateWindow(id, root, 0, 0, 300, 200, 0, 0, 0, 0, {});
      client.MapWindow(id);
      expect(await opened).toBe(id);
      // The window manager must not take it again.
      await new Promise((resolve) => setTimeout(resolve, 300));
      const { parent } = await ask<{ readonly parent: number }>((reply) => client.QueryTree(id, reply));
      expect(parent).toBe(backstage.id);
      expect(await engine.numbers(root, "_NET_CLIENT_LIST")).not.toContain(id);
    }
  });

  test("each new line becomes visible, even while the desktop is still drawing the window", async () => {
    await projection.page.evaluate(`bridge.on("line", (color) => { document.body.bgColor = color; })`);
    const { stdout } = await run("wmctrl", ["-l"]);
    const id = Number(/^\S+(?=.* Projection$)/m.exec(stdout)?.[0]);
    const server = await XServer.connect();
    onTestFinished(() => server.close());
    const { client } = server;
    const graphicsContext = client.AllocID();
    client.CreateGC(graphicsContext, id, { subwindowMode: 1, graphicsExposures: 0 });
    // Until then, the shell redraws the window because it has just changed.
    await new Promise((resolve) => setTimeout(resolve, 3_500));
    for (const color of Array.from({ length: 10 }, () => ["#800080", CAPTION]).flat()) {
      client.CopyArea(id, id, graphicsContext, 0, 0, 0, 0, 1920, 1080);
      projection.page.push("line", color);
      await vi.waitFor(async () => expect(await desktop.colorAt(1920 + 600, 450)).toBe(color), patience);
    }
  });

  test("another program's window does not cover it", async () => {
    const text = ["--info", "--title=Stranger", "--text=Over everything"];
    const otherProgram = spawn("zenity", text, {
      stdio: "ignore",
      env: { ...process.env, GDK_BACKEND: "x11" },
    });
    onTestFinished(() => void otherProgram.kill());
    const id = await vi.waitFor(async () => {
      const { stdout } = await run("xdotool", ["search", "--onlyvisible", "--name", "^Stranger$"]);
      return stdout.trim();
    }, patience);
    await run("xdotool", ["windowmove", id, String(1920 + 500), "400"]);
    await run("wmctrl", ["-i", "-a", id]);
    await expectColors(1920, CAPTION, CAPTION);
    await run("wmctrl", ["-i", "-r", id, "-b", "add,fullscreen"]);
    await expectColors(1920, CAPTION, CAPTION);
  });

  test("the wish to see the bare desktop does not reach it", async () => {
    await run("wmctrl", ["-k", "on"]);
    await expectColors(1920, CAPTION, CAPTION);
    for (const color of ["#800080", CAPTION]) {
      projection.page.push("line", color);
      await expectColors(1920, color, color);
    }
    await run("wmctrl", ["-k", "off"]);
    await expectColors(1920, CAPTION, CAPTION);
    // Some desktops leave the other windows minimised.
    console.focus();
    await expectColors(0, CONSOLE);
    await run("wmctrl", ["-k", "on"]);
    await expectColors(1920, CAPTION, CAPTION);
    await run("wmctrl", ["-a", "Console"]);
    await expectColors(0, CONSOLE);
    await expectColors(1920, CAPTION, CAPTION);
    await expectActive("Console");
  });

  test("caption and console stay on their displays when these are mirrored for a while or change places", async () => {
    await desktop.arrangeDisplays("mirrored");
    await expectColors(0, CAPTION, CAPTION);
    for (const arrangement of ["both", "exchanged", "both"] as const) {
      await desktop.arrangeDisplays(arrangement);
      const [captionX, consoleX] = arrangement === "both" ? [1920, 0] : [0, 1920];
      await expectColors(captionX, CAPTION, CAPTION);
      // Metacity may move the console to the edge of its display.
      await vi.waitFor(async () => {
        const { x, y, width, height } = console.bounds;
        expect([x >= consoleX, x + width <= consoleX + 1920]).toEqual([true, true]);
        expect(await desktop.colorAt(x + width / 2, y + height / 2)).toBe(CONSOLE);
      }, patience);
    }
    console.setBounds(place);
  });

  test("a new scale enlarges the console with its window, and an output still gets keys", async () => {
    for (const scale of [2, 1]) {
      const pixelsPerUnit = await desktop.setScale(scale);
      await expectColors(1920, CAPTION);
      await vi.waitFor(async () => {
        const { x, y, width, height } = console.bounds;
        const [right, bottom] = [x + width - 20, y + height - 20].map((place) => place * pixelsPerUnit);
        expect(await desktop.colorAt(right ?? 0, bottom ?? 0)).toBe(CONSOLE);
        expect(await console.page.evaluate("innerWidth")).toBe(isTiling ? width : 800);
      }, patience);
      await projection.page.evaluate(
        `addEventListener("keydown", ({ key }) => { globalThis.pressed = key; })`,
      );
      await vi.waitFor(async () => {
        // The console keeps the keyboard while the output is still being put in its place.
        projection.focus();
        await run("xdotool", ["key", `${scale}`]);
        expect(await projection.page.evaluate("globalThis.pressed")).toBe(`${scale}`);
      }, patience);
      console.focus();
      await expectActive("Console");
    }
  });

  test("a lost caption leaves black, and the next one takes its place", async () => {
    projection.focus();
    await expectActive("Projection");
    projection.destroy();
    await expectColors(1920, BLACK, BLACK);
    // The black ignores the keys of the show.
    await expectActive("Console");
    projection = await openProjection(1920);
    await expectColors(1920, CAPTION, CAPTION);
    projection.close();
  });

  test("a display that was unplugged leaves the console free, and comes back black", async () => {
    projection = await openProjection(1920);
    const [, second] = shell.displays.list();
    const stop = shell.displays.on("removed", () => projection.destroy());
    await desktop.arrangeDisplays("first");
    await vi.waitFor(() => expect(shell.displays.list()).toHaveLength(1), patience);
    await expectColors(0, CONSOLE);
    await desktop.arrangeDisplays("both");
    await vi.waitFor(() => expect(shell.displays.list()[1]).toEqual(second), patience);
    await expectColors(1920, BLACK, BLACK);
    projection = await openProjection(1920);
    await expectColors(1920, CAPTION, CAPTION);
    stop();
    projection.close();
  });

  test.skipIf(isTiling)("on one display the operator changes between console and caption", async () => {
    projection = await openProjection(0);
    await expectColors(0, CAPTION, CAPTION);
    for (const _ of [1, 2, 3]) {
      console.focus();
      await expectColors(0, CONSOLE, CAPTION);
      await expectActive("Console");
      projection.focus();
      await expectColors(0, CAPTION, CAPTION);
      await expectActive("Projection");
    }
    projection.close();
    await expectColors(0, CONSOLE);
    expect(shell.displays.list()).toHaveLength(2);
  });
}
