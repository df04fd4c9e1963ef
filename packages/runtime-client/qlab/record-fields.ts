import { Sha256Schema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";

// Field schemas that QLab authoring and the QLab projection pack have in common.

/** "line:" and the line id for a caption. Stays the same in all revisions of the show. */
export const StableCueKeySchema = z.string().trim().min(1).max(300);

/** Identifies a revision of the show's source, or is the checksum of its script. */
export const RevisionSchema = Sha256Schema;

export const QlabOutputIdSchema = z.string().min(1).max(48);
export const QlabOutputLabelSchema = z.string().max(128).nullable();
export const QlabLanguageSchema = z.string().min(2).max(35);
export const QlabStageNameSchema = z.string().max(256).nullable();
export const QlabLayerSchema = z.int().min(1).max(9999);

const TOP_LAYER = 1000;

/** Limits a layer to those that QLab has. A pack may contain higher ones. */
export function qlabLayer(layer: number): number {
  return Math.min(layer, TOP_LAYER);
}
export const QlabTextAlignmentSchema = z.enum(["left", "center", "right", "justify"]);
export const QlabCaptionPositionSchema = z.enum(["top_center", "middle_center", "bottom_center"]);
export const QlabRoutingModeSchema = z.enum(["same_screen", "separate_screens"]);
export const QlabStageDirectionModeSchema = z.enum(["memo", "text", "skip"]);

export type QlabTextAlignment = z.infer<typeof QlabTextAlignmentSchema>;
export type QlabCaptionPosition = z.infer<typeof QlabCaptionPositionSchema>;
export type QlabRoutingMode = z.infer<typeof QlabRoutingModeSchema>;
export type QlabStageDirectionMode = z.infer<typeof QlabStageDirectionModeSchema>;
