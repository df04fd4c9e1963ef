/*
 * Measures how long a window needs to validate a snapshot it receives, for an output, for a
 * console with little to list and for one with long lists. Each case warms up first, then times
 * its parses one by one, because the aim concerns the slow ones and a mean would hide them.
 */
import type { z } from "zod";
import { DodazezevSnapshotSchema } from "../../src/common/contract/controller-snapshot";
import { ProjectionOutputSnapshotSchema } from "../../src/common/contract/projection-snapshot";
import {
  cachedPackage,
  cloudPackage,
  controllerSnapshot,
  projectionSnapshot,
} from "../../tests/builders/snapshots";
import { type BenchRow, mostlyBelow } from "./bench-row";

// A tenth of a frame, because a page validates each snapshot before it draws it.
const AIM_MS = 1.6;
const WARM_UP_PARSES = 500;
/**
 * Enough for a steady 99 % figure: it is the sorted time at index 4,950, so 49 slower parses lie
 * beyond it.
 */
const MEASURED_PARSES = 5_000;

export const contractParseBench = { name: "Snapshots validated in the windows", run };

async function run(): Promise<BenchRow[]> {
  return [
    measureParse("Projection snapshot", ProjectionOutputSnapshotSchema, projectionSnapshot()),
    measureParse("Controller snapshot, 1 show", DodazezevSnapshotSchema, controllerSnapshot()),
    measureParse(
      "Controller snapshot, 100 shows in the cloud and 30 here",
      DodazezevSnapshotSchema,
      fullControllerSnapshot(),
    ),
  ];
}

/**
 * parse() throws on an invalid snapshot, so a builder that no longer fits its schema stops the
 * benchmark instead of timing a failure.
 */
function measureParse(figure: string, schema: z.ZodType, snapshot: object): BenchRow {
  // The pages' security policy forbids compiled validators, so they aren't used here either.
  const parse = () => schema.parse(snapshot, { jitless: true });
  // Repeated for each figure, since every schema and snapshot takes its own paths through the
  // validator.
  for (let count = 0; count < WARM_UP_PARSES; count += 1) parse();
  const timesMs = Array.from({ length: MEASURED_PARSES }, () => {
    const startedAt = performance.now();
    parse();
    return performance.now() - startedAt;
  });
  return mostlyBelow(figure, timesMs, AIM_MS);
}

/**
 * Replaces just the two lists and keeps the other fields, so the difference from the one-show
 * figure comes from the lists' length.
 */
function fullControllerSnapshot() {
  const snapshot = controllerSnapshot();
  const packages = Array.from({ length: 100 }, (_, index) => cloudPackage(index));
  return {
    ...snapshot,
    cachedPackages: Array.from({ length: 30 }, (_, index) => cachedPackage(index)),
    cloudPackages: { ...snapshot.cloudPackages, packages },
  };
}
