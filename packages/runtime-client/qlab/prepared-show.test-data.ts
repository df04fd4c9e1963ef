import { buildDefaultQlabAuthoringOptions, type QlabProjectionPackInput } from "./pack-builder";

/**
 * The input for a show from a package whose script has three languages. `masterLang` is the one it was written in.
 */
export function preparedShow(masterLang: "en" | "ja" | "ar"): QlabProjectionPackInput {
  return {
    payload: {
      kind: "lanternquill.show-package.qlab-source",
      schemaVersion: 1,
      title: "The Storm",
      script: { masterLang, includeLanguages: ["ja", "ar", "en"], lines },
    },
    title: "The Storm",
    showId: "show-1",
    jobId: "0b7b9d7e-4c0a-4c8e-9a55-2f6f3f0c1a11",
    sourceRevisionId: "5e".repeat(32),
    generatedAt: "2026-03-01T19:30:00.000Z",
    includeDozSync: true,
    allowEmptyRows: true,
    options: buildDefaultQlabAuthoringOptions(masterLang),
  };
}

const lines = [
  {
    id: "line-1",
    seq: "1",
    role: "MIRA",
    type: "dialogue",
    // Some locales sort these languages differently: Estonian has "zh" before "tr", and Danish "en-US" before
    // "en-us".
    translations: {
      zh: "风暴",
      tr: "Fırtına",
      "en-us": "Storm",
      "en-US": "Storm",
      // The cue's name is cut in the middle of the lamp, which is a surrogate pair.
      en: "Hold the lamp a little higher, or the whole house 💡 will miss it.",
      ja: "「もう少しランプを高く持って」と、彼女は客席のみんなに聞こえるように言った。",
      ar: "ارفع المصباح قليلاً، وإلا فلن يرى أحدٌ في الصالة ما نفعله هنا الليلة.",
    },
  },
  {
    id: "line-2",
    seq: null,
    role: "SD",
    type: null,
    translations: { en: "She  leaves. ", ja: "彼女は去る。", ar: "تخرج." },
  },
  {
    id: "line-3",
    seq: 7,
    role: null,
    type: "accessibility_caption",
    translations: { en: "[thunder]", ja: "雷鳴", ar: "رعد" },
  },
];
