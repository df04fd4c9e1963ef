/*
 * Answers two questions about the cues of a show package. The first is whether the enabled outputs
 * have a text for each cue in the languages they show, with the result remembered per list of cues
 * and language. The second is which cues surround the current one, reduced to the fields the
 * operator needs.
 */
import {
  buildProjectionOperatorCueContext,
  type PresentedProjectionOperatorCue,
  type ProjectionOperatorCueContext,
} from "@lanternquill/projection-core/operator/cue-context";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type {
  ShowPackageCuesV1,
  ShowPackageCueV1,
  ShowPackageProfilesV1,
} from "@lanternquill/projection-core/show-package/documents";

type PackageOutput = Pick<
  ShowPackageProfilesV1["outputs"][number],
  "outputId" | "language" | "secondaryLanguage"
>;

/** Whether every cue has text in all languages of the enabled outputs. */
export function selectedProjectionLanguagesMaterialized(
  cues: readonly ShowPackageCueV1[],
  enabledOutputIds: Iterable<ProjectionOutputId>,
  outputs: readonly PackageOutput[],
): boolean {
  const enabled = new Set(enabledOutputIds);
  // Ids without an output in the package are ignored. If no output is left, `every` is true for
  // the empty list, so nothing counts as missing.
  return outputs
    .filter(({ outputId }) => enabled.has(outputId))
    .flatMap(({ language, secondaryLanguage }) =>
      secondaryLanguage ? [language, secondaryLanguage] : [language],
    )
    .every((language) => isLanguageComplete(cues, language));
}

/** Cached by the show's list of cues, which never changes, because every update of the windows needs the result. */
const completeLanguages = new WeakMap<readonly ShowPackageCueV1[], Map<string, boolean>>();

function isLanguageComplete(cues: readonly ShowPackageCueV1[], language: string): boolean {
  const ofShow = completeLanguages.get(cues) ?? new Map<string, boolean>();
  completeLanguages.set(cues, ofShow);
  // `??` computes the result only if none is stored, so a stored false is reused as well. A
  // missing text and one of spaces both make the language incomplete.
  const isComplete = ofShow.get(language) ?? cues.every(({ texts }) => texts[language]?.trim());
  ofShow.set(language, isComplete);
  return isComplete;
}

type OperatorCue = {
  readonly cueNumber: string | null;
  readonly roleLabel: string | null;
  readonly text: string;
  readonly isStageDirection: boolean;
};

/** The current cue and its neighbours, in the operator's language. */
export function presentPackageCueContext(
  activePackage: { readonly verified: { readonly cues: Pick<ShowPackageCuesV1, "cues"> } } | null,
  currentIndex: number | null,
  language: string,
): ProjectionOperatorCueContext<OperatorCue> {
  const cues = activePackage?.verified.cues.cues ?? [];
  const context = buildProjectionOperatorCueContext({ currentIndex, cues });
  // A missing neighbour stays null. A cue without the operator's language falls back to its source
  // language, then to an empty text. Because of `??`, an empty text in the operator's language is
  // kept and doesn't fall back.
  const present = (cue: PresentedProjectionOperatorCue<ShowPackageCueV1> | null) =>
    cue && {
      cueNumber: cue.cueNumber,
      roleLabel: cue.roleLabel,
      text: cue.texts[language] ?? cue.texts[cue.sourceLanguage] ?? "",
      isStageDirection: cue.kind === "stage_direction",
      index: cue.index,
      position: cue.position,
    };
  // The count and the current index are kept from the context, while its three cues are replaced
  // by their reduced form.
  return {
    ...context,
    previous: present(context.previous),
    current: present(context.current),
    next: present(context.next),
  };
}
