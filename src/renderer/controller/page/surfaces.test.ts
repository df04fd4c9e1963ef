/*
 * Checks which surface follows from a snapshot, the surface selected before and whether the
 * operator chose it. The rows share four snapshots that are built once, and each row calls
 * `chooseSurface` a single time.
 */
import { expect, test } from "vitest";
import { liveAt, preparedShow } from "../prepared-show.test-data";
import { chooseSurface, type Surface } from "./surfaces";

/**
 * `preparedShow` already has the access "offline_resume", so `resumed` needs no change and
 * `locked` differs from it in the access alone.
 */
const locked = preparedShow({ dozAccess: "locked" });
const resumed = preparedShow();
const live = liveAt(0);
/**
 * A null replaces the whole package instead of being merged into it.
 */
const noShow = preparedShow({ package: null, phase: "no_package" });

test.each<{
  readonly name: string;
  readonly snapshot: typeof live;
  readonly from: Surface;
  readonly isChosen?: boolean;
  readonly to: Surface;
}>([
  { name: "a live show opens the console", snapshot: live, from: "bootstrap", to: "console" },
  {
    name: "the operator can return to the show list during a live show",
    snapshot: live,
    from: "bootstrap",
    isChosen: true,
    to: "bootstrap",
  },
  { name: "the settings stay open during a live show", snapshot: live, from: "settings", to: "settings" },
  { name: "the QLab page stays open during a live show", snapshot: live, from: "qlab", to: "qlab" },
  { name: "a resumed show opens the console", snapshot: resumed, from: "bootstrap", to: "console" },
  {
    name: "a resumed show opens the console only once",
    snapshot: resumed,
    from: "bootstrap",
    isChosen: true,
    to: "bootstrap",
  },
  { name: "a locked show stays in the list", snapshot: locked, from: "bootstrap", to: "bootstrap" },
  { name: "without a show, there is only the list", snapshot: noShow, from: "console", to: "bootstrap" },
])("$name", ({ snapshot, from, isChosen = false, to }) => {
  // `isChosen` is false unless a row sets it, as it is before the operator has chosen a surface.
  const selection = { selectedSurface: from, surfaceSelectionExplicit: isChosen };
  expect(chooseSurface(snapshot, selection)).toBe(to);
});
