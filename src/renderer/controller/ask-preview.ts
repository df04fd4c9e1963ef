/*
 * Asks the main process for a preview and turns every outcome, including a rejected call, into
 * either a preview or a support code.
 */
import type { ControllerBridge } from "../../common/contract/controller-bridge";
import type {
  ProjectionSettingsPreview,
  ProjectionSettingsPreviewRequest,
} from "../../common/contract/settings-preview";
import { projectionPreviewFailureCode } from "../../common/texts/action-failures";

export type PreviewBridge = Pick<ControllerBridge, "getProjectionSettingsPreview">;

/**
 * Only the output and the target must be given. The other settings may be left out and are then
 * passed on as undefined.
 */
export type PreviewQuestion = Pick<ProjectionSettingsPreviewRequest, "outputId" | "target"> &
  Partial<ProjectionSettingsPreviewRequest>;

/**
 * Exactly one of the two fields is null, so testing either one tells TypeScript which case
 * applies.
 */
export type PreviewAnswer =
  | { readonly preview: ProjectionSettingsPreview; readonly failureCode: null }
  | { readonly preview: null; readonly failureCode: string };

/** Requests a preview of an output from the main process. Never rejects: the result contains a support code instead. */
export async function askPreview(
  bridge: PreviewBridge,
  surface: "console" | "settings",
  question: PreviewQuestion,
): Promise<PreviewAnswer> {
  const result = await bridge
    .getProjectionSettingsPreview(
      question.outputId,
      question.target,
      question.contentLane,
      question.presentation,
      question.safeAreaGuideActive,
      question.presentOnOutput,
      question.language,
    )
    .catch(() => null);
  // A rejected call arrives here as null and gets its code in the same way as a refusal.
  return result?.ok
    ? { preview: result.preview, failureCode: null }
    : { preview: null, failureCode: projectionPreviewFailureCode(result, surface) };
}
