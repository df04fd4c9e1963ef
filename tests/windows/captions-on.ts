import type { Page } from "playwright-core";
import { expect } from "vitest";

export type Captions = Readonly<Record<string, { readonly text: string; readonly lines: number[][] }>>;

/** Matches captions with the same lines in almost the same place, because previews are scaled. */
export function about(captions: Captions): Captions {
  const closeTo = (share: number): number => expect.closeTo(share, 2);
  return Object.fromEntries(
    Object.entries(captions).map(([language, { text, lines }]) => [
      language,
      { text, lines: lines.map((line) => line.map(closeTo)) },
    ]),
  );
}

/** Returns the captions of a page by language. The position of each line is relative to the size of its canvas. */
export function captionsOn(page: Page): Promise<Captions> {
  return page.evaluate(() => {
    const linesOf = (text: Element, canvas: DOMRect) => {
      const range = document.createRange();
      range.selectNodeContents(text);
      // Each phrase of a line has its own rectangle, because lines can break between phrases.
      const byTop = Map.groupBy(range.getClientRects(), ({ top }) => Math.round(top));
      return [...byTop.values()].map((parts) => {
        const xs = parts.flatMap(({ left, right }) => [left, right]);
        const ys = parts.flatMap(({ top, bottom }) => [top, bottom]);
        return [
          ...[Math.min(...xs), Math.max(...xs)].map((x) => (x - canvas.left) / canvas.width),
          ...[Math.min(...ys), Math.max(...ys)].map((y) => (y - canvas.top) / canvas.height),
        ];
      });
    };
    const captions = [...document.querySelectorAll(".projectionV1Root")]
      // The controller keeps hidden previews of its other views.
      .filter((canvas) => canvas.checkVisibility())
      .map((canvas) => {
        const content = canvas.querySelector<HTMLElement>(".projectionV1Content");
        const text = canvas.querySelector(".projectionV1Content > .projectionV1Text");
        if (!content || !text) throw new Error("There is no place for a caption.");
        return [
          content.lang,
          { text: text.textContent, lines: linesOf(text, canvas.getBoundingClientRect()) },
        ];
      });
    return Object.fromEntries(captions);
  });
}

/** Returns the pages of the projection windows. */
export function outputPages(controller: Page): readonly Page[] {
  const pages = controller.context().pages();
  return pages.filter((page) => page.url().endsWith("/projection/index.html"));
}

export async function captionsOnOutputs(controller: Page): Promise<Captions> {
  return Object.assign({}, ...(await Promise.all(outputPages(controller).map(captionsOn))));
}
