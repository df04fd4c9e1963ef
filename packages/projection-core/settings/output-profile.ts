/*
 * Holds the fixed table of screen shapes with their default geometry, and turns a profile name and
 * a typed custom size into a canvas size in px. The name lookup falls back to 16:9 when nothing
 * matches, so callers get a complete option and need no null check. The canvas lookup builds on it
 * and reads the typed size for the custom profile alone. Font fitting and the change of a screen
 * shape use the same table, so a new number here also changes their results.
 */
import type { ProjectionPreset } from "./preset-schema";
import type { ProjectionSetup } from "./setup-schema";

/** Shape of a screen, with its default geometry. */
export type ProjectionOutputProfileOption = {
  readonly id: "sixteenNineProjector" | "fourThreeProjector" | "ultrawide" | "ledStrip" | "custom";
  readonly value: ProjectionPreset["outputProfile"];
  readonly aspectRatio: string;
  readonly defaults: {
    readonly verticalAnchor: ProjectionPreset["verticalAnchor"];
    readonly safeAreaPercent: number;
    readonly maxWidthPercent: number;
    readonly maxLines: number;
    /** In px. */
    readonly screenWidth: number;
    /** In px. */
    readonly screenHeight: number;
  };
};

/**
 * Has its own name because it is both the first entry of the table and the fallback for unknown
 * profiles.
 */
const SIXTEEN_NINE: ProjectionOutputProfileOption = {
  id: "sixteenNineProjector",
  value: "16:9",
  aspectRatio: "16 / 9",
  defaults: {
    verticalAnchor: "middle",
    safeAreaPercent: 8,
    maxWidthPercent: 84,
    maxLines: 2,
    screenWidth: 1920,
    screenHeight: 1080,
  },
};

export const PROJECTION_OUTPUT_PROFILE_OPTIONS: readonly ProjectionOutputProfileOption[] = [
  SIXTEEN_NINE,
  {
    id: "fourThreeProjector",
    value: "4:3",
    aspectRatio: "4 / 3",
    defaults: {
      verticalAnchor: "middle",
      safeAreaPercent: 10,
      maxWidthPercent: 78,
      maxLines: 2,
      screenWidth: 1600,
      screenHeight: 1200,
    },
  },
  {
    id: "ultrawide",
    value: "ultrawide",
    aspectRatio: "21 / 9",
    defaults: {
      verticalAnchor: "middle",
      safeAreaPercent: 6,
      maxWidthPercent: 68,
      maxLines: 2,
      screenWidth: 2560,
      screenHeight: 1080,
    },
  },
  {
    id: "ledStrip",
    value: "led-strip",
    aspectRatio: "8 / 1",
    defaults: {
      verticalAnchor: "middle",
      safeAreaPercent: 4,
      maxWidthPercent: 94,
      maxLines: 2,
      screenWidth: 1920,
      screenHeight: 240,
    },
  },
  {
    id: "custom",
    value: "custom",
    aspectRatio: "16 / 9",
    defaults: {
      verticalAnchor: "middle",
      safeAreaPercent: 8,
      maxWidthPercent: 80,
      maxLines: 2,
      screenWidth: 1920,
      screenHeight: 1080,
    },
  },
];

export function resolveProjectionOutputProfileOption(
  outputProfile: string | null | undefined,
): ProjectionOutputProfileOption {
  // The match is exact, so null, "round" and "LED-Strip" all give the 16:9 option.
  return PROJECTION_OUTPUT_PROFILE_OPTIONS.find(({ value }) => value === outputProfile) ?? SIXTEEN_NINE;
}

/**
 * The profile is a plain string here, so a name outside the known ones can be passed and reaches
 * the fallback.
 */
export type ProjectionOutputShape = Pick<ProjectionSetup, "customScreenWidth" | "customScreenHeight"> & {
  readonly outputProfile: string;
};

/** Returns the size of the canvas for an output's captions, in px. The window scales it to its own size. */
export function resolveProjectionOutputDimensions(shape: ProjectionOutputShape): {
  readonly width: number;
  readonly height: number;
} {
  const profile = resolveProjectionOutputProfileOption(shape.outputProfile);
  if (profile.value === "custom") {
    // An empty field becomes 0 and "12a" becomes NaN. Both fail the check below.
    const width = Number(shape.customScreenWidth);
    const height = Number(shape.customScreenHeight);
    // Both sides must be usable, otherwise neither is: "" by "1080" gives 1920 × 1080 from the
    // defaults. There is no upper limit here, resolveOutputCanvas adds one.
    if (Number.isFinite(width) && width > 0 && Number.isFinite(height) && height > 0)
      return { width, height };
  }
  return { width: profile.defaults.screenWidth, height: profile.defaults.screenHeight };
}
