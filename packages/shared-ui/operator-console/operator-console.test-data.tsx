/*
 * Supplies the data of a complete live show and renders the console with it, so that a test states
 * only what differs. `showConsole` merges a change into a new `liveShow`, puts the result into a
 * host store and renders the console on that store. The function it returns sends later changes
 * through the same store. Changes don't add up: each one starts from `liveShow` again, so a test
 * must repeat what should stay changed.
 */
import { createBlackProjectionModel } from "@lanternquill/projection-core/display/renderer-model";
import { act, cleanup, render } from "@testing-library/react";
import { afterEach } from "vitest";
import { getDozCopy } from "./copy/doz-copy";
import { createOperatorHost, type OperatorHostInput } from "./operator-host";
import { SharedOperatorConsole } from "./shared-operator-console";

// The test's DOM doesn't implement popovers.
HTMLElement.prototype.showPopover ??= () => {};
// Registered for the test files that import this one. A console left over from an earlier test
// would give `getByRole` two matches, and it would throw.
afterEach(cleanup);

/**
 * The tests find buttons by their English names, such as "Go Live", so they depend on this
 * language.
 */
const { operatorShell } = getDozCopy("en").projectionV1;
/**
 * State of a control that can be used. It has no `reason`, so the live toggle gets no tooltip from
 * it.
 */
const free = { disabled: false, reasonKey: null } as const;

/** Host data for a live show with three cues. The second one is current. */
export function liveShow(): OperatorHostInput {
  // Fits handlers with different parameters, because a function may ignore the arguments it is
  // given.
  const done = async () => true;
  // Common base of the cues, which override what differs. `as const` keeps "dialogue" a literal
  // type instead of widening it to `string`.
  const line = { seq: "", role: "", type: "dialogue", isStage: false, master: "" } as const;
  // The order matters: `active`, both indexes of 1 and `currentSequence` "2" below all refer to
  // cue "b". A test that moves to another cue has to change them together.
  const timeline = [
    { ...line, id: "a", seq: "1", role: "BERNARDO", master: "Who's there?" },
    { ...line, id: "b", seq: "2", role: "FRANCISCO", master: "Nay, answer me." },
    { ...line, id: "c", type: "stage_direction", isStage: true, master: "Enter HORATIO." },
  ] as const;
  // The snapshot and actions are new objects on each call, so tests can tell two shows apart by
  // identity. The copy and `free` are shared between calls and must not be modified.
  return {
    snapshot: {
      live: true,
      lowGlare: false,
      shellTone: "tone",
      model: {
        header: {
          copy: operatorShell.header,
          dozVersion: "1.2.3",
          showLive: true,
          controlStatus: "connected",
          liveDisabled: free,
          viewerCount: 7,
          intermission: { until: null, disabled: free, onStart: done, onExtend: done, onEnd: done },
        },
        cue: {
          active: timeline[1],
          copy: { ...operatorShell.cuePanel, loadEarlier: "Earlier lines", loadLater: "Later lines" },
          currentIndex: 1,
          lowGlareMode: false,
          skipStage: true,
          timeline,
        },
        preview: {
          copy: operatorShell.previewPanel,
          previewSurfaceMode: "projection",
          orientation: "horizontal",
          screens: 1,
          screenLangs: ["en", "en", "en"],
          languages: ["en"],
          index: 1,
          showLive: true,
          audienceStateReady: true,
          goLiveAvailable: true,
          blackoutActive: false,
          blackoutNotice: "",
          portablePreview: {
            projectionOutputs: [
              {
                outputId: "main",
                title: "Screen A",
                language: "en",
                profile: "16:9",
                sourceWidth: 1920,
                sourceHeight: 1080,
                aspectRatio: "1920 / 1080",
                metadata: "en · 16:9 · 1920 × 1080",
                state: "Ready",
                stateTone: "ready",
                model: createBlackProjectionModel(),
              },
            ],
            mobileModels: [null],
            standbyText: "Standby",
            testCardLabel: "TEST CARD",
            testCardText: "Projection test card",
            error: null,
          },
        },
        controls: {
          control: { operatorSettings: { qlabControlEnabled: false } },
          copy: operatorShell.controlChannelBar,
          currentSequence: "2",
          footerTone: "tone",
          lowGlareMode: false,
          blackoutActive: false,
          localProjectionCloudBehind: false,
          skipStage: true,
          hideCharacterNames: false,
          showPreviousLine: false,
          skipStageDisabled: false,
          mobileSubtitleControlsDisabled: false,
          qlabControlActive: false,
          showQlabControl: false,
          navigationState: free,
          previousState: free,
          nextState: free,
          blackoutState: free,
        },
      },
    },
    actions: {
      header: { onToggleLive: done },
      cue: { formatRoleLabel: (text) => text, formatCueText: (line) => line.master, jumpTo: done },
      preview: {
        setPreviewSurfaceMode: done,
        setOrientation: done,
        setScreens: done,
        onScreenLanguageChange: done,
      },
      controls: {
        goPrevious: done,
        goNext: done,
        onJumpSequence: done,
        onToggleBlackout: done,
        setSkipStage: done,
        onToggleHideCharacterNames: done,
        onToggleShowPreviousLine: done,
        onResyncLocalProjectionToCloud: done,
        setQlabControlActive: done,
        // Must return something that React can draw, so the promise from `done` would not do here.
        renderQlabControl: () => null,
      },
    },
  };
}

/**
 * The model uses the same four names, which lets `changedShow` treat both records alike.
 */
type Panel = keyof OperatorHostInput["actions"];

/** Changes to the data or handlers of the panels. */
export type PanelChange = {
  /**
   * Data and handlers are mixed in one object for each panel, as in `{ header: { showLive: false,
   * onToggleLive } }`.
   */
  readonly [Name in Panel]?: Partial<
    OperatorHostInput["snapshot"]["model"][Name] & OperatorHostInput["actions"][Name]
  >;
};

/**
 * Merges one level deep within each panel. A nested record such as `intermission` is replaced, not
 * merged.
 */
export function changedShow(change: PanelChange): OperatorHostInput {
  const { snapshot, actions } = liveShow();
  // Runs once for the model and once for the actions with the same change, so both results carry
  // all of its keys. With `showLive` and `onToggleLive` in the change, the model and the actions
  // of the header each get both.
  const over = <Records extends Record<Panel, object>>(records: Records): Records => ({
    ...records,
    header: { ...records.header, ...change.header },
    cue: { ...records.cue, ...change.cue },
    preview: { ...records.preview, ...change.preview },
    controls: { ...records.controls, ...change.controls },
  });
  // Only `model` and the actions take the change. Other fields of the snapshot, such as
  // `lowGlare`, keep the values from `liveShow`.
  return { snapshot: { ...snapshot, model: over(snapshot.model) }, actions: over(actions) };
}

/** Renders the console. Returns a function that updates the host's data. */
export function showConsole(change: PanelChange = {}): (next: PanelChange) => void {
  const store = createOperatorHost(changedShow(change));
  render(<SharedOperatorConsole host={store.host} />);
  // `act` applies the resulting render before it returns, so the test can check the page on the
  // next line. The console stays mounted, and open dialogs are not reset by a new render call.
  return (next) => act(() => store.update(changedShow(next)));
}
