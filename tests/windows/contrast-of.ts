/*
 * Measures contrast inside the page by painting the real colours onto a canvas of one pixel. The
 * backgrounds go on from the root element down to the text, so translucent ones blend as on
 * screen, and then the text or outline colour goes on top.
 */
import type { Locator } from "playwright-core";

/**
 * Returns the contrast ratio of a text or of its outline to the background, from 1 to 21. Takes the opacity of both into
 * account.
 */
export function contrastOf(text: Locator, part: "color" | "outlineColor" = "color"): Promise<number> {
  return text.evaluate((element, measured) => {
    const canvas = new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true });
    if (!canvas) throw new Error("There is no canvas to mix colours on.");
    const paint = (color: string) => {
      canvas.fillStyle = color;
      canvas.fillRect(0, 0, 1, 1);
    };
    let brightness = 1;
    const luminance = () => {
      const [red = 0, green = 0, blue = 0] = [...canvas.getImageData(0, 0, 1, 1).data].map((value) => {
        const share = (value / 255) * brightness;
        return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
      });
      return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
    };

    const ancestors: Element[] = [];
    for (let part: Element | null = element; part; part = part.parentElement) ancestors.unshift(part);
    for (const part of ancestors) {
      const { backgroundColor, filter } = getComputedStyle(part);
      paint(backgroundColor);
      // Nested filters multiply: 0.5 inside 0.5 leaves a quarter of the brightness.
      brightness *= Number(/brightness\((.+?)\)/.exec(filter)?.[1] ?? 1);
    }
    // Must be read before the next paint covers the background.
    const below = luminance();
    paint(getComputedStyle(element)[measured]);
    const [darker = 0, lighter = 0] = [below, luminance()].sort((a, b) => a - b);
    // White on black gives (1 + 0.05) / (0 + 0.05) = 21, equal colours give 1.
    return (lighter + 0.05) / (darker + 0.05);
  }, part);
}
