/*
 * Runs `applyQuickEdit` on a table of toolbar edits, each with the values before and after it. The
 * rows name only the fields that matter, and the rest comes from the default settings. As the
 * whole result is compared, a change to any other field fails the test too.
 */
import { DEFAULT_PROJECTION_SETUP_STATE } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";
import { expect, test } from "vitest";
import { applyQuickEdit, type QuickEdit } from "./quick-edit";

/**
 * The two sizes differ, so that a row shows which one was used. One step up from automatic mode
 * gives 58 + 1 = 59, not 64 + 1, and ignores the stored 30.
 */
const sizes = { automaticPx: 64, shownPx: 58 };

// Offsets are rounded to a step of 2, and halves go up, also below zero: 37 / 2 = 18.5 becomes 19
// and gives 38, but -37 / 2 = -18.5 becomes -18 and gives -36.
test.each<{
  edit: QuickEdit;
  from?: Partial<ProjectionPreset & ProjectionSetup>;
  to: Partial<ProjectionPreset & ProjectionSetup>;
}>([
  {
    edit: { type: "change_font_size", delta: 1 },
    from: { fontSizeMode: "auto", fontSizePx: 30 },
    to: { fontSizeMode: "manual", fontSizePx: 59 },
  },
  {
    edit: { type: "change_font_size", delta: -1 },
    from: { fontSizeMode: "manual", fontSizePx: 18 },
    to: { fontSizeMode: "manual", fontSizePx: 18 },
  },
  {
    edit: { type: "auto_font_size" },
    from: { fontSizeMode: "auto", fontSizePx: 30 },
    to: { fontSizeMode: "manual", fontSizePx: 58 },
  },
  {
    edit: { type: "auto_font_size" },
    from: { fontSizeMode: "manual", fontSizePx: 30 },
    to: { fontSizeMode: "auto", fontSizePx: 64 },
  },
  { edit: { type: "set_vertical_offset", value: 37 }, to: { offsetYPercent: 38 } },
  { edit: { type: "set_vertical_offset", value: -37 }, to: { offsetYPercent: -36 } },
  { edit: { type: "set_vertical_offset", value: -3 }, to: { offsetYPercent: -2 } },
  { edit: { type: "nudge_vertical", delta: 2 }, from: { offsetYPercent: 99 }, to: { offsetYPercent: 100 } },
  { edit: { type: "nudge_horizontal", delta: -2 }, from: { offsetXPercent: 1 }, to: { offsetXPercent: -1 } },
  {
    edit: { type: "reset_offsets" },
    from: { offsetXPercent: 4, offsetYPercent: -6 },
    to: { offsetXPercent: 0, offsetYPercent: 0 },
  },
  { edit: { type: "set_text_color", color: "#FFE0A0" }, to: { textColor: "#ffe0a0" } },
])("$edit from $from gives $to", ({ edit, from, to }) => {
  const preset = { ...DEFAULT_PROJECTION_PRESET, ...pick(DEFAULT_PROJECTION_PRESET, from) };
  const setup = { ...DEFAULT_PROJECTION_SETUP_STATE, ...pick(DEFAULT_PROJECTION_SETUP_STATE, from) };
  expect(applyQuickEdit({ preset, setup }, edit, () => sizes)).toEqual({
    preset: { ...preset, ...pick(preset, to) },
    setup: { ...setup, ...pick(setup, to) },
  });
});

/**
 * Rows mix fields of the preset and the setup. This keeps those that `of` has, so that each change
 * reaches the right object. Without changes the result is empty.
 */
function pick<Fields extends object>(of: Fields, changes: object = {}): Partial<Fields> {
  return Object.fromEntries(Object.entries(changes).filter(([field]) => field in of)) as Partial<Fields>;
}
