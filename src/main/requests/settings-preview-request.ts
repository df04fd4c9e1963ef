/*
 * Builds the picture that an output would show with given settings, and returns it to the
 * controller window. On request, and only outside a live show, it is also put on the output. The
 * package is noted at the start and compared again around the presentation, so a preview of a
 * replaced show ends as stale. Each failure has a code for the window and a more exact diagnostic
 * code.
 */
import { actionResult } from "../../common/contract/action-result";
import { SETTINGS_PREVIEW_REQUESTS } from "../../common/contract/requests/settings-requests";
import {
  type ProjectionSettingsPreview,
  type ProjectionSettingsPreviewRequest,
  type ProjectionSettingsPreviewResult,
  ProjectionSettingsPreviewResultSchema,
} from "../../common/contract/settings-preview";
import { errorKind } from "../../common/error-kind";
import type { ImportedPackage } from "../packages/imported-package";
import { resolveLocalProjectionProfiles } from "../projection/local-profiles";
import { buildProjectionSettingsPreviewModel } from "../projection/settings-preview";
import { endOutputTests } from "../show/actions/show-change";
import type { ShowState } from "../show/show-state";
import type { AnswerController } from "./answer";

/**
 * Taken from the result type itself, so a code added to the contract is accepted here without a
 * second list.
 */
type FailureCode = Extract<ProjectionSettingsPreviewResult, { readonly ok: false }>["code"];

interface PreviewRequestOptions {
  readonly answer: AnswerController;
  readonly show: ShowState;
}

export function registerSettingsPreviewRequests({ answer, show }: PreviewRequestOptions): void {
  answer(SETTINGS_PREVIEW_REQUESTS, {
    getProjectionSettingsPreview: {
      // Both refusals carry the same code. Only the diagnostic code tells a wrong sender from a
      // malformed request.
      refuse: (reason) =>
        failure(
          "invalid_request",
          reason === "sender"
            ? "DODAZEZEV_SETTINGS_PREVIEW_INVALID_SENDER"
            : "DODAZEZEV_SETTINGS_PREVIEW_INVALID_REQUEST",
        ),
      handle: (request) => answerPreviewRequest(show, request),
    },
    endProjectionSettingsPreview: () => {
      endOutputTests(show);
      return actionResult(true, "ok");
    },
  });
}

/** Builds a preview of an output. Before a show, it can also be shown on the output itself. */
function answerPreviewRequest(
  show: ShowState,
  request: ProjectionSettingsPreviewRequest,
): ProjectionSettingsPreviewResult {
  const { activePackage } = show;
  if (!activePackage) return failure("not_ready", "DODAZEZEV_SETTINGS_PREVIEW_NO_ACTIVE_PACKAGE");
  const { language, outputId, presentOnOutput } = request;
  // A request without a language passes, and the choice is then left to the model builder.
  if (language !== undefined && !activePackage.verified.manifest.languages.includes(language)) {
    return failure("invalid_request", "DODAZEZEV_SETTINGS_PREVIEW_UNSUPPORTED_LANGUAGE");
  }

  const isSameShow = () => show.activePackage === activePackage;
  // Used twice: once for the reply and again by the window manager. A second call can give null
  // where the first gave a preview, because it tests the package anew.
  const resolvePreview = () => (isSameShow() ? buildPreview(show, activePackage, request) : null);
  let preview: ProjectionSettingsPreview | null;
  try {
    preview = resolvePreview();
  } catch (error) {
    return failureOf(error, "DODAZEZEV_SETTINGS_PREVIEW_MODEL_BUILD_FAILED");
  }
  // Null has two causes, a model that can't be built and a change of show. Asking again which show
  // is open separates them.
  if (!preview)
    return failure(
      "not_ready",
      isSameShow()
        ? "DODAZEZEV_SETTINGS_PREVIEW_MODEL_UNAVAILABLE"
        : "DODAZEZEV_SETTINGS_PREVIEW_STALE_PACKAGE",
    );

  // During a live show the presentation is skipped without an error, and the window still receives
  // its preview.
  if (presentOnOutput && !show.showLive) {
    try {
      // The model is built again when the window manager asks for it, so the output gets the state
      // of that moment and not the copy made for the reply.
      const isPresented = show.windows.presentProjectionSettingsPreview(
        outputId,
        () => resolvePreview()?.model ?? null,
      );
      // A failed presentation is blamed on the display only if the show is still the same.
      // Otherwise the test below reports the stale package.
      if (!isPresented && isSameShow())
        return failure("display_missing", "DODAZEZEV_SETTINGS_PREVIEW_OUTPUT_UNAVAILABLE");
    } catch (error) {
      return failureOf(error, "DODAZEZEV_SETTINGS_PREVIEW_PRESENTATION_FAILED");
    }
    if (!isSameShow()) return failure("not_ready", "DODAZEZEV_SETTINGS_PREVIEW_STALE_PACKAGE");
  }
  const answer = ProjectionSettingsPreviewResultSchema.safeParse({ ok: true, code: "ok", preview });
  // A preview that doesn't match the contract is replaced by an internal error, so it never leaves
  // in a malformed state.
  return answer.data ?? failure("internal_error", "DODAZEZEV_SETTINGS_PREVIEW_PREVIEW_SCHEMA_INVALID");
}

function buildPreview(
  show: ShowState,
  { verified }: ImportedPackage,
  request: ProjectionSettingsPreviewRequest,
): ProjectionSettingsPreview | null {
  const profiles = resolveLocalProjectionProfiles(verified.profiles);
  // On the output itself the guide follows the show's own switch, so that the toolbar keeps
  // control of it. In the window's preview, and during a live show, the request decides.
  const isForAudience = request.presentOnOutput && !show.showLive;
  return buildProjectionSettingsPreviewModel({
    ...request,
    profiles,
    payload: verified.payload,
    state: show.projectionState,
    settingsByOutput: show.projectionSettings.configured(profiles.outputs).settingsByOutput,
    safeAreaGuideActive: isForAudience
      ? show.projectionState.safeAreaGuideActive
      : request.safeAreaGuideActive,
  });
}

function failure(code: FailureCode, diagnosticCode: string): ProjectionSettingsPreviewResult {
  return { ok: false, code, diagnosticCode };
}

function failureOf(error: unknown, diagnosticCode: string): ProjectionSettingsPreviewResult {
  // Only the kind of error is logged along with the code, not its message.
  console.warn(`[dodazezev-show] ${diagnosticCode} error=${errorKind(error)}`);
  return failure("internal_error", diagnosticCode);
}
