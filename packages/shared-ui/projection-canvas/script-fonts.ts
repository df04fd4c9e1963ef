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
 * font that it thickens itself, which reads badly from the last row. "Noto Sans" comes first. Otherwise, on a computer
 * without the caption's font, spaces and commas would come from the Arabic one, whose lines are higher.
 */
export const SCRIPT_FONTS = ["Noto Sans", ...SCRIPTS.map((script) => `Noto Sans ${script}`)]
  .map((family) => `"${family}"`)
  .join(", ");
