import { beforeEach, expect, test } from "vitest";
import { projectionSnapshot } from "../../../tests/builders/snapshots";
import type { ProjectionOutputSnapshot } from "../../common/contract/projection-snapshot";
import { PROJECTION_WINDOW_REQUESTS } from "../../common/contract/requests/projection-window-requests";
import type { RequestHandler, RequestSender } from "../../shell/contract";
import { NativeReadinessTracker } from "../show/readiness/readiness-tracker";
import { createWindowAnswers } from "./answer";
import { registerProjectionRenderIpc } from "./render-acknowledgement";

const page: RequestSender = { pageId: 1, frameUrl: "lanternquill-app://app/projection/index.html" };
const otherPage: RequestSender = { ...page, pageId: 2 };
/**
 * Page 3 has the same address as the others but belongs to no output, so only its page number can
 * give it away.
 */
const stranger: RequestSender = { ...page, pageId: 3 };

let shown: ProjectionOutputSnapshot;
let isOpen: boolean;
let isOtherOpen: boolean;
let readiness: NativeReadinessTracker;
let broadcasts: number;
let ask: (name: string, sender: RequestSender, argument?: unknown) => unknown;
beforeEach(() => {
  shown = projectionSnapshot();
  isOpen = true;
  isOtherOpen = false;
  readiness = new NativeReadinessTracker();
  broadcasts = 0;
  const handlers = new Map<string, RequestHandler>();
  registerProjectionRenderIpc({
    ...createWindowAnswers(
      { handle: (name, handler) => handlers.set(name, handler) },
      {
        isTrustedSender: () => false,
        // The page number is used as an index: 1 gives "main", 2 gives "screen-b", and 3 lies past
        // the end and becomes null.
        getProjectionOutputId: ({ pageId }) => ([null, "main", "screen-b"] as const)[pageId] ?? null,
      },
    ),
    readiness,
    manager: {
      getProjectionState: () => ({
        open: isOpen,
        outputs: [
          { outputId: "main", open: isOpen, displayId: isOpen ? "2" : null, recovery: "none" },
          { outputId: "screen-b", open: isOtherOpen, displayId: isOtherOpen ? "3" : null, recovery: "none" },
        ],
      }),
      // The output and display come from the caller, the rest from `shown`. A report is therefore
      // compared with the same revision and cue for both outputs.
      projectionSnapshot: (outputId, displayId) => ({ ...shown, outputId, displayId }),
      broadcastControllerSnapshot: () => {
        broadcasts += 1;
      },
      // Deliberately not counted: `broadcasts` stands for immediate console updates only, not for
      // those that still wait for other outputs.
      broadcastControllerAfterOutputs: () => undefined,
    },
  });
  ask = (name, sender, argument) => handlers.get(name)?.(sender, argument);
});

/**
 * Has to agree with the revision, mode and cue index of the snapshot from the builder. The ignored
 * reports below each change one thing about it.
 */
const drawn = { revision: 7, mode: "cue", cueIndex: 1, viewportFit: "fit" } as const;
const acknowledge = (acknowledgement: unknown, sender = page) =>
  ask(PROJECTION_WINDOW_REQUESTS.acknowledgeRender.name, sender, acknowledgement);

/**
 * The other conditions are passed as fulfilled, which leaves the recorded acknowledgement of
 * "main" to decide the result.
 */
const isTestCuePassed = () =>
  readiness.evaluate({
    packageValidated: true,
    encryptedCacheReady: true,
    selectedLanguagesMaterialized: true,
    outputsHealthy: true,
    recoveryLedgerWritable: true,
    sleepProtectionActive: true,
    configuredOutputIds: ["main"],
    mappedOutputIds: ["main"],
  }).checks.testCuePassed;

test("only sends a snapshot to the page of an open projection window", () => {
  expect(ask(PROJECTION_WINDOW_REQUESTS.getSnapshot.name, page)).toEqual(shown);
  expect(() => ask(PROJECTION_WINDOW_REQUESTS.getSnapshot.name, stranger)).toThrow("untrusted");
  isOpen = false;
  // The page still belongs to "main", but a closed output has no display and so no picture. The
  // refusal is the same as for a stranger.
  expect(() => ask(PROJECTION_WINDOW_REQUESTS.getSnapshot.name, page)).toThrow("untrusted");
});

test("a picture that doesn't fit is reported, but doesn't count as rehearsed until it fits", () => {
  acknowledge({ ...drawn, viewportFit: "overflow" });
  expect(readiness.viewportFit("main")).toBe("overflow");
  expect(isTestCuePassed()).toBe(false);
  acknowledge(drawn);
  expect(readiness.viewportFit("main")).toBe("fit");
  expect(isTestCuePassed()).toBe(true);
});

test("updates the console once, when every output has painted the picture", () => {
  isOtherOpen = true;
  acknowledge(drawn);
  // "screen-b" is open and still pending after the first report, so the console has to wait for
  // the second.
  expect(broadcasts).toBe(0);
  acknowledge(drawn, otherPage);
  expect(broadcasts).toBe(1);
});

test.each([
  { name: "an older revision", acknowledgement: { ...drawn, revision: 6 } },
  { name: "black while the window should show a cue", acknowledgement: { ...drawn, mode: "blackout" } },
  { name: "another cue", acknowledgement: { ...drawn, cueIndex: null } },
  { name: "a record with an unknown field", acknowledgement: { ...drawn, colour: "red" } },
  { name: "another page", acknowledgement: drawn, sender: stranger },
])("ignores a report of $name", ({ acknowledgement, sender }) => {
  // Where a row names no sender, undefined selects the default, which is the page of "main".
  acknowledge(acknowledgement, sender);
  expect(readiness.viewportFit("main")).toBe("pending");
  expect(broadcasts).toBe(0);
});

test("ignores the report of a window that has just been closed", () => {
  isOpen = false;
  acknowledge(drawn);
  expect(readiness.viewportFit("main")).toBe("pending");
});
