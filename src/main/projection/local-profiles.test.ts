/*
 * Checks how a package with too few outputs is completed, and that a complete one is returned as
 * it is. The tests start from the same package, take its first output and first profile, and
 * compare whole lists, so order, ids and copied fields all count.
 */
import { expect, test } from "vitest";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { findOutputSettings, resolveLocalProjectionProfiles } from "./local-profiles";

const { profiles } = showPackageDocuments();
const [main] = profiles.outputs;
const [stalls] = profiles.profiles;
if (!main || !stalls) throw new Error("The package has no output.");

test("missing outputs get the look and language of the main one, with a profile id of their own", () => {
  const taken = { ...stalls, preset: { ...stalls.preset, id: "dodazezev-local-screen-b" } };
  const local = resolveLocalProjectionProfiles({
    ...profiles,
    profiles: [taken, stalls],
    outputs: [{ ...main, expectedDisplayId: "7" }],
  });

  // The display "7" stays with the given output, and the added ones have none. The id for screen-b
  // was taken, so it got "-local" at the end.
  expect(local.outputs).toEqual([
    { ...main, expectedDisplayId: "7" },
    { ...main, outputId: "screen-b", profileId: "dodazezev-local-screen-b-local" },
    { ...main, outputId: "screen-c", profileId: "dodazezev-local-screen-c" },
  ]);
  expect(findOutputSettings(local, "screen-b")).toEqual({
    preset: { ...stalls.preset, id: "dodazezev-local-screen-b-local", language: main.language },
    setup: stalls.setup,
  });
});

test("the outputs of a complete package keep their order, and added ones are sorted", () => {
  const outputs = (["screen-b", "main", "screen-c"] as const).map((outputId) => ({ ...main, outputId }));
  const idsOf = (given: typeof outputs) =>
    resolveLocalProjectionProfiles({ ...profiles, outputs: given }).outputs.map(({ outputId }) => outputId);
  expect(idsOf(outputs)).toEqual(["screen-b", "main", "screen-c"]);
  // Only this call adds an output, so only here is the list sorted.
  expect(idsOf(outputs.slice(0, 2))).toEqual(["main", "screen-b", "screen-c"]);
});
