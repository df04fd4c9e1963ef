/*
 * Draws captions in a projection page and measures the result in the browser: whether the text
 * stays inside the safe area, whether its size is kept, which fonts draw it and where its lines
 * break. The tests share one page that is opened once, so each shows its own snapshot first. Some
 * go through `buildOutputModel`, others put text and size into the model directly to test the page
 * alone. Where many captions are tried, the failures are collected in a list, so that one run
 * names them together.
 */
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { resolveProjectionOutputDimensions } from "@lanternquill/projection-core/settings/output-profile";
import {
  applyProjectionOutputProfileDefaults,
  DEFAULT_PROJECTION_SETUP_STATE,
} from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { PROJECTION_FONT_FAMILY_OPTIONS } from "@lanternquill/projection-core/settings/setup-options";
import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { buildOutputModel } from "../../src/main/projection/output-models";
import { projectionSnapshot } from "../builders/snapshots";
import { openProjectionPage } from "./open-projection-page";

/** Shows with two captions for each writing system: a long one, and a dialogue with a short second line. */
const shows: readonly (readonly [language: string, ...captions: string[]])[] = [
  [
    "de",
    "Die Freundschaftsbeziehungen der Donaudampfschifffahrtsgesellschaft!",
    "- Kommst du heute Abend, Liebster?\n- Nein.",
  ],
  [
    "vi",
    "Tất cả mọi người sinh ra đều được tự do và bình đẳng về nhân phẩm và quyền.",
    "- Tối nay anh có về ăn cơm không?\n- Không.",
  ],
  [
    "ru",
    "Все люди рождаются свободными и равными в своём достоинстве и правах.",
    "- Ты придёшь сегодня ужинать?\n- Нет.",
  ],
  [
    "el",
    "Όλοι οι άνθρωποι γεννιούνται ελεύθεροι και ίσοι στην αξιοπρέπεια.",
    "- Θα έρθεις απόψε για φαγητό;\n- Όχι.",
  ],
  ["hy", "Բոլոր մարդիկ ծնվում են ազատ ու հավասար իրենց իրավունքներով։", "- Այսօր կգա՞ս ընթրիքի։\n- Ոչ։"],
  ["ka", "ყოველი ადამიანი იბადება თავისუფალი და თანასწორი.", "- მოხვალ დღეს ვახშამზე?\n- არა."],
  ["he", "Ophelia, כׇּל בְּנֵי אָדָם נוֹלְדוּ בְּנֵי חוֹרִין וְשָׁוִים בְּעֶרְכָּם וּבִזְכֻיּוֹתֵיהֶם.", "- תבוא הערב לארוחה?\n- לא."],
  ["ar", "Hamlet: يُولَدُ جَمِيعُ النَّاسِ أَحْرَارًا مُتَسَاوِينَ فِي الْكَرَامَةِ وَالْحُقُوقِ.", "- هل تأتي الليلة إلى العشاء؟\n- لا."],
  [
    "hi",
    "सभी मनुष्यों को गौरव और अधिकारों के मामले में जन्मजात स्वतन्त्रता प्राप्त है ।",
    "- क्या तुम आज रात खाने पर आओगे?\n- नहीं।",
  ],
  ["bn", "সমস্ত মানুষ স্বাধীনভাবে সমান মর্যাদা এবং অধিকার নিয়ে জন্মগ্রহণ করে।", "- তুমি কি আজ রাতে খেতে আসবে?\n- না।"],
  ["ta", "வாழ்வதற்கும், சுதந்திரத்திற்கும் சகலரும் உரிமையுடையோராவர்.", "- இன்றிரவு சாப்பிட வருவாயா?\n- இல்லை."],
  ["th", "มนุษย์ทั้งหลายเกิดมามีอิสระและเสมอภาคกันในเกียรติศักดิ์และสิทธิ", "- คืนนี้จะมากินข้าวไหม\n- ไม่"],
  [
    "ko",
    "모든 사람은 태어날 때부터 자유로우며 그 존엄과 권리에 있어 동등하다.",
    "- 오늘 밤 저녁 먹으러 올 거예요?\n- 아니요.",
  ],
  [
    "ja",
    "すべての人間は、生れながらにして自由であり、尊厳と権利について平等である。",
    "「今夜は夕食に来ますか？」\n「いいえ🎭」",
  ],
  [
    "zh",
    "人人生而自由，在尊严和权利上一律平等。他们赋有理性和良心，并应以兄弟相待。",
    "—今晚你来吃饭吗？\n—不。",
    // Chinese fonts have wide quotation marks and dashes.
    "“无论发生什么，我都会等着你……”“再见——再见了……”“走吧！”她说，“请您原谅我，这件事情从来没有人知道。”",
  ],
];

