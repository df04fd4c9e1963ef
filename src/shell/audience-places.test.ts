/*
 * Checks when `AudiencePlaces` shows black, using doubles for displays and curtains. Each curtain
 * adds itself to the shared `black` set when raised and leaves it when dropped, so the tests
 * compare the bounds of that set after each display event. `beforeEach` renews the set and the
 * displays, so no black carries over.
 */
import { beforeEach, expect, test } from "vitest";
import { DisplaysDouble, displayDouble } from "../../tests/shell-double/displays-double";
import { AudiencePlaces, type Curtain } from "./audience-places";
import type { Rectangle } from "./contract";

let displays: DisplaysDouble;
let places: AudiencePlaces;
/** What is black now. */
let black: Set<CurtainDouble>;

class CurtainDouble implements Curtain {
  bounds: Rectangle | null = null;

  constructor(readonly press: () => void) {}

  cover(bounds: Rectangle): void {
    this.bounds = bounds;
  }

  raise(): void {
    black.add(this);
  }

  async putBehind(): Promise<void> {
    black.delete(this);
  }

  drop(): void {
    black.delete(this);
  }
}

beforeEach(() => {
  black = new Set();
  displays = new DisplaysDouble();
  places = new AudiencePlaces(displays, (onPressed) => new CurtainDouble(onPressed));
});

const area = (displayId: number) => displayDouble(displayId).bounds;
const blackAreas = () => [...black].map(({ bounds }) => bounds);

test("a display that the audience looked at is black when it comes back, until the operator has it back", () => {
  for (const displayId of [1, 2]) {
    places.darken(displayId, area(displayId));
    displays.unplug(displayId);
  }
  // Unplugging drops the curtain but remembers the display's id for its return.
  expect(blackAreas()).toEqual([]);
  displays.plugIn(displayDouble(2));
  expect(blackAreas()).toEqual([area(2)]);
  places.release(2);
  expect(blackAreas()).toEqual([]);

  // The release deleted the place, so this unplugging remembers nothing and the display returns
  // without black.
  displays.unplug(2);
  displays.plugIn(displayDouble(2));
  expect(blackAreas()).toEqual([]);
});

test("black left by a killed program stays before the audience, and not before the console", () => {
  for (const displayId of [1, 3]) {
    const left = new CurtainDouble(() => undefined);
    left.cover(area(displayId));
    // Raised before the takeover, so display 1 leaves `black` only because `takeOver` drops its
    // curtain.
    left.raise();
    places.takeOver(area(displayId), () => left);
  }
  expect(blackAreas()).toEqual([area(3)]);
  places.clear(3);
  expect(blackAreas()).toEqual([]);
});

test("a click clears the way to the console only", () => {
  for (const displayId of [1, 2]) places.darken(displayId, area(displayId));
  // Both curtains are pressed, but only display 1 is primary, so display 2 stays black.
  for (const curtain of [...black]) curtain.press();
  expect(blackAreas()).toEqual([area(2)]);
});
