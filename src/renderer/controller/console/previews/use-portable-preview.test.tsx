// @vitest-environment happy-dom
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { rendererModel } from "../../../../../tests/builders/snapshots";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { ProjectionSettingsPreviewResult } from "../../../../common/contract/settings-preview";
import { settle } from "../../controller-page.test-data";
import { changed, liveAt, preparedShow, type SnapshotChange } from "../../prepared-show.test-data";
import { previewContent } from "./preview-content";
import { usePortablePreview } from "./use-portable-preview";

/**
 * A promise lets a test hold back an answer and send it later.
 */
type Answer = ProjectionSettingsPreviewResult | Promise<ProjectionSettingsPreviewResult>;

/**
 * The third language belongs to a phone that isn't shown, because there are only two screens.
 */
const settings = {
  previewSurfaceMode: "projection",
  orientation: "horizontal",
  screens: 2,
  screenLangs: ["de", "en", "de"],
} as const;
const moment = { snapshot: preparedShow(), settings, currentIndex: 7, isBlackout: false };
/**
 * Widens the literal types of the settings, so that a test can switch to the phones.
 */
type Moment = Omit<typeof moment, "settings"> & {
  readonly settings: Parameters<typeof usePortablePreview>[1]["settings"];
};
const onPhones = { ...settings, previewSurfaceMode: "mobile" } as const;

/**
 * The caption names the cue, so a test can tell from the drawn text which request a picture
 * answers.
 */
function picture(cueIndex: number): ProjectionSettingsPreviewResult {
  const model = { ...rendererModel(), text: `Cue ${cueIndex}` };
  return { ok: true, code: "ok", preview: { count: 250, cueIndex, visualUnits: 5, longCueCount: 0, model } };
}

/**
 * Renders the hook with a bridge that records each request, and passes its result through the real
 * preview content. Tests can therefore check both what was requested and what the operator would
 * see.
 */
function previewsOf(
  first: Moment,
  answer: (outputId: string, cueIndex: number) => Answer = (_, cueIndex) => picture(cueIndex),
) {
  const asked: string[] = [];
  const bridge: Pick<ControllerBridge, "getProjectionSettingsPreview"> = {
    // The language is the seventh argument, so three are skipped after the lane. A request without
    // a lane is recorded as "projector", and one without a language ends there, as in "main 7
    // projector".
    getProjectionSettingsPreview: async (outputId, target, lane = "projector", ...[, , , language]) => {
      asked.push([outputId, target, lane, language].filter((part) => part !== undefined).join(" "));
      return answer(outputId, Number(target));
    },
  };
  let shown = first;
  const { result, rerender } = renderHook((next: Moment) => usePortablePreview(bridge, next), {
    initialProps: first,
  });
  return {
    /** Returns the requests since the last call. */
    asked: () => asked.splice(0),
    // Changes add up: a later call keeps the cue or settings of an earlier one.
    show: (change: Partial<Moment>) => {
      shown = { ...shown, ...change };
      return settle(() => rerender(shown));
    },
    /** Returns the caption that the console shows for each output and phone, or the mode of a picture without one. */
    drawn: () => {
      const { projectionOutputs, mobileModels, error } = previewContent({
        ...shown,
        isLive: shown.snapshot.phase === "live",
        screens: shown.settings.screens,
        portablePreview: result.current,
      });
      const models =
        shown.settings.previewSurfaceMode === "mobile"
          ? mobileModels
          : projectionOutputs.map(({ model }) => model);
      // A null model stays null, so a phone without a picture differs from an output that shows a
      // mode such as "standby". An error comes last, after the pictures.
      return [...models.map((model) => model && (model.text || model.mode)), ...(error ? [error] : [])];
    },
  };
}