let projection: Awaited<ReturnType<typeof openProjectionPage>>;
beforeAll(async () => {
  projection = await openProjectionPage(projectionSnapshot());
});

const { fontFamily: defaultFont } = DEFAULT_PROJECTION_PRESET;
// A computer without Arial, or a font with letters of the same widths, draws captions in another font.
const [{ value: systemSans }, { value: systemSerif }] = PROJECTION_FONT_FAMILY_OPTIONS;

test.each<[profile: string, fontFamily: string, width: string, height: string]>([
  ["16:9", defaultFont, "", ""],
  ["16:9", systemSans, "", ""],
  ["4:3", defaultFont, "", ""],
  ["4:3", systemSerif, "", ""],
  // Fonts with wider letters than those that the sizes are calculated for.
  ["4:3", "DejaVu Sans", "", ""],
  ["4:3", "Noto Sans CJK SC", "", ""],
  ["ultrawide", defaultFont, "", ""],
  ["led-strip", defaultFont, "", ""],
  ["custom", defaultFont, "1280", "800"],
  ["custom", defaultFont, "384", "96"],
  ["custom", defaultFont, "3840", "2160"],
])(
  "every word of every caption is visible on %s in %s %s",
  async (profile, fontFamily, customScreenWidth, customScreenHeight) => {
    const { preset, setup } = applyProjectionOutputProfileDefaults(
      { preset: { ...DEFAULT_PROJECTION_PRESET, fontFamily }, setup: DEFAULT_PROJECTION_SETUP_STATE },
      profile,
    );
    // The same size goes into the dimensions of the source and into the setup of the model,
    // because a model made for another size would be measured against the wrong canvas.
    const size = { customScreenWidth, customScreenHeight };
    const source = resolveProjectionOutputDimensions({ outputProfile: preset.outputProfile, ...size });
    const lost: string[] = [];
    for (const [language, ...captions] of shows) {
      const [long = "", dialogue = ""] = captions;
      // Scripts may also have accents as separate characters.
      const usualShow = [...captions, ...captions.map((text) => text.normalize("NFD"))];
      // For German, this is the long sentence three times in one caption, and the dialogue twice,
      // which makes four lines.
      const tooLongShow = [`${long} ${long} ${long}`, `${dialogue}\n${dialogue}`];
      // The two kinds are separate shows, so the texts that are too long can't influence the
      // models of the usual ones. With 31 captions in 15 languages, each row of the table above
      // draws 62 usual texts and 30 long ones.
      for (const texts of [usualShow, tooLongShow]) {
        const lines = texts.map((text) => ({
          id: text,
          role: "Ophelia",
          type: null,
          translations: { [language]: text },
        }));
        // The model gets the lines of the whole show each time, and the index chooses the one to
        // be drawn.
        for (const [localProjectionIndex, text] of texts.entries()) {
          const model = buildOutputModel(
            {
              payload: { masterLanguage: language, lines },
              state: { ...createInitialProjectionV1State(), localProjectionIndex },
            },
            "profile",
            { preset: { ...preset, language }, setup: { ...setup, ...size } },
          );
          const { viewportFit } = await projection.show({
            ...projectionSnapshot(),
            sourceWidth: source.width,
            sourceHeight: source.height,
            model,
          });
          // The page's own verdict isn't enough: a caption that it reports as fitting is measured
          // again from its rectangles.
          if (viewportFit !== "fit" || !(await isWholeOnCanvas(projection.page))) {
            const { fontSizePx } = model.captionFit ?? model.visual;
            lost.push(`${language}, ${fontSizePx} px: ${text}`);
          }
        }
      }
    }
    expect(lost).toEqual([]);
  },
);

