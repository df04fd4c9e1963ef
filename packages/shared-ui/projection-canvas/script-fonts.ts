const SCRIPTS = [
  "Arabic",
  "Hebrew",
  "Armenian",
  "Georgian",
  "Devanagari",
  "Bengali",
  "Gurmukhi",
  "Gujarati",
  "Oriya",
  "Tamil",
  "Telugu",
  "Kannada",
  "Malayalam",
  "Sinhala",
  "Thai",
  "Lao",
  "Khmer",
  "Myanmar",
  "Ethiopic",
] as const;

/**
 * Font families for letters that a caption's own font lacks. Without them, the browser draws such letters in a regular
 * font that it thickens itself, which reads badly from the last row.
 */
export const SCRIPT_FONTS = SCRIPTS.map((script) => `"Noto Sans ${script}"`).join(", ");
