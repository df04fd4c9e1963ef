import { expect, test, vi } from "vitest";
import { getDozCopy } from "./doz-copy";

vi.mock("@lanternquill/texts/locales/de", () => ({
  de: {
    console: { header: { operatorLabel: "Bedienung", intermission: { end: "Pause beenden" } } },
    projectorSettings: {
      shared: {
        summary: "Vor der Probe einrichten.",
        recovery: { backWithoutSaving: "Zurück", backWithoutSavingTooltip: "Ohne Speichern zurück" },
      },
    },
  },
}));
// An empty table, so that every French text has to come from the fallback.
vi.mock("@lanternquill/texts/locales/fr", () => ({ fr: {} }));

test("combines the console's own translations with those that it shares with other windows", () => {
  // "de-CH" has no table of its own and uses the German one. Texts that the German table above
  // lacks, such as "Go Live", are expected in English.
  const { operatorShell, projectionSetup, projectionWindow } = getDozCopy("de-CH").projectionV1;
  expect(operatorShell.header).toMatchObject({
    operatorLabel: "Bedienung",
    goLive: "Go Live",
    viewersLabel: "Viewers:",
    intermission: { title: "Intermission", end: "Pause beenden" },
  });
  expect(projectionSetup).toMatchObject({
    title: "Projector Settings",
    subtitle: "Vor der Probe einrichten.",
    screenLabels: { a: "Screen A" },
    help: { languageLocked: expect.any(String), safeModeFixesTwoLines: "Safe Mode fixes this at 2 lines." },
    labels: { emptyCueMode: "Empty cue behavior", presetName: "Preset name" },
    options: { off: "Off", blank: "Blank" },
    actions: { backWithoutSaving: "Zurück", restoreShowPreset: "Restore Show Preset", testCard: "Test card" },
    tooltips: { backWithoutSaving: "Ohne Speichern zurück" },
    statusMessages: { returnWithoutSavingAvailable: "Settings were not saved." },
  });
  expect(projectionWindow.testCardLabel).toBe("TEST CARD");
});

test("returns a separate record for each language, and the same one every time", () => {
  // toBe compares identity, so both spellings have to lead to the same cached record. The English
  // check then shows that merging the German texts hasn't changed the English ones.
  expect(getDozCopy("de")).toBe(getDozCopy(" DE "));
  expect(getDozCopy()).toBe(getDozCopy("en-GB"));
  expect(getDozCopy("en").projectionV1.operatorShell.header.intermission.end).toBe("End intermission");
  expect(getDozCopy("fr").projectionV1.operatorShell.header.operatorLabel).toBe("Operator");
});
