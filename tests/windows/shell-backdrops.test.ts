/*
 * Checks that windows keep their place, visibility and focus while the desktop, other programs and
 * the display layout change around them. Tests cause an event with tools such as `xrandr`,
 * `wmctrl` and `xdotool`, then compare two pixels per display until they have stayed right for a
 * while. The tests in the group share one full-screen caption on the second display, and the whole
 * file shares one console, so each test has to restore what it changes. The tests after the group
 * open their own projections, and the last ones also plug and unplug displays.
 */
import { spawn } from "node:child_process";
import { isDeepStrictEqual } from "node:util";
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from "vitest";
import type { ShellWindow } from "../../src/shell/contract";
import { XServer } from "../../src/shell/x11/x-server";
import { desktop } from "../desktop/own-desktop";
import { openScreen, watchColors } from "../desktop/screen";
import { next, openShell, run } from "./open-shell";

// Actions of the desktop and of other programs while the audience reads a caption, which is a teal page here.

const [CAPTION, CONSOLE, DESKTOP, UNMANAGED] = ["#008080", "#800000", "#ffffff", "#ffff00"];

const { shell, openWindow, openProjection } = await openShell();
const screen = await openScreen();
afterAll(screen.close);
await run("xsetroot", ["-solid", DESKTOP]);

const console = await openWindow({ bounds: { x: 100, y: 100, width: 800, height: 600 } });
// Gives the console a colour of its own, because the caption's page is teal and the two have to be
// told apart by one pixel.
await console.page.evaluate(`document.body.bgColor = "${CONSOLE}"`);

/** How long the colours must stay right. */
const STEADY_MS = 400;

/**
 * Waits until the colours in the middle of a display and in its corner, which only a full-screen window covers, stay
 * right. The desktop and the program may still be reacting to an event when they are right for the first time.
 */
async function expectColors(label: string, colors: readonly [middle: string, corner: string]): Promise<void> {
  let rightSince: number | null = null;
  const look = async () => {
    // Looked up again for each sample, because the display may move or disappear while this
    // function waits.
    const x = shell.displays.list().find((display) => display.label === label)?.bounds.x ?? -1;
    // The middle point is inside the console and inside a projection of 1600 by 900 at 160, 90.
    // The corner is outside both, so it shows the caption only in full screen.
    const seen = [await screen.colorAt(x + 600, 450), await screen.colorAt(x + 1900, 1060)];
    // The reset has to come before the comparison below, which throws on a wrong colour and ends
    // this look.
    if (!isDeepStrictEqual(seen, colors)) rightSince = null;
    expect(seen).toEqual(colors);
    rightSince ??= performance.now();
    // Throws until the colours have been right for long enough, which makes `waitFor` look again.
    // If they are right at 0 ms, wrong at 300 and right again at 350, the wait ends only after
    // 750.
    expect(performance.now() - rightSince).toBeGreaterThan(STEADY_MS);
  };
  await vi.waitFor(look, { timeout: 10_000, interval: 10 });
}

const activeWindow = async () => (await run("xdotool", ["getactivewindow", "getwindowname"])).stdout.trim();

/**
 * The position in the list is the number of the output: "0x0", "off" puts DUMMY0 at the origin and
 * switches DUMMY1 off. Outputs beyond the end of the list aren't mentioned in the command.
 */
const layOut = (...places: readonly string[]) =>
  run(
    "xrandr",
    places.flatMap((place, display) => [
      ...["--output", `DUMMY${display}`],
      ...(place === "off" ? ["--off"] : ["--mode", "1920x1080", "--pos", place]),
    ]),
  );
const SIDE_BY_SIDE = ["0x0", "1920x0"] as const;

/** Opens a window of another program with the keyboard focus, in front of the audience. */
async function openOtherProgram(): Promise<string> {
  const text = ["--info", "--title=Stranger", "--text=Over everything"];
  const otherProgram = spawn("zenity", text, { stdio: "ignore" });
  onTestFinished(() => void otherProgram.kill());
  const search = async () => {
    // The window of the previous test may still be closing.
    const own = ["--all", "--pid", `${otherProgram.pid}`, "--name", "^Stranger$"];
    const { stdout } = await run("xdotool", ["search", "--onlyvisible", ...own]);
    return stdout.trim();
  };
  const id = await vi.waitFor(search, { timeout: 10_000 });
  // The window's corner is at 2420, 400, so it covers the middle point that `expectColors` reads
  // on the second display, 2520, 450.
  await run("xdotool", ["windowmove", "--sync", id, String(1920 + 500), "400"]);
  await run("xdotool", ["windowactivate", "--sync", id]);
  return id;
}

