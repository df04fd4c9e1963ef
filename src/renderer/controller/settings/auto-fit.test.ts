// @vitest-environment happy-dom
import { screen } from "@testing-library/dom";
import { fireEvent } from "@testing-library/react";
import { beforeEach, expect, test } from "vitest";
import { rendererModel } from "../../../../tests/builders/snapshots";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";
import type { ProjectionSettingsPreviewResult } from "../../../common/contract/settings-preview";
import { scriptedBridge, settle } from "../controller-page.test-data";
import { preparedShow } from "../prepared-show.test-data";
import { createProjectionSettingsPanel } from "./native-projection-settings-host";

const enabledCount = preparedShow().projection.outputs.filter(({ enabled }) => enabled).length;

let sent: UpdateProjectionSettingsRequest[];
let failure: string;
/** Length of the longest cue by output. An output without one fails. */
let longestCue: { [outputId: string]: number };
let fits: (() => void)[];
let leave: () => Promise<void>;

beforeEach(async () => {
  sent = [];
  failure = "";
  fits = [];
  longestCue = { main: 40, "screen-b": 40, "screen-c": 40 };
  const { bridge } = scriptedBridge({
    getProjectionSettingsPreview: (outputId, target) =>
      new Promise<ProjectionSettingsPreviewResult>((resolve) => {
        const visualUnits = longestCue[outputId];
        const preview = {
          count: 250,
          cueIndex: 0,
          visualUnits: visualUnits ?? 0,
          longCueCount: 0,
          model: rendererModel(),
        };
        const result: ProjectionSettingsPreviewResult =
          target === "longest" && visualUnits === undefined
            ? { ok: false, code: "internal_error" }
            : { ok: true, code: "ok", preview };
        if (target === "longest") fits.push(() => resolve(result));
        else resolve(result);
      }),
    updateProjectionSettings: async (request) => {
      sent.push(request);
      return { ok: true, code: "ok" };
    },
  });
  const root = document.createElement("div");
  document.body.replaceChildren(root);
  const panel = createProjectionSettingsPanel({
    root,
    bridge,
    onReturnToConsole: async () => {},
    reportError: (message) => {
      failure = message;
    },
  });
  await settle(() => panel.render(preparedShow(), true));
  leave = () => settle(() => panel.render(preparedShow(), false));
  await settle(() => fireEvent.click(screen.getByRole("button", { name: "Unified Settings" })));
  sent = [];
});

const press = (name: string) => settle(() => fireEvent.click(screen.getByRole("button", { name })));
const answerFits = () => settle(() => fits.forEach((answer) => void answer()));

test("sets the text size of every edited screen", async () => {
  await press("Auto");
  await answerFits();
  expect(sent).toHaveLength(enabledCount);
  for (const { setup, preset } of sent) {
    expect(setup.fontSizeMode).toBe("auto");
    expect(preset.fontSizePx).toBeGreaterThanOrEqual(50);
  }
});

test("changes no screen if the calculation fails for one", async () => {
  longestCue = {};
  await press("Auto");
  await answerFits();
  expect(sent).toEqual([]);
  expect(failure).toContain("DODAZEZEV_SETTINGS_PREVIEW_INTERNAL_ERROR");
});

test("is dropped if the operator has changed something meanwhile", async () => {
  await press("Auto");
  await press("Top");
  const own = sent.length;
  await answerFits();
  expect(sent).toHaveLength(own);
});

test("changes nothing after the operator has left the settings", async () => {
  await press("Auto");
  await leave();
  await answerFits();
  expect(sent).toEqual([]);
});

test("safe mode fits the text into two lines, even if there were more before", async () => {
  const safeMode = screen.getByRole<HTMLInputElement>("checkbox", { name: "Safe Mode" });
  if (safeMode.checked) await settle(() => fireEvent.click(safeMode));
  expect(sent.at(-1)?.setup.bestModeEnabled).toBe(false);
  await settle(() => fireEvent.change(screen.getByLabelText("Max lines"), { target: { value: "6" } }));
  await press("Auto");
  await answerFits();
  expect(sent.at(-1)).toMatchObject({ preset: { maxLines: 6, fontSizePx: 50 } });
  await settle(() => fireEvent.click(safeMode));
  await answerFits();
  expect(sent.at(-1)).toMatchObject({
    preset: { maxLines: 2, fontSizePx: 69 },
    setup: { bestModeEnabled: true },
  });
});
