/** Colours of the operator console. They are dark, so that the screen doesn't light up the auditorium. */
export const PROJECTION_OPERATOR_DESIGN_TOKENS = Object.freeze({
  shell: "#0A0A0A",
  panel: "#0F0F0F",
  raisedPanel: "#161616",
  footer: "#0B0D10",
  activeCue: "#222222",
  border: "rgba(255, 255, 255, 0.10)",
  text: "#FFFFFF",
  textSecondary: "rgba(255, 255, 255, 0.70)",
  textMuted: "rgba(255, 255, 255, 0.40)",
  danger: "#EF4444",
  warning: "#FBBF24",
  ready: "#34D399",
} as const);