test.each([1.15, 1.33, 1.46])(
  "captions that fit keep their size on a desktop scaled by %d",
  async (scale) => {
    const { model, ...snapshot } = projectionSnapshot();
    const setZoom = (zoom: number) =>
      projection.page.evaluate((value) => {
        // Rounds lengths as the desktop's scale does.
        document.documentElement.style.zoom = `${value}`;
      }, zoom);
    await setZoom(scale);
    const wrong: string[] = [];
    // Tries the 70 sizes from 30 to 99 px, because rounding can go wrong at one size and not at
    // the next.
    for (let fontSizePx = 30; fontSizePx < 100; fontSizePx += 1) {
      const captionFit = { fontSizePx, maxLines: 2 };
      const visual = { ...model.visual, ...captionFit };
      // Two short lines are within `maxLines`, so nothing about this caption calls for a smaller
      // size.
      const text = "- Who's there?\n- Me.";
      await projection.show({ ...snapshot, model: { ...model, text, visual, captionFit } });
      const drawnPx = await captionSizePx();
      if (drawnPx !== fontSizePx) wrong.push(`${fontSizePx} px became ${drawnPx} px`);
    }
    // Later tests use the same page, so the zoom is reset before the expectation, which would skip
    // this step by throwing.
    await setZoom(1);
    expect(wrong).toEqual([]);
  },
);

test("a long caption doesn't change the size of the next one", async () => {
  const { model, ...snapshot } = projectionSnapshot();
  const captionFit = { fontSizePx: 100, maxLines: 2 };
  const visual = { ...model.visual, ...captionFit };
  const sizes: number[] = [];
  // The order matters: the long text has to shrink first, to less than 86 px, so that a size left
  // behind on the page would show in the short one, which must have its full 100 px.
  for (const text of ["Nein, antwortet mir: Halt, und gebt euch zu erkennen! ".repeat(3), "Wer ist da?"]) {
    await projection.show({ ...snapshot, model: { ...model, text, visual, captionFit } });
    sizes.push(await captionSizePx());
  }
  expect(sizes).toEqual([expect.toSatisfy((size) => size < 86), 100]);
});

test("every script has a font with real bold letters", async () => {
  const devTools = await projection.page.context().newCDPSession(projection.page);
  // The CSS domain needs the DOM domain to be enabled first.
  await devTools.send("DOM.enable");
  await devTools.send("CSS.enable");
  const drawnThin: string[] = [];
  // Takes the dialogue of each show and skips its long caption. The Japanese dialogue also
  // contains an emoji.
  for (const [language, , text = ""] of shows) {
    await projection.show({
      ...projectionSnapshot(),
      model: { ...projectionSnapshot().model, mode: "cue", language, text },
    });
    // The document is asked for again for each caption, so that the node id belongs to the tree
    // that is drawn now.
    const { root } = await devTools.send("DOM.getDocument");
    const { nodeId } = await devTools.send("DOM.querySelector", { nodeId: root.nodeId, selector: "#text" });
    // Reports the fonts that the letters were really drawn with, including fallbacks, and not the
    // family that the style asks for.
    const { fonts } = await devTools.send("CSS.getPlatformFontsForNode", { nodeId });
    for (const { postScriptName } of fonts) {
      // A name such as `NotoSans-Bold` passes, while `NotoSans-Regular` is listed: when the
      // browser thickens a regular font by itself, the name stays that of the regular one. Emoji
      // fonts are exempt.
      if (!/Bold$|Emoji/.test(postScriptName)) drawnThin.push(`${language}: ${postScriptName}`);
    }
  }
  await devTools.detach();
  expect(drawnThin).toEqual([]);
});

