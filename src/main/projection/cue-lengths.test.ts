import {
  DEFAULT_PROJECTION_SETUP_STATE,
  projectionTextVisualUnits,
} from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { expect, test } from "vitest";
import { calculateNativeProjectionAutoFit } from "../../common/projection-auto-fit";
import { measureCueLengths } from "./cue-lengths";

test.each([
  {
    language: "ja",
    text: "かねがね思うのですが、結婚を望む男は、すべてを知っているか、何も知らないかであるべきです。",
  },
  {
    language: "ko",
    text: "결혼하려는남자는모든것을알거나아무것도몰라야한다고저는늘그렇게생각해왔습니다만어떠신지요.",
  },
  {
    language: "zh",
    text: "我一直認為一個想要結婚的男人應該什麼都知道或者什麼都不知道您到底是哪一種人呢請您告訴我吧",
  },
])("at the size for its measured length, a caption in $language fits on two lines", ({ language, text }) => {
  const line = { id: "1", role: null, type: null, translations: { [language]: text } };
  const payload = { masterLanguage: language, lines: [line] };
  const { measuredUnits } = measureCueLengths(payload, language, false);
  const preset = { ...DEFAULT_PROJECTION_PRESET, maxLines: 2 };
  const settings = { preset, setup: DEFAULT_PROJECTION_SETUP_STATE };
  const { fontSizePx } = calculateNativeProjectionAutoFit(settings, measuredUnits[0] ?? 0);

  const widthPx = 1920 * (1 - preset.safeAreaPercent / 50) * (preset.maxWidthPercent / 100);
  expect(2 * Math.floor(widthPx / fontSizePx)).toBeGreaterThanOrEqual(text.length);
});

test.each([
  {
    language: "ja",
    text: "かねがね思うのですが、結婚を望む男は、すべてを知っているべきです。",
    isShorter: false,
  },
  {
    language: "ru",
    text: "Все люди рождаются свободными и равными в своём достоинстве и правах.",
    isShorter: false,
  },
  // Has more line breaks than safe mode has lines.
  {
    language: "en",
    text: "To be, or not to be,\nthat is the question:\nWhether ’tis nobler",
    isShorter: false,
  },
  { language: "ar", text: "يُولَدُ جَمِيعُ النَّاسِ أَحْرَارًا مُتَسَاوِينَ فِي الْكَرَامَةِ وَالْحُقُوقِ.", isShorter: true },
])(
  "the automatic size in $language depends on the estimate, unless marks make it too long",
  ({ language, text, isShorter }) => {
    const line = { id: "1", role: null, type: null, translations: { [language]: text } };
    const { measuredUnits, estimatedUnits } = measureCueLengths(
      { masterLanguage: language, lines: [line] },
      language,
      false,
    );
    expect(estimatedUnits).toBe(isShorter ? measuredUnits[0] : projectionTextVisualUnits(text));
  },
);

test.each([
  {
    name: "in brackets",
    type: "accessibility_caption",
    fr: "Le tonnerre gronde.",
    shown: "[ Le tonnerre gronde. ]",
  },
  { name: "without a translation", type: "dialogue", fr: "", shown: "I am not yet translated." },
])("measures a caption $name in the way the outputs show it", ({ type, fr, shown }) => {
  const unitsOf = (line: { type: string; translations: Record<string, string> }) =>
    measureCueLengths({ masterLanguage: "en", lines: [{ id: "1", role: null, ...line }] }, "fr", false)
      .measuredUnits;
  expect(unitsOf({ type, translations: { en: "I am not yet translated.", fr } })).toEqual(
    unitsOf({ type: "dialogue", translations: { fr: shown } }),
  );
});
