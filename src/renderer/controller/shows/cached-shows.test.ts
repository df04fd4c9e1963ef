/*
 * Checks which local copies the show list contains and which action an expired copy offers. Both
 * tables build a snapshot from a small change to a prepared show and compare the result with the
 * expected package numbers or action name.
 */
import { expect, test } from "vitest";
import { cachedPackage, uuid } from "../../../../tests/builders/snapshots";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { preparedShow, type SnapshotChange } from "../prepared-show.test-data";
import { expiredCacheRecovery, resolveCachedPackages } from "./cached-shows";

/**
 * Passed to the list function explicitly, so the result doesn't depend on the day the tests run.
 */
const now = Date.parse("2030-06-01T00:00:00Z");
const copy = (number: number, change: Partial<CachedPackageSummary> = {}) => ({
  ...cachedPackage(number),
  ...change,
});
/**
 * Expired five months before `now`. Its project is reused for copy 8 to make the two compete
 * within one project.
 */
const oldCopy = copy(7, { notAfter: "2030-01-01T00:00:00.000Z" });

test.each<{ readonly name: string; readonly change: SnapshotChange; readonly listed: readonly number[] }>([
  {
    name: "leaves out an expired copy of a show that has a ready one",
    change: { cachedPackages: [oldCopy, copy(8, { projectId: oldCopy.projectId })] },
    listed: [8],
  },
  { name: "lists an expired copy if there is no other", change: { cachedPackages: [oldCopy] }, listed: [7] },
  {
    name: "lists an expired copy of the show that is open and unlocked",
    change: {
      package: { packageId: uuid(7) },
      cachedPackages: [oldCopy, copy(8, { projectId: oldCopy.projectId })],
    },
    listed: [7, 8],
  },
  { name: "contains the open show if nothing else is listed", change: { cachedPackages: [] }, listed: [1] },
])("the show list $name", ({ change, listed }) => {
  // `toEqual` compares the order too, so `[7, 8]` would fail if the copies came out reversed.
  const shows = resolveCachedPackages(preparedShow(change), now);
  expect(shows.map(({ packageId }) => packageId)).toEqual(listed.map(uuid));
});

/**
 * The project number has to match the project of copy 7. Otherwise the lookup finds nothing and
 * the action becomes `dashboard` instead of `deployment`.
 */
const undeployed = { projectId: uuid(107), projectName: "Hamlet", updatedAt: "2030-01-01T00:00:00.000Z" };

test.each<{ readonly change: SnapshotChange; readonly recovery: string }>([
  { change: { cloudStatus: "signed_out" }, recovery: "signin" },
  { change: { cloudStatus: "connected", cloudPackages: { status: "loading" } }, recovery: "refresh" },
  {
    change: { cloudStatus: "connected", cloudPackages: { unavailableProjects: [undeployed] } },
    recovery: "deployment",
  },
  {
    change: {
      cloudStatus: "connected",
      cloudPackages: { unavailableProjects: [{ ...undeployed, projectStatus: "archived" }] },
    },
    recovery: "dashboard",
  },
])("the action for an expired copy is $recovery", ({ change, recovery }) => {
  expect(expiredCacheRecovery(oldCopy, preparedShow(change))).toBe(recovery);
});
