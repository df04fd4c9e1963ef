// @vitest-environment happy-dom
import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { CueDisplay, type CueDisplayProps } from "./cue-display";

/**
 * The spaces around the role check that the label is trimmed.
 */
const line = { id: "line-7", role: " FRANCISCO ", type: null, translations: { en: "Nay, answer me." } };
const previous = { text: "Who's there?", sameRole: false, prevRole: "BERNARDO" };

// `change` holds the props that differ from a plain spoken line, and `shown` the expected
// paragraphs from top to bottom. The order matters: a new speaker's name stands between the two
// texts, while an unchanged speaker's name stands once above both. The pending line is also a
// stage direction, to show that the waiting message takes precedence.
test.each<{ readonly name: string; readonly change: Partial<CueDisplayProps>; readonly shown: string[] }>([
  { name: "a spoken line", change: {}, shown: ["FRANCISCO", "Nay, answer me."] },
  {
    name: "a line after one of another speaker",
    change: { previous },
    shown: ["BERNARDO", "Who's there?", "FRANCISCO", "Nay, answer me."],
  },
  {
    name: "a line after one of the same speaker",
    change: { previous: { ...previous, sameRole: true } },
    shown: ["FRANCISCO", "Who's there?", "Nay, answer me."],
  },
  {
    name: "a line without a text",
    change: { line: { ...line, translations: { en: " " } } },
    shown: ["FRANCISCO", "(empty)"],
  },
  {
    name: "a stage direction",
    change: { line: { ...line, type: "stage_direction" }, previous },
    shown: ["Nay, answer me."],
  },
  {
    name: "a stage direction that is only marked by its role",
    change: { line: { ...line, role: "s.d." } },
    shown: ["Nay, answer me."],
  },
  {
    name: "a sound whose role looks like a stage direction",
    change: { line: { ...line, role: "SD", type: "Accessibility-Caption" } },
    shown: ["SD", "Nay, answer me."],
  },
  {
    name: "a line that has not arrived, stage direction or not",
    change: { line: { ...line, id: " pending-7", type: "sd" } },
    shown: ["Syncing subtitles..."],
  },
  { name: "no line", change: { line: null }, shown: ["No subtitles are active for this export."] },
])("shows $name", ({ change, shown }) => {
  // The spread comes last so that a row can override any prop, even `line` with null.
  const { container } = render(<CueDisplay line={line} language="en" previous={null} {...change} />);
  // Names, previous text and messages are all `p` elements, so comparing the whole list also
  // catches a paragraph that shouldn't be there.
  expect([...container.querySelectorAll("p")].map(({ textContent }) => textContent)).toEqual(shown);
});
