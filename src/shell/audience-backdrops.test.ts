import { beforeEach, expect, test, vi } from "vitest";
import { DisplaysDouble, displayDouble } from "../../tests/shell-double/displays-double";
import { AudienceBackdrops, type Backdrop } from "./audience-backdrops";
import type { Rectangle } from "./contract";
import { TypedEmitter } from "./typed-emitter";

class BackdropDouble
  extends TypedEmitter<{ readonly closeAsked: undefined; readonly focusedEmpty: undefined }>
  implements Backdrop
{
  bounds: Rectangle | null = null;
  isInFront = false;
  isOutliving = false;
  isShown = true;
  isDropped = false;
  reserved: Rectangle | null = null;

  setBounds(bounds: Rectangle): void {
    this.bounds = bounds;
  }

  setFullScreen(): void {}

  setDisplay(): void {}

  setInFront(isInFront: boolean): void {
    this.isInFront = isInFront;
  }

  focusPage(): void {}

  setOutliving(isOutliving: boolean): void {
    this.isOutliving = isOutliving;
  }

  show(): void {
    this.isShown = true;
  }

  withdraw(): void {
    this.isShown = false;
  }

  reserve(bounds: Rectangle | null): void {
    this.reserved = bounds;
  }

  drop(): void {
    this.isDropped = true;
    this.isShown = false;
  }
}

let displays: DisplaysDouble;
let backdrops: AudienceBackdrops<BackdropDouble>;
let opened: BackdropDouble[];

beforeEach(() => {
  displays = new DisplaysDouble();
  opened = [];
  backdrops = new AudienceBackdrops(displays, async () => {
    const backdrop = new BackdropDouble();
    opened.push(backdrop);
    return backdrop;
  });
});

const { bounds } = displayDouble(2);

test("a display of the audience is black when it comes back, until the operator releases it", async () => {
  const backdrop = await backdrops.take(2);
  displays.unplug(2);
  expect(backdrop.isShown).toBe(false);
  backdrops.leave(backdrop);
  displays.plugIn(displayDouble(2));
  expect(backdrop).toMatchObject({ isShown: true, isInFront: true, bounds });
  backdrops.release(2);
  expect(backdrop.isDropped).toBe(true);
});

test("the operator's only display isn't black when it comes back", async () => {
  displays.displays = [displayDouble(1)];
  const backdrop = await backdrops.take(1);
  displays.unplug(1);
  expect(backdrop.reserved).toBeNull();
  backdrops.leave(backdrop);
  displays.plugIn(displayDouble(1));
  expect(backdrop.isShown).toBe(false);
});

test("if all displays were disconnected, the audience's is black again, even if it is the first to come back", async () => {
  const backdrop = await backdrops.take(2);
  for (const id of [3, 2, 1]) displays.unplug(id);
  backdrops.leave(backdrop);
  displays.plugIn(displayDouble(2));
  expect(backdrop.isShown).toBe(false);
  // The first display in the list is the primary one.
  displays.displays = [displayDouble(1), displayDouble(2)];
  displays.emit("added", displayDouble(1));
  expect(backdrop).toMatchObject({ isShown: true, isInFront: true, bounds });
});

test("the area of an unplugged display stays black until it comes back, unless another display shows it", async () => {
  const backdrop = await backdrops.take(2);
  displays.unplug(2);
  expect(backdrop.reserved).toEqual(bounds);
  displays.change(3, { bounds });
  expect(backdrop.reserved).toBeNull();
});

test("a new window uses the backdrop of a lost one", async () => {
  const backdrop = await backdrops.take(2);
  backdrops.leave(backdrop);
  expect(await backdrops.take(2)).toBe(backdrop);
  // A request to close the backdrop is ignored while it holds a window.
  backdrop.emit("closeAsked", undefined);
  expect(backdrop.isDropped).toBe(false);
});