test.each([
  ["ja", "両親を失ったと言いましたが、むしろ", "両親の方が私を失くしたようなのです。"],
  ["ja", "かねがね思うのですが、結婚を望む男は、すべてを", "知っているか、何も知らないかであるべきです。"],
  ["zh", "联合国大会发布这一世界人权宣言，作为", "所有人民和所有国家努力实现的共同标准。"],
  ["fr", "C’est là l’embarras. Car quels rêves peut-il ", "nous venir dans ce sommeil de la mort ?"],
  ["fr", "Voulez-vous partir ce soir même ? ", "Alors je vous suivrai, madame."],
])("a caption in %s breaks between phrases: %s / %s", async (language, ...lines) => {
  // The parts are joined without a separator, so a space at the break has to be the end of the
  // first part, as after "peut-il".
  const text = lines.join("");
  const line = { id: "1", role: null, type: null, translations: { [language]: text } };
  // The manual size of 58 px keeps automatic sizing from moving the breaks.
  const model = buildOutputModel(
    {
      payload: { masterLanguage: language, lines: [line] },
      state: { ...createInitialProjectionV1State(), localProjectionIndex: 0 },
    },
    "profile",
    {
      preset: { ...DEFAULT_PROJECTION_PRESET, language, fontSizePx: 58 },
      setup: { ...DEFAULT_PROJECTION_SETUP_STATE, fontSizeMode: "manual" },
    },
  );
  await projection.show({ ...projectionSnapshot(), model });
  expect(await linesOnCanvas(projection.page)).toEqual(lines);
});

function captionSizePx(): Promise<number> {
  return projection.page.evaluate(() =>
    Number.parseFloat(getComputedStyle(document.getElementById("text") ?? document.body).fontSize),
  );
}

/** Returns the lines into which the browser breaks the text. */
function linesOnCanvas(page: Page): Promise<readonly string[]> {
  return page.evaluate(() => {
    // Letters with the same top belong to the same line, even if they come from different pieces.
    // The map keeps the order of insertion, so the lines come out in reading order: letters with
    // tops of 400, 400 and 470 give a line of two letters and a line of one.
    const lines = new Map<number, string>();
    const range = document.createRange();
    for (const piece of document.getElementById("text")?.childNodes ?? []) {
      for (const [index, letter] of [...(piece.textContent ?? "")].entries()) {
        range.setStart(piece, index);
        range.setEnd(piece, index + 1);
        const { top } = range.getBoundingClientRect();
        lines.set(top, (lines.get(top) ?? "") + letter);
      }
    }
    return [...lines.values()];
  });
}

/**
 * Checks the height on the box of the content, but the sides on the rectangles of the text itself,
 * because a word that is too wide sticks out of its box without widening it.
 */
function isWholeOnCanvas(page: Page): Promise<boolean> {
  return page.evaluate(() => {
    const [safe, content, text] = ["safe", "content", "text"].map((id) => document.getElementById(id));
    if (!safe || !content || !text) throw new Error("The page is empty.");
    const room = safe.getBoundingClientRect();
    const { top, bottom } = content.getBoundingClientRect();
    if (top < room.top || bottom > room.bottom) return false;
    const range = document.createRange();
    range.selectNodeContents(text);
    const lines = [...range.getClientRects()];
    // `every` is true for an empty list, so the length is checked too, and a caption that draws
    // nothing counts as lost. Touching the edge of the safe area is allowed.
    return lines.length > 0 && lines.every(({ left, right }) => left >= room.left && right <= room.right);
  });
}
