/*
 * Checks that absent optional fields of a simulated line become null or an empty record, and that
 * lines keep their array order even where seq says otherwise.
 */
import { expect, test } from "vitest";
import { projectionPayloadFromSimulationPayload } from "./payload";

test("adds the missing fields to simulated lines and keeps their order", () => {
  const payload = projectionPayloadFromSimulationPayload({
    script: {
      masterLang: "de",
      lines: [
        { id: "b", seq: 2 },
        { id: "a", seq: 1, role: "FAUST", type: "dialogue", translations: { de: "Habe nun, ach!" } },
      ],
    },
    flaggedLineIds: ["a"],
  });
  // The strict comparison also fails on a characterMap key that is present but undefined.
  expect(payload).toStrictEqual({
    masterLanguage: "de",
    lines: [
      { id: "b", role: null, type: null, translations: {} },
      { id: "a", role: "FAUST", type: "dialogue", translations: { de: "Habe nun, ach!" } },
    ],
  });
});