test("requests new previews only if something that they depend on has changed", async () => {
  const { asked, show } = previewsOf(moment);
  expect(asked()).toEqual(["main 7 projector", "screen-b 7 projector", "screen-c 7 projector"]);
  const push = (change: SnapshotChange) => show({ snapshot: changed(preparedShow(), change) });
  // The viewer count, cloud status and readiness aren't part of the key that the hook compares, so
  // these new snapshot objects must not cause requests.
  await push({ phoneControl: { viewerCount: 43 } });
  await push({ cloudStatus: "connected", showReadiness: { status: "warning" } });
  expect(asked()).toEqual([]);
  await show({ currentIndex: 8 });
  expect(asked()).toHaveLength(3);
  await show({ settings: onPhones });
  // All phones use the first enabled output, and each asks for the language of its own slot.
  expect(asked()).toEqual(["main 8 mobile de", "main 8 mobile en"]);
  // The blackout changes the key and the effect runs again, but it then has nothing to request.
  await show({ isBlackout: true });
  expect(asked()).toEqual([]);
});

test("a live show only needs previews for its phones", async () => {
  const { asked, show, drawn } = previewsOf({ ...moment, snapshot: liveAt(7) });
  const { text } = rendererModel();
  // The captions are there although nothing was requested, so the outputs of a live show don't
  // depend on the bridge.
  expect(drawn()).toEqual([text, text, text]);
  expect(asked()).toEqual([]);
  await show({ settings: onPhones });
  expect(drawn()).toEqual(["Cue 7", "Cue 7"]);
});

const noReply = () => Promise.reject(new Error("The main process is gone."));
test.each<{ readonly name: string; readonly answer: (outputId: string) => Answer; readonly after: string[] }>(
  [
    {
      name: "one of the pictures",
      // Two of three pictures arrive, so the support code ends in "_PARTIAL". In the next case
      // none arrive and the code has no such ending.
      answer: (outputId) => (outputId === "screen-b" ? { ok: false, code: "not_ready" } : picture(8)),
      after: [
        "Cue 8",
        "standby",
        "Cue 8",
        "DOZ Preview Unavailable · DODAZEZEV_CONSOLE_PREVIEW_NOT_READY_PARTIAL",
      ],
    },
    {
      name: "every answer",
      answer: noReply,
      after: [
        "standby",
        "standby",
        "standby",
        "DOZ Preview Unavailable · DODAZEZEV_CONSOLE_PREVIEW_IPC_FAILED",
      ],
    },
  ],
)("without $name no preview is left at an older cue", async ({ answer, after }) => {
  // Cue 7 can be drawn in both cases, so there are old pictures that could wrongly stay when cue 8
  // fails.
  const { show, drawn } = previewsOf(moment, (outputId, cueIndex) =>
    cueIndex === 7 ? picture(7) : answer(outputId),
  );
  await settle();
  expect(drawn()).toEqual(["Cue 7", "Cue 7", "Cue 7"]);
  await show({ currentIndex: 8 });
  expect(drawn()).toEqual(after);
  // Going back replaces the whole batch, which also removes the error.
  await show({ currentIndex: 7 });
  expect(drawn()).toEqual(["Cue 7", "Cue 7", "Cue 7"]);
});

test("a late preview doesn't replace that of a later cue", async () => {
  let send = (_: ProjectionSettingsPreviewResult) => {};
  // The promise runs this callback at once, so the real resolver is in place before the hook asks
  // for anything.
  const late = new Promise<ProjectionSettingsPreviewResult>((resolve) => {
    send = resolve;
  });
  const { show, drawn } = previewsOf(moment, (_, cueIndex) => (cueIndex === 7 ? late : picture(cueIndex)));
  // The move to cue 8 cleans up the effect of cue 7, whose batch is then ignored when it
  // completes.
  await show({ currentIndex: 8 });
  await settle(() => send(picture(7)));
  expect(drawn()).toEqual(["Cue 8", "Cue 8", "Cue 8"]);
});

test.each([
  { mode: settings, drawn: ["blackout", "blackout", "blackout"] },
  { mode: onPhones, drawn: [null, null] },
])("a blackout clears all previews: $drawn", async ({ mode, drawn }) => {
  const previews = previewsOf({ ...moment, settings: mode });
  // The pictures have to arrive first, otherwise the test would pass without anything being
  // cleared.
  await settle();
  await previews.show({ isBlackout: true });
  expect(previews.drawn()).toEqual(drawn);
});
