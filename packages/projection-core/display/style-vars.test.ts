/*
 * Checks how a look becomes custom properties for the style sheet. The default look with its 58 px
 * font is the common base. Lengths are expected relative to the window first, then in px of a
 * reference canvas, and the last cases pin down how the smaller font sizes are rounded.
 */
import { expect, test } from "vitest";
import { createBlackProjectionModel } from "./renderer-model";
import { buildProjectionRendererStyleVars, buildProjectionSourceCanvasStyleVars } from "./style-vars";

const { visual } = createBlackProjectionModel();

test("converts the look to custom properties", () => {
  // From 58 px, the previous line gets 86 %, which is 49.88 and rounds to 50. The role gets 52 %,
  // or 30.16, and standby 70 %, or 40.6.
  expect(buildProjectionRendererStyleVars({ visual })).toEqual({
    "--projection-v1-bg": "#000000",
    "--projection-v1-fg": "#ffffff",
    "--projection-v1-font-size": "58px",
    "--projection-v1-previous-font-size": "50px",
    "--projection-v1-role-font-size": "30.16px",
    "--projection-v1-standby-font-size": "40.6px",
    "--projection-v1-font-weight": "600",
    "--projection-v1-line-height": "1.18",
    "--projection-v1-safe-area": "8vmin",
    "--projection-v1-max-width": "86vw",
    "--projection-v1-max-lines": "2",
    fontFamily: "system-ui",
  });
});

test("uses px of the reference canvas", () => {
  // The safe area is 8 % of the shorter side, 1080, and the maximum width is 86 % of 1920.
  expect(buildProjectionSourceCanvasStyleVars({ visual }, { width: 1920, height: 1080 })).toMatchObject({
    "--projection-v1-bg": "#000000",
    "--projection-v1-safe-area": "86.4px",
    "--projection-v1-max-width": "1651.2px",
  });
});

// The previous line is rounded to whole px: 25 gives 21.5 and 75 gives 64.5, and both halves go
// up. The other two sizes keep decimals.
test.each([
  { fontSizePx: 18, previous: "15px", role: "9.36px", standby: "12.6px" },
  { fontSizePx: 25, previous: "22px", role: "13px", standby: "17.5px" },
  { fontSizePx: 75, previous: "65px", role: "39px", standby: "52.5px" },
])(
  "scales the smaller texts with a font size of $fontSizePx px",
  ({ fontSizePx, previous, role, standby }) => {
    expect(buildProjectionRendererStyleVars({ visual: { ...visual, fontSizePx } })).toMatchObject({
      "--projection-v1-previous-font-size": previous,
      "--projection-v1-role-font-size": role,
      "--projection-v1-standby-font-size": standby,
    });
  },
);