/** Opens a window that the window manager doesn't know, such as a notification or a screen lock. */
async function openUnmanagedWindow() {
  const server = await XServer.connect();
  onTestFinished(() => server.close());
  const { client, root } = server;
  // The pixel value is opaque yellow, the same as `UNMANAGED`. With `overrideRedirect`, the X
  // server shows the window without asking the window manager.
  const look = { backgroundPixel: 0xffffff00, overrideRedirect: 1 };
  const id = client.AllocID();
  // Covers x from 2420 to 2720 and y from 400 to 500, and so the middle point but not the corner.
  client.CreateWindow(id, root, 1920 + 500, 400, 300, 100, 0, 0, 0, 0, look);
  client.MapWindow(id);
  // Stack mode 0 means "above" in the X protocol, so the window goes in front of its siblings.
  const raise = () => client.ConfigureWindow(id, { stackMode: 0 });
  // Mapping a window again doesn't change its place in the stack. Raising it while it is hidden
  // makes it reappear in front.
  const reopen = () => {
    client.UnmapWindow(id);
    raise();
    client.MapWindow(id);
  };
  return { raise, reopen };
}

describe("a caption on a separate display stays visible to the audience despite", () => {
  let projection: ShellWindow;
  // The returned function runs after the last test of the group. Until then the tests share this
  // caption, so each has to leave it in full screen on DUMMY1.
  beforeAll(async () => {
    projection = await openProjection(1920);
    return () => projection.close();
  });

  test.each<{ name: string; happens: () => Promise<unknown>; ends?: () => Promise<unknown> }>([
    { name: "a window of another program", happens: openOtherProgram },
    {
      name: "another program's window that fills the display",
      // Full screen is requested from the window manager, so the other program competes with the
      // caption for the whole display.
      happens: async () => run("wmctrl", ["-i", "-r", await openOtherProgram(), "-b", "add,fullscreen"]),
    },
    { name: "a notification that the window manager doesn't know", happens: openUnmanagedWindow },
    {
      name: "a second notification in the same window, over another program that fills the display",
      happens: async () => {
        await run("wmctrl", ["-i", "-r", await openOtherProgram(), "-b", "add,fullscreen"]);
        const notification = await openUnmanagedWindow();
        // The caption has to be back in front of the first notification. Otherwise the reopening
        // would not test a second reaction.
        await expectColors("DUMMY1", [CAPTION, CAPTION]);
        notification.reopen();
      },
    },
    {
      name: "a change of the workspace",
      happens: () => run("wmctrl", ["-s", "1"]),
      ends: () => run("wmctrl", ["-s", "0"]),
    },
    {
      name: "a request to show the bare desktop",
      happens: () => run("wmctrl", ["-k", "on"]),
      ends: () => run("wmctrl", ["-k", "off"]),
    },
    {
      name: "a console that is called while the bare desktop is shown",
      happens: () => run("wmctrl", ["-k", "on"]),
      // Calling the console replaces the request to switch the bare desktop off, so this case ends
      // that mode in another way.
      ends: () => run("wmctrl", ["-a", "Console"]),
    },
    {
      name: "a display that is disconnected for a moment",
      // The display returns as soon as the first command has finished, so the program may have to
      // handle the return while still reacting to the loss.
      happens: () => layOut("0x0", "off").then(() => layOut(...SIDE_BY_SIDE)),
    },
    {
      name: "an unplugged operator's display",
      happens: () => layOut("off", "1920x0"),
      ends: () => layOut(...SIDE_BY_SIDE),
    },
  ])("$name", async ({ happens, ends }) => {
    await happens();
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
    if (!ends) return;
    await ends();
    // Undoing the event is a change of its own, which could also hide the caption.
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
  });

  test("a screen lock stays visible once it has returned to the front", async () => {
    const screenLock = await openUnmanagedWindow();
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
    // The caption has already come in front of this window once. After it is raised again, the
    // caption must give way, and the corner stays teal because the window is small.
    screenLock.raise();
    await expectColors("DUMMY1", [UNMANAGED, CAPTION]);
  });

  test("after its display was disconnected for a moment, a caption is on every workspace again", async () => {
    await layOut("0x0", "off");
    // Time for the window manager to forget the window.
    await new Promise((resolve) => setTimeout(resolve, 600));
    await layOut(...SIDE_BY_SIDE);
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
    // Watching starts before the first switch, so that a brief disappearance during the change is
    // recorded too, not just the final state.
    const seenColors = watchColors(screen, [[1920 + 600, 450]]);
    for (const workspace of ["1", "0"]) {
      await run("wmctrl", ["-s", workspace]);
      await new Promise((resolve) => setTimeout(resolve, 400));
    }
    await seenColors.stop();
    expect(seenColors.take()).toEqual([CAPTION]);
  });

  test("after its display was mirrored for a moment, a caption returns there and stays in full screen", async () => {
    const left = vi.fn();
    // `on` returns the function that removes the listener, which keeps this mock from outliving
    // the test.
    onTestFinished(projection.on("fullScreenLeft", left));
    // Both displays now show the same area, so the caption also covers the console on DUMMY0.
    await layOut("0x0", "0x0");
    await expectColors("DUMMY0", [CAPTION, CAPTION]);
    await layOut(...SIDE_BY_SIDE);
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
    await expectColors("DUMMY0", [CONSOLE, DESKTOP]);
    expect(left).not.toHaveBeenCalled();
  });

  test("the console keeps the keyboard focus when the caption's display changes its resolution", async () => {
    console.focus();
    await vi.waitFor(async () => expect(await activeWindow()).toBe("Console"));
    // Openbox doesn't move the focus every time.
    for (const mode of ["1024x768", "1920x1080", "1024x768", "1920x1080"]) {
      await run("xrandr", ["--output", "DUMMY1", "--mode", mode]);
      // The focus is right at first, so an immediate check would pass before the desktop has had
      // time to move it.
      await new Promise((resolve) => setTimeout(resolve, 1_000));
      // A busy desktop may just be moving the focus.
      await vi.waitFor(async () => expect(await activeWindow()).toBe("Console"), { timeout: 5_000 });
    }
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
  });

  test("when the caption's display becomes the operator's, the console comes to the front", async () => {
    // The first layout swaps the displays, and the second puts them back for the next test.
    for (const places of [["1920x0", "0x0"], SIDE_BY_SIDE]) {
      await layOut(...places);
      await expectColors("DUMMY1", [CAPTION, CAPTION]);
      await expectColors("DUMMY0", [CONSOLE, DESKTOP]);
    }
  });

  test("a window that is not in full screen returns to its position on its display", async () => {
    projection.setFullScreen(false);
    await expectColors("DUMMY1", [CAPTION, DESKTOP]);
    // Read only after the colours have been steady, so that these are the final bounds and not
    // those of a window still being placed.
    const { bounds } = projection;
    await layOut("0x0", "off");
    await layOut(...SIDE_BY_SIDE);
    await vi.waitFor(() => expect(projection.bounds).toEqual(bounds), { timeout: 5_000 });
    await expectColors("DUMMY1", [CAPTION, DESKTOP]);
    // The same comparison again after the steady period, because the desktop could move the window
    // once more after the first match.
    expect(projection.bounds).toEqual(bounds);
    projection.setFullScreen(true);
    await expectColors("DUMMY1", [CAPTION, CAPTION]);
  });

  test("after a refused close request, the console keeps the keyboard focus", async () => {
    console.focus();
    let refused = 0;
    const stop = console.on("closeRequested", (request) => {
      refused += 1;
      request.refuse();
      console.show();
      console.focus();
    });
    // Repeats the request, because the focus could be lost after a later refusal even if the first
    // one goes well.
    for (const count of [1, 2, 3]) {
      await vi.waitFor(async () => expect(await activeWindow()).toBe("Console"));
      await run("xdotool", ["key", "alt+F4"]);
      // A late request would close the console during the next test.
      await vi.waitFor(() => expect(refused).toBe(count), { timeout: 5_000 });
      await new Promise((resolve) => setTimeout(resolve, 200));
    }
    expect(await activeWindow()).toBe("Console");
    // The projection is checked as well: a request sent while the focus was in the wrong place
    // would have closed the caption.
    expect([console.isDestroyed, projection.isDestroyed]).toEqual([false, false]);
    stop();
  });
});

