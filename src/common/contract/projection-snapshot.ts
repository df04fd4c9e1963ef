import * as z from "zod";
import type { DeepReadonly } from "./deep-readonly";
import { CountSchema, DisplayIdSchema, HexColorSchema, ProjectionOutputIdSchema } from "./field-rules";
import {
  OffsetPercentSchema,
  ProjectionFontSizePxSchema,
  ProjectionRendererModelSchema,
  ProjectionRendererModeSchema,
} from "./renderer-model-schema";

const CanvasLengthPxSchema = z.int().min(1).max(16_384);

/** Everything that a projection window draws. It is sent whole at every change. */
export const ProjectionOutputSnapshotSchema = z.strictObject({
  outputId: ProjectionOutputIdSchema,
  displayId: DisplayIdSchema,
  locale: z.string().min(2).max(35),
  /** Rises with every change that may alter the picture. */
  revision: CountSchema,
  sourceHeight: CanvasLengthPxSchema,
  sourceWidth: CanvasLengthPxSchema,
  quickControls: z.strictObject({
    enabled: z.boolean(),
    fullscreen: z.boolean(),
    fontSizeMode: z.enum(["auto", "manual"]),
    fontSizePx: ProjectionFontSizePxSchema,
    offsetYPercent: OffsetPercentSchema,
    safeAreaGuideActive: z.boolean(),
    transparent: z.boolean(),
    /** Some desktops show every window on a ground of its own. */
    canBeTransparent: z.boolean(),
    /** The window lies over the operator's console. */
    coversConsole: z.boolean(),
    textColor: HexColorSchema,
    /** While the show is live, nothing may recreate the window. */
    liveLocked: z.boolean(),
  }),
  model: ProjectionRendererModelSchema,
});

export type ProjectionOutputSnapshot = DeepReadonly<z.infer<typeof ProjectionOutputSnapshotSchema>>;

/** What a projection window has drawn: the first three fields name the snapshot. */
export const ProjectionRenderAcknowledgementSchema = z.strictObject({
  revision: CountSchema,
  mode: ProjectionRendererModeSchema,
  cueIndex: CountSchema.nullable(),
  viewportFit: z.enum(["fit", "overflow"]),
});

export type ProjectionRenderAcknowledgement = DeepReadonly<
  z.infer<typeof ProjectionRenderAcknowledgementSchema>
>;
