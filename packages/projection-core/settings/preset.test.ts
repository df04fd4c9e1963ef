import { expect, test } from "vitest";
import { DEFAULT_PROJECTION_PRESET, normalizeProjectionPreset } from "./preset";
import type { ProjectionPreset } from "./preset-schema";

test.each([null, "preset", 7, [], {}, { maxLines: "4", shadow: 1, fontWeight: "700", outputProfile: " " }])(
  "uses the defaults without reporting issues for %j",
  (input) => {
    expect(normalizeProjectionPreset(input)).toStrictEqual({ preset: DEFAULT_PROJECTION_PRESET, issues: [] });
  },
);

type Case = {
  readonly input: Readonly<Record<string, unknown>>;
  readonly becomes?: Partial<ProjectionPreset>;
  readonly issues?: readonly string[];
};

test.each<Case>([
  { input: { fontSizePx: 140, lineHeight: 1.8 }, becomes: { fontSizePx: 140, lineHeight: 1.8 } },
  {
    input: { fontSizePx: 200 },
    becomes: { fontSizePx: 140 },
    issues: ["fontSizePx must be between 18 and 140."],
  },
  {
    input: { lineHeight: 2 },
    becomes: { lineHeight: 1.8 },
    issues: ["lineHeight must be between 1 and 1.8."],
  },
  { input: { maxLines: 2.5 }, becomes: { maxLines: 3 } },
  { input: { maxLines: 0.4 }, becomes: { maxLines: 1 }, issues: ["maxLines must be between 1 and 50."] },
  { input: { textColor: " #BDE7FF " }, becomes: { textColor: "#bde7ff" } },
  { input: { textColor: "#fff" }, issues: ["textColor must be a 6-digit hex color."] },
  {
    input: { verticalAnchor: " top ", name: " Stalls " },
    becomes: { verticalAnchor: "top", name: "Stalls" },
  },
  { input: { verticalAnchor: "center" }, issues: ["verticalAnchor is unsupported."] },
  {
    input: { fontSizePx: 10, fontWeight: 650, outputProfile: "21:9" },
    becomes: { fontSizePx: 18 },
    issues: [
      "outputProfile is unsupported.",
      "fontWeight is unsupported.",
      "fontSizePx must be between 18 and 140.",
    ],
  },
])("normalizes $input", ({ input, becomes = {}, issues = [] }) => {
  expect(normalizeProjectionPreset(input)).toEqual({
    preset: { ...DEFAULT_PROJECTION_PRESET, ...becomes },
    issues,
  });
});