test("a caption can be closed through the desktop, and leaves no black", async () => {
  const projection = await openProjection(1920);
  await expectColors("DUMMY1", [CAPTION, CAPTION]);
  projection.focus();
  await vi.waitFor(async () => expect(await activeWindow()).toBe("Projection"));
  await run("xdotool", ["key", "alt+F4"]);
  // The bare desktop is expected here. Closing on request differs from losing a window, which
  // would leave black for the audience.
  await expectColors("DUMMY1", [DESKTOP, DESKTOP]);
  expect([projection.isDestroyed, console.isDestroyed]).toEqual([true, false]);
});

test("a window that the user has moved returns to its display if the new one is refused", async () => {
  const projection = await openProjection(1920);
  await expectColors("DUMMY1", [CAPTION, CAPTION]);
  projection.setFullScreen(false);
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  const asked = new Promise<void>((resolve) => {
    projection.on("displayChanged", ({ refuse }) => {
      refuse();
      resolve();
    });
  });
  // The numbers are gravity, x, y, width and height, and -1 keeps a size. The window therefore
  // goes to 160, 90 on DUMMY0, in front of the console.
  await run("wmctrl", ["-r", "Projection", "-e", "0,160,90,-1,-1"]);
  await asked;
  // It would stay in front of the console there.
  await expectColors("DUMMY0", [CONSOLE, DESKTOP]);
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  projection.close();
});

