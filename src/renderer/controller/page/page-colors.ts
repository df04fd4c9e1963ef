import { PROJECTION_OPERATOR_DESIGN_TOKENS } from "@lanternquill/projection-core/operator/design-tokens";

/**
 * Sets the operator's colours as custom properties for the style sheets: `raisedPanel` as
 * "--projection-operator-raised-panel".
 */
export function writeOperatorColors(): void {
  for (const [name, color] of Object.entries(PROJECTION_OPERATOR_DESIGN_TOKENS)) {
    const property = name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
    document.documentElement.style.setProperty(`--projection-operator-${property}`, color);
  }
}
