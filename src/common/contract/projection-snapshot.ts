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

/** Everything that a projection window draws. The complete snapshot is sent after every change. */
export const ProjectionOutputSnapshotSchema = z.strictObject({
  outputId: ProjectionOutputIdSchema,
  displayId: DisplayIdSchema,
  locale: z.string().min(2).max(35),
  /** Incremented by every change that may affect the picture. */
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
    /** Whether the desktop supports transparent windows. */
    canBeTransparent: z.boolean(),
    /** Whether the window covers the operator's console. */
    coversConsole: z.boolean(),
    textColor: HexColorSchema,
    /** Whether the show is live, so that the window must not be recreated. */
    liveLocked: z.boolean(),
  }),
  model: ProjectionRendererModelSchema,
});

export type ProjectionOutputSnapshot = DeepReadonly<z.infer<typeof ProjectionOutputSnapshotSchema>>;

/** Sent after drawing. The first three fields identify the snapshot that was drawn. */
export const ProjectionRenderAcknowledgementSchema = z.strictObject({
  revision: CountSchema,
  mode: ProjectionRendererModeSchema,
  cueIndex: CountSchema.nullable(),
  viewportFit: z.enum(["fit", "overflow"]),
});

export type ProjectionRenderAcknowledgement = DeepReadonly<
  z.infer<typeof ProjectionRenderAcknowledgementSchema>
>;