test("a window that was beyond the edge when the displays changed can be moved by the user again", async () => {
  const projection = await openProjection(0);
  projection.setFullScreen(false);
  await expectColors("DUMMY0", [CAPTION, DESKTOP]);
  // The window is 1600 pixels wide, so at x -1100 only its right 500 pixels remain on the display.
  await run("wmctrl", ["-r", "Projection", "-e", "0,-1100,90,-1,-1"]);
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  await layOut("0x0", "off");
  await layOut(...SIDE_BY_SIDE);
  // By this time, the desktop has moved all windows.
  await new Promise((resolve) => setTimeout(resolve, 4_000));
  const moved = new Promise((resolve) => projection.on("displayChanged", resolve));
  // 2080 is 1920 + 160, the window's usual offset on the second display. The event must arrive
  // although the layout has changed since the previous move.
  await run("wmctrl", ["-r", "Projection", "-e", "0,2080,90,-1,-1"]);
  await moved;
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  projection.close();
});

test("the console in full screen can be used again after it was minimised", async () => {
  console.setFullScreen(true);
  await expectColors("DUMMY0", [CONSOLE, CONSOLE]);
  await run("xdotool", ["search", "--name", "^Console$", "windowminimize"]);
  await expectColors("DUMMY0", [DESKTOP, DESKTOP]);
  console.focus();
  await expectColors("DUMMY0", [CONSOLE, CONSOLE]);
  // The page remembers the last key, which shows that the console gets input again and isn't
  // merely visible.
  await console.page.evaluate(`addEventListener("keydown", ({ key }) => { globalThis.pressed = key; })`);
  await run("xdotool", ["key", "7"]);
  await vi.waitFor(async () => expect(await console.page.evaluate("globalThis.pressed")).toBe("7"));
  console.setFullScreen(false);
  await expectColors("DUMMY0", [CONSOLE, DESKTOP]);
});

test("an overloaded desktop that moves a window long after the displays have changed isn't taken for the user", async () => {
  const projection = await openProjection(1920);
  await expectColors("DUMMY1", [CAPTION, CAPTION]);
  projection.setFullScreen(false);
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  // Looks for openbox among the children of the test process, so a window manager of another
  // desktop isn't stopped by mistake.
  const windowManager = Number((await run("pgrep", ["-P", `${process.pid}`, "openbox"])).stdout);
  process.kill(windowManager, "SIGSTOP");
  // A stopped window manager would block the later tests, so it is resumed even if this test fails
  // early.
  onTestFinished(() => void process.kill(windowManager, "SIGCONT"));
  await layOut("0x0", "0x0");
  await layOut(...SIDE_BY_SIDE);
  // Openbox is stopped, so this request waits with the layout changes. When openbox resumes, the
  // window moves to DUMMY0 long after the displays changed.
  await run("wmctrl", ["-r", "Projection", "-e", "0,160,90,-1,-1"]);
  await new Promise((resolve) => setTimeout(resolve, 3_000));
  // Attached before openbox resumes, so that it is stopped again at the first move, with the rest
  // of its work still pending.
  const hangsAgain = next(projection, "moved").then(() => process.kill(windowManager, "SIGSTOP"));
  process.kill(windowManager, "SIGCONT");
  await hangsAgain;
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  process.kill(windowManager, "SIGCONT");
  // By this time, a move by the user would have been saved.
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  // DUMMY1 is right because the late move was not the user's. Had it been taken for one, the
  // window would now belong to DUMMY0.
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  projection.close();
});

