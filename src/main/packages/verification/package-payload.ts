/*
 * Turns the cues of a package into the script lines for the captions, once every cue is known to
 * have text in the master language.
 */
import type {
  ProjectionPayload,
  ProjectionPayloadLine,
} from "@lanternquill/projection-core/captions/payload";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { ShowPackageVerificationError } from "./show-package-verification-error";

/** Creates the script from which the captions are drawn. */
export function buildProjectionPayload(cues: readonly ShowPackageCueV1[]): ProjectionPayload {
  // The first cue decides the language for all, and an empty list leaves it undefined and is
  // refused.
  const masterLanguage = cues[0]?.sourceLanguage;
  if (masterLanguage === undefined) {
    throw new ShowPackageVerificationError("package_source_language", "Package has no source language.");
  }
  const incomplete = cues.find(({ texts }) => !Object.hasOwn(texts, masterLanguage));
  if (incomplete) {
    throw new ShowPackageVerificationError(
      "package_source_language",
      `Cue ${incomplete.lineId} is missing source-language text.`,
    );
  }
  return { masterLanguage, lines: cues.map(projectionLineOf) };
}

/**
 * Renames the kind `other` to `accessibility_caption` and keeps the other kinds, so `dialogue`
 * stays `dialogue`.
 */
export function projectionLineOf(cue: ShowPackageCueV1): ProjectionPayloadLine {
  const { lineId, roleLabel, kind, texts } = cue;
  return {
    id: lineId,
    role: roleLabel,
    type: kind === "other" ? "accessibility_caption" : kind,
    translations: texts,
  };
}
