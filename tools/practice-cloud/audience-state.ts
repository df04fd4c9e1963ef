/*
 * Keeps what the audience should see as an immutable value and turns it into text. `afterCommand`
 * applies one command to a state and returns a new state, and `phoneText` renders a state against
 * the show's lines for one language and one moment. Neither function changes its arguments, so an
 * earlier state stays valid after a later command.
 */
import { formatAccessibilityCaption } from "@lanternquill/projection-core/captions/stage-direction";
import type { ShowDescription, ShowLine } from "../sample-show/make-show-package";
import type { Command } from "./commands";

/** State of one show at one control target, as the commands of the station have set it. */
export interface AudienceState {
  readonly index: number;
  readonly lineId: string | null;
  readonly isLive: boolean;
  readonly broadcastId: string | null;
  readonly isBlackedOut: boolean;
  /** ms since 1970 */
  readonly intermissionUntil: number | null;
  readonly hidesCharacterNames: boolean;
  readonly showsPreviousLine: boolean;
}

export const BEFORE_THE_SHOW: AudienceState = {
  index: 0,
  lineId: null,
  isLive: false,
  broadcastId: null,
  isBlackedOut: false,
  intermissionUntil: null,
  hidesCharacterNames: false,
  showsPreviousLine: false,
};

export function afterCommand(state: AudienceState, command: Command): AudienceState {
  switch (command.type) {
    case "move_to_sequence":
      return { ...state, index: command.index, lineId: command.lineId, intermissionUntil: null };
    case "show_live": {
      // The defaults apply only to missing keys. A `lineId` of null in the command therefore
      // replaces the current line, while a command without `lineId` keeps it.
      const { index = state.index, lineId = state.lineId, payload } = command;
      // The earlier id isn't kept: a command without one sets it to null.
      const broadcastId = payload.broadcastId ?? null;
      return { ...state, index, lineId, broadcastId, isLive: payload.active, intermissionUntil: null };
    }
    case "viewer_blackout":
      return { ...state, isBlackedOut: command.payload.active };
    case "viewer_hide_character_names":
      return { ...state, hidesCharacterNames: command.payload.active };
    case "viewer_show_previous_line":
      return { ...state, showsPreviousLine: command.payload.showPreviousLine };
    case "show_intermission":
      return { ...state, intermissionUntil: command.payload.active ? command.payload.until : null };
  }
}

/** Returns the text on a phone in the audience. Empty during a blackout. */
export function phoneText(
  state: AudienceState,
  { lines, languages }: ShowDescription,
  { language, now }: { readonly language: string; readonly now: number },
): string {
  // The order of these checks is the order of precedence: not live wins over a blackout, and a
  // blackout over an intermission.
  if (!state.isLive) return "The show has not begun.";
  if (state.isBlackedOut) return "";
  // The intermission ends by itself once `now` reaches the stored time, without a further command.
  if (state.intermissionUntil !== null && state.intermissionUntil > now) return "Intermission";
  const shown = lines.slice(
    state.showsPreviousLine ? Math.max(0, state.index - 1) : state.index,
    state.index + 1,
  );
  return shown.map((line) => captionOf(line, state.hidesCharacterNames)).join("\n");

  function captionOf({ kind, roleLabel, texts }: ShowLine, hidesCharacterNames: boolean): string {
    const text = texts[language] ?? texts[languages[0]] ?? "";
    if (kind === "other") return formatAccessibilityCaption(text);
    return roleLabel && !hidesCharacterNames ? `${roleLabel}\n${text}` : text;
  }
}