test("a window belongs to the display that the user has chosen, not to the desktop's choice", async () => {
  const projection = await openProjection(0);
  const displays: number[] = [];
  projection.on("displayChanged", ({ displayId }) => displays.push(displayId));
  await expectColors("DUMMY0", [CAPTION, CAPTION]);
  projection.setFullScreen(false);
  await expectColors("DUMMY0", [CAPTION, DESKTOP]);
  await run("wmctrl", ["-r", "Projection", "-e", "0,2080,90,-1,-1"]);
  // Enters full screen immediately after the move. The new position must not be lost.
  await vi.waitFor(() => expect(projection.bounds.x).toBe(2080));
  projection.setFullScreen(true);
  await expectColors("DUMMY1", [CAPTION, CAPTION]);
  projection.setFullScreen(false);
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  const [there] = shell.displays.list().filter(({ label }) => label === "DUMMY1");
  // One entry for one move by the user. Entering and leaving full screen afterwards must not
  // report the display again.
  expect(displays).toEqual([there?.id]);

  await layOut("0x0", "off");
  // By this time, a move by the user would have been saved.
  await new Promise((resolve) => setTimeout(resolve, 1_200));
  await layOut(...SIDE_BY_SIDE);
  await expectColors("DUMMY1", [CAPTION, DESKTOP]);
  // Still the same single entry, so the moves caused by losing and regaining the display weren't
  // reported as the user's choice.
  expect(displays).toHaveLength(1);
  projection.close();
  await expectColors("DUMMY1", [DESKTOP, DESKTOP]);
});

test("the user can resize a window by its edges, and the aspect ratio stays the same", async () => {
  const projection = await openProjection(0);
  projection.setAspectRatio(16 / 9);
  await expectColors("DUMMY0", [CAPTION, CAPTION]);
  const drag = async (from: readonly [number, number], to: readonly [number, number]) => {
    // Presses the button at the start point and releases it at the end point. The short sleep lets
    // the desktop notice the pointer's new position before the button changes.
    for (const [[x, y], button] of [[from, "mousedown"] as const, [to, "mouseup"] as const]) {
      await run("xdotool", ["mousemove", `${x}`, `${y}`, "sleep", "0.1", button, "1"]);
    }
  };
  // The window is still in full screen, so dragging its corner must have no effect. The bounds
  // below show that the size for leaving full screen is unchanged too.
  await drag([1919, 1079], [1500, 800]);
  projection.setFullScreen(false);
  await expectColors("DUMMY0", [CAPTION, DESKTOP]);
  expect(projection.bounds).toEqual({ x: 160, y: 90, width: 1600, height: 900 });

  // The window ends at 1760, 990, so this grabs its lower right corner. Moving it by 160 and 90
  // pixels makes 1600 by 900 into 1440 by 810.
  await drag([1758, 988], [1598, 898]);
  await vi.waitFor(() => expect(projection.bounds).toEqual({ x: 160, y: 90, width: 1440, height: 810 }));
  // Grabs the left edge and moves it 160 pixels to the right, so the width falls from 1440 to
  // 1280. The height follows the ratio, 1280 × 9 / 16 = 720, while the right and top edges stay.
  await drag([161, 500], [321, 500]);
  await vi.waitFor(() => expect(projection.bounds).toEqual({ x: 320, y: 90, width: 1280, height: 720 }));
  projection.close();
});

