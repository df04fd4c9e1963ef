/*
 * Shows one cue, or a message if there is no line or its text is still on its way. `CueDisplay`
 * settles those cases first, then renders a stage direction as text alone, and otherwise a spoken
 * line with its role and the lingering previous line. `lineText` picks the text for both kinds of
 * cue.
 */
import { type CueLine, isPendingLine, isStageLine, type LingeringLine } from "./cue-line";
import { isRtlLanguageTag } from "./text-direction";

// The phones show these texts in English, whatever the language of the show.
const SYNCING = "Syncing subtitles...";
const NO_LINE = "No subtitles are active for this export.";
const NO_TEXT = "(empty)";

export type CueDisplayProps = {
  readonly line: CueLine | null;
  readonly language: string;
  readonly previous: LingeringLine | null;
};

/** Renders a cue as an audience phone shows it. */
export function CueDisplay({ line, language, previous }: CueDisplayProps) {
  // Comes before the stage check, so a pending stage direction also shows the waiting message.
  if (!line || isPendingLine(line)) {
    return <p className="viewer-live-screen__empty">{line ? SYNCING : NO_LINE}</p>;
  }

  const dir = isRtlLanguageTag(language) ? "rtl" : "ltr";
  const text = lineText(line, language);
  // Returns early, so neither a role nor the previous line appears with a stage direction.
  if (isStageLine(line)) {
    return (
      <div className="viewer-live-screen__cue viewer-live-screen__cue--stage" dir={dir}>
        <p className="viewer-live-screen__text">{text ?? NO_TEXT}</p>
      </div>
    );
  }
  // With a new speaker, the old name and text stand above the new name. With the same speaker, the
  // name appears once, above both texts. If `previous` is null, `sameRole` is undefined and
  // matches neither condition.
  return (
    <div className="viewer-live-screen__cue" dir={dir}>
      {previous?.sameRole === false && (
        <div className="viewer-live-screen__linger">
          <RoleLabel role={previous.prevRole} />
          <LingerText text={previous.text} dir={dir} />
        </div>
      )}
      <RoleLabel role={line.role} />
      {previous?.sameRole && (
        <div className="viewer-live-screen__linger">
          <LingerText text={previous.text} dir={dir} />
        </div>
      )}
      <p className="viewer-live-screen__text">
        {text ?? <span className="viewer-live-screen__empty-text">{NO_TEXT}</span>}
      </p>
    </div>
  );
}

function RoleLabel({ role }: { readonly role: string | null }) {
  const label = role?.trim();
  // A role that is null or blank renders nothing, so no empty paragraph is left.
  return label ? <p className="viewer-live-screen__role">{label}</p> : null;
}

function LingerText({ text, dir }: { readonly text: string; readonly dir: string }) {
  return (
    <p className="viewer-live-screen__linger-text" dir={dir}>
      {text}
    </p>
  );
}

function lineText({ translations }: CueLine, language: string): string | undefined {
  // The requested language comes first, then the others in object order. For "de" with a blank
  // German text and "Hi" in English, the result is "Hi". It is undefined if all are blank.
  const texts = [translations[language] ?? "", ...Object.values(translations)];
  return texts.map((text) => text.trim()).find((text) => text !== "");
}
