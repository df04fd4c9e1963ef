import { expect, test } from "vitest";
import { DEFAULT_PROJECTION_SETUP_STATE } from "./output-setup";
import { DEFAULT_PROJECTION_PRESET } from "./preset";
import { ProjectionPresetSchema } from "./preset-schema";
import { ProjectionSetupSchema } from "./setup-schema";

test.each<[change: Record<string, unknown>, isAccepted: boolean]>([
  [{ fontSizePx: 18 }, true],
  [{ fontSizePx: 57.5 }, true],
  [{ fontSizePx: 140.5 }, false],
  [{ fontWeight: 450 }, false],
  [{ fontWeight: "600" }, false],
  [{ lineHeight: 1.81 }, false],
  [{ textColor: "#FFFFFF" }, true],
  [{ textColor: "#fff" }, false],
  [{ textColor: "#ffffff\n" }, false],
  [{ name: "  " }, false],
  [{ maxLines: 2.5 }, false],
  [{ id: undefined }, false],
  [{ extra: 1 }, false],
])("a preset with %j is accepted: %j", (change, isAccepted) => {
  const preset = { ...DEFAULT_PROJECTION_PRESET, ...change };
  expect(ProjectionPresetSchema.safeParse(preset).success).toBe(isAccepted);
});

test.each<[change: Record<string, unknown>, isAccepted: boolean]>([
  [{ customScreenWidth: "" }, true],
  [{ customScreenWidth: "1920" }, true],
  [{ customScreenWidth: "-1" }, false],
  [{ customScreenWidth: "1".repeat(17) }, false],
  [{ customScreenWidth: 1920 }, false],
  [{ screenCount: 2 }, false],
  [{ offsetXPercent: -100.5 }, false],
  [{ secondaryLanguage: "x".repeat(35) }, true],
  [{ secondaryLanguage: "x".repeat(36) }, false],
  [{ shadowMode: undefined }, false],
])("a setup with %j is accepted: %j", (change, isAccepted) => {
  const setup = { ...DEFAULT_PROJECTION_SETUP_STATE, ...change };
  expect(ProjectionSetupSchema.safeParse(setup).success).toBe(isAccepted);
});

test("removes the spaces around a preset's id", () => {
  expect(ProjectionPresetSchema.parse({ ...DEFAULT_PROJECTION_PRESET, id: " stalls " }).id).toBe("stalls");
});