test("a console whose display was unplugged is moved into sight, and returns with its display", async () => {
  // Earlier tests leave the third display where the second one is.
  await desktop.plugIn(2);
  const place = console.bounds;
  // At x 2420 the console covers the middle point of the second display but not its corner.
  console.setBounds({ ...place, x: 1920 + 500 });
  await expectColors("DUMMY1", [CONSOLE, DESKTOP]);
  const seesConsole = async () => {
    const { x, y, width, height } = console.bounds;
    // The window must lie within one display from left to right. One that straddles two displays
    // doesn't count as in sight.
    const isOnDisplay = shell.displays
      .list()
      .some(({ bounds }) => x >= bounds.x && x + width <= bounds.x + bounds.width);
    expect(isOnDisplay).toBe(true);
    expect(await screen.colorAt(x + width / 2, y + height / 2)).toBe(CONSOLE);
  };
  await desktop.unplug(1);
  await vi.waitFor(seesConsole, { timeout: 10_000 });
  await desktop.plugIn(1);
  await expectColors("DUMMY1", [CONSOLE, DESKTOP]);

  // The desktop only moves a minimised window when it is called, long after the displays have changed.
  await run("xdotool", ["search", "--name", "^Console$", "windowminimize"]);
  await desktop.unplug(1);
  await new Promise((resolve) => setTimeout(resolve, 3_000));
  console.focus();
  await vi.waitFor(seesConsole, { timeout: 10_000 });
  // By this time, a move by the user would have been saved.
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  await desktop.plugIn(1);
  await expectColors("DUMMY1", [CONSOLE, DESKTOP]);

  console.setFullScreen(true);
  await expectColors("DUMMY1", [CONSOLE, CONSOLE]);
  await desktop.unplug(1);
  await expectColors("DUMMY0", [CONSOLE, CONSOLE]);
  await new Promise((resolve) => setTimeout(resolve, 3_000));
  console.setFullScreen(false);
  // Full screen must not replace the remembered size: after leaving it on another display, the
  // console has its earlier width again.
  await vi.waitFor(() => expect(console.bounds.width).toBe(place.width));
  await vi.waitFor(seesConsole, { timeout: 10_000 });
  await desktop.plugIn(1);
  await expectColors("DUMMY1", [CONSOLE, DESKTOP]);

  // The third display, which may show a caption, takes the place of the second one.
  await layOut("0x0", "off", "1920x0");
  await expectColors("DUMMY0", [CONSOLE, DESKTOP]);
  // DUMMY1 is back in its old place and DUMMY2 moves to its right, so the console has to follow
  // its own display.
  await layOut("0x0", "1920x0", "3840x0");
  await expectColors("DUMMY1", [CONSOLE, DESKTOP]);
  console.setBounds(place);
});

test("a window that replaces a lost one opens in its place, or returns there with the display", async () => {
  await desktop.plugIn(2);
  const place = { x: 3840 + 500, y: 300, width: 700, height: 500 };
  const lost = await openWindow({ title: "Lost", bounds: place });
  await desktop.unplug(2);
  await vi.waitFor(() => expect(lost.bounds.x).toBeLessThan(3840), { timeout: 10_000 });
  lost.destroy();
  // `place` is read after the window was destroyed. It has to stand for the original position, as
  // the window's bounds had already moved to another display. The local `next` hides the imported
  // helper of that name in this test.
  const next = await openWindow({ title: "Next", place: lost.place });
  onTestFinished(() => next.destroy());
  await vi.waitFor(() => expect(next.bounds.x).toBeLessThan(3840), { timeout: 10_000 });
  await desktop.plugIn(2);
  await vi.waitFor(() => expect(next.bounds).toMatchObject(place), { timeout: 10_000 });
});

test("on a single display, the operator can switch between console and caption", async () => {
  await desktop.unplug(2);
  await desktop.unplug(1);
  const projection = await openProjection(0);
  await expectColors("DUMMY0", [CAPTION, CAPTION]);
  // The second round starts from the state that the first has left behind, so a switch that works
  // only once is noticed.
  for (const _ of [1, 2]) {
    console.focus();
    // The console is in front in the middle, while the corner still shows the full-screen caption
    // behind it.
    await expectColors("DUMMY0", [CONSOLE, CAPTION]);
    await run("xdotool", ["key", "alt+Tab"]);
    await expectColors("DUMMY0", [CAPTION, CAPTION]);
    expect(await activeWindow()).toBe("Projection");
    await run("xdotool", ["key", "alt+Tab"]);
    await expectColors("DUMMY0", [CONSOLE, CAPTION]);
    projection.focus();
    await expectColors("DUMMY0", [CAPTION, CAPTION]);
    // Ends with full screen, which the next round and its corner colours rely on.
    for (const isFullScreen of [false, true]) {
      projection.setFullScreen(isFullScreen);
      await expectColors("DUMMY0", [CAPTION, isFullScreen ? CAPTION : DESKTOP]);
    }
  }
  projection.close();
  await expectColors("DUMMY0", [CONSOLE, DESKTOP]);
});