test("only the audience's displays stay black when the program is killed", async () => {
  const [operators, audience] = [await backdrops.take(1), await backdrops.take(2)];
  expect([operators.isOutliving, audience.isOutliving]).toEqual([false, true]);
  // Display 2 now mirrors display 1.
  displays.change(2, { bounds: displayDouble(1).bounds });
  expect(audience).toMatchObject({ isOutliving: false, isInFront: true });
  displays.change(2, { bounds });
  expect(audience).toMatchObject({ isOutliving: true, isInFront: true });
});

test("next to the operator's display, a caption is also protected at a scale of 150 %", async () => {
  // Three displays of 2560 by 1440 pixels. The operator's is in the middle.
  displays.change(3, { bounds: { x: 0, y: 0, width: 1707, height: 960 } });
  displays.change(1, { bounds: { x: 1707, y: 0, width: 1707, height: 960 } });
  displays.change(2, { bounds: { x: 3413, y: 0, width: 1707, height: 960 } });
  expect(await backdrops.take(2)).toMatchObject({ isOutliving: true, isInFront: true });
});

test("the caption stays in front after the operator's own display was unplugged, until the console is called", async () => {
  const [second, third] = [await backdrops.take(2), await backdrops.take(3)];
  // The console is on the second display, and is sent to the first, where it can be seen.
  expect(backdrops.makeWay(2)?.id).toBe(1);
  displays.unplug(1);
  expect([second.isInFront, third.isInFront]).toEqual([true, true]);
  expect(backdrops.makeWay(2)).toBeNull();
  expect([second.isInFront, third.isInFront]).toEqual([false, true]);
});

test("black leaves the console's display, also if that is mirrored, unless a window is awaited there", async () => {
  displays.change(2, { bounds: displayDouble(1).bounds });
  for (const id of [2, 3]) backdrops.leave(await backdrops.take(id));
  expect(backdrops.uncover(1, (id) => id === 2)).toBe(false);
  expect(backdrops.uncover(1, () => false)).toBe(true);
  expect(opened).toMatchObject([{ isShown: false }, { isShown: true }]);
});

test("a lost output's display is black again when it no longer mirrors the console's", async () => {
  const backdrop = await backdrops.take(2);
  backdrops.leave(backdrop);
  const mirrored = displayDouble(2, { bounds: displayDouble(1).bounds });
  displays.change(2, mirrored);
  backdrops.uncover(1, () => false);
  expect(backdrop.isShown).toBe(false);
  displays.change(2, { bounds });
  expect(backdrop).toMatchObject({ isShown: true, isInFront: true, bounds });
  // Some desktops mirror a display that was plugged in until the operator arranges it.
  displays.unplug(2);
  displays.plugIn(mirrored);
  backdrops.uncover(1, () => false);
  displays.change(2, { bounds });
  expect(backdrop).toMatchObject({ isShown: true, isInFront: true, bounds });
});

test.each([
  { name: "until a page has painted there", end: () => backdrops.painted(3) },
  { name: "until the operator closes the outputs", end: () => backdrops.release(3) },
])("black left by a killed program stays before the audience $name", ({ end }) => {
  const dropped: number[] = [];
  for (const id of [1, 3]) {
    backdrops.adopt({ bounds: displayDouble(id).bounds, drop: () => dropped.push(id) });
  }
  expect(dropped).toEqual([1]);
  end();
  expect(dropped).toEqual([1, 3]);
});

test("black left by a killed program never moves in front of the operator", async () => {
  const dropped: number[] = [];
  for (const id of [2, 3]) {
    backdrops.adopt({ bounds: displayDouble(id).bounds, drop: () => dropped.push(id) });
  }
  displays.unplug(2);
  expect(dropped).toEqual([2]);
  await vi.waitFor(() => expect(opened[0]?.reserved).toEqual(bounds));
  displays.plugIn(displayDouble(2));
  expect(opened).toMatchObject([{ isShown: true, isInFront: true, bounds }]);
  displays.unplug(2);
  // Display 3 now mirrors the operator's.
  displays.change(3, { bounds: displayDouble(1).bounds });
  expect(dropped).toEqual([2, 3]);
  backdrops.releaseAll();
  expect(opened).toMatchObject([{ isDropped: true }]);
});
