/*
 * Checks the snapshot that the controller window receives, built from a show that runs on doubles
 * for the shell and its windows. One test covers a show without package or services, one follows
 * an output through loss and recovery, and a table changes a running show in one respect per row.
 * The expectations name only the fields that matter to the case, because toMatchObject ignores
 * other properties.
 */
import { expect, test, vi } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import {
  emptyShow,
  importedShow,
  openShow,
  type RunningShow,
  replaceParts,
  runningShow,
} from "../../../tests/builders/running-show";
import { ShellDouble } from "../../../tests/shell-double/shell-double";
import { applyProjection } from "./actions/show-change";
import { currentSnapshot } from "./controller-snapshot";
import { idleCloudPackageLibrary } from "./services/cloud-package-library";
import { idleControlSession } from "./services/control-session";

test("is complete before any service has started", () => {
  const shell = new ShellDouble();
  // The region is dropped on the way to the snapshot: the system reports "pt-BR" and the windows
  // get "pt".
  shell.desktop.systemLocale = "pt-BR";
  expect(currentSnapshot(emptyShow({}, shell))).toMatchObject({
    phase: "no_package",
    dozAccess: "locked",
    locale: "pt",
    package: null,
    localStatus: "not_ready",
    projection: {
      cueContext: { count: 0, currentIndex: null },
      outputs: [{ outputId: "main", open: false, model: { mode: "blackout" } }],
    },
    phoneControl: { status: "disconnected", requiresUnlock: true },
    update: { status: "unavailable", candidateId: null, canInstall: false },
    showReadiness: { status: "blocked" },
  });
});

test("a live output that was lost is also black in the console", async () => {
  const { shell, show, windows } = runningShow();
  applyProjection(show, { ...show.projectionState, showLive: true, blackoutActive: false });
  windows.openNamedProjection("main", "2");
  // Starts from outputs without a pending recovery. Otherwise the first reading could already
  // contain a black picture.
  windows.clearProjectionRecovery();
  const pictures = () => currentSnapshot(show).projection.outputs.map(({ model }) => model.mode);
  expect(pictures()).toEqual(["cue", "cue", "cue"]);
  shell.windows.last.page.die();
  // Gives callbacks that are still queued after the page's death a turn before the pictures are
  // read.
  await new Promise((resolve) => setTimeout(resolve));
  expect(pictures()).toEqual(["blackout", "cue", "cue"]);
  // Clearing the recovery alone brings the captions back in the snapshot, as the blackening
  // depends on the recovery and not on the projection state.
  windows.clearProjectionRecovery();
  expect(pictures()).toEqual(["cue", "cue", "cue"]);
  // Display 2 is the one on which "main" was opened, so only the first of the three outputs turns
  // black.
  shell.displays.unplug(2);
  expect(pictures()).toEqual(["blackout", "cue", "cue"]);
});

// Each row gets its own running show, changes it in "when" and names the part of the snapshot that
// must follow. Arrays have to match in length, so an empty object stands for an output whose
// fields don't matter.
test.each<{ name: string; when: (running: RunningShow) => void; expected: object }>([
  {
    name: "a valid show without outputs is ready",
    when: () => undefined,
    expected: { phase: "package_ready", localStatus: "ready", showReadiness: { status: "ready" } },
  },
  {
    name: "an output that wasn't rehearsed only causes a warning",
    // The fit is recorded as well, so that the missing test card is what remains and the status is
    // "warning" instead of "blocked".
    when: ({ show, windows }) => {
      windows.openNamedProjection("main", "2");
      show.readinessTracker.recordViewportFit("main", "fit");
    },
    expected: {
      showReadiness: { status: "warning", checks: { sleepProtectionActive: true, testCardPassed: false } },
      projection: { outputs: [{ open: true, displayId: "2", viewportFit: "fit" }, {}, {}] },
    },
  },
  {
    name: "missing translations block the output that shows this language",
    when: ({ show, windows }) => {
      const { verified, ...imported } = importedShow();
      const [first, ...others] = verified.cues.cues;
      // The texts hold a single space rather than nothing: a translation that is only white space
      // must count as missing. The other cues keep theirs, so one cue is enough to block.
      const cues = [{ ...first, texts: { en: " ", de: " " } }, ...others] as typeof verified.cues.cues;
      openShow(show, { ...imported, verified: { ...verified, cues: { ...verified.cues, cues } } });
      windows.openNamedProjection("main", "2");
    },
    expected: { showReadiness: { status: "blocked", checks: { selectedLanguagesMaterialized: false } } },
  },
  {
    name: "an expired package only locks out operators who haven't unlocked it yet",
    when: ({ show }) => {
      // Only the admission is replaced. The package stays open, which is why the local status is
      // still "ready" while the readiness is blocked.
      replaceParts(show, {
        packageAdmission: { activate: vi.fn(), isValid: () => false, trustServiceTime: vi.fn() },
      });
    },
    expected: {
      localStatus: "ready",
      showReadiness: { status: "blocked", checks: { packageValidated: false } },
    },
  },
  {
    name: "an End Show that couldn't be saved can be repeated, even without the phones",
    // The idle session has no end to confirm, so the offer to retry has to come from the failed
    // local recovery.
    when: ({ show, access }) => {
      show.services = { ...show.services, connectedControl: idleControlSession };
      access.isEndFailed = true;
    },
    expected: { cloudEnd: { unconfirmed: false, retryAvailable: true, localRecoveryFailed: true } },
  },
  {
    name: "the operator's choice of a display overrides the package's",
    when: ({ windows }) => windows.rememberDisplay("screen-b", "3"),
    expected: { projection: { outputs: [{ expectedDisplayId: null }, { expectedDisplayId: "3" }, {}] } },
  },
  {
    name: "a language whose code is too long for the contract doesn't stop the updates",
    when: ({ show }) => {
      // The code has 47 characters: "en" and five parts of nine. The expected 29 characters are
      // "en" with three whole parts, so the cut must not leave half a part at the end.
      const language = `en${"-abcdefgh".repeat(5)}`;
      const imported = replaceAt(importedShow(), "verified.manifest.languages", [language]);
      openShow(show, replaceAt(imported, "verified.profiles.profiles.0.preset.language", language));
    },
    expected: {
      package: { languages: ["en-abcdefgh-abcdefgh-abcdefgh"] },
      projection: { outputs: [{ model: { language: "en-abcdefgh-abcdefgh-abcdefgh" } }, {}, {}] },
    },
  },
  {
    name: "more shows than the contract allows don't stop the updates",
    when: ({ show }) => {
      // The same row is repeated 101 times, one more than the 100 that the snapshot keeps. Uncut,
      // the list would make the schema reject the whole snapshot.
      const row = { projectName: "Hamlet", updatedAt: "2030-03-01T12:00:00.000Z" };
      const projectId = "7a1d4c9b-62e8-4b07-a3f5-90c1de84b532";
      const library = {
        ...idleCloudPackageLibrary.snapshot(),
        status: "ready" as const,
        unavailableProjects: Array.from({ length: 101 }, () => ({ ...row, projectId })),
      };
      show.services = {
        ...show.services,
        cloudPackages: { ...idleCloudPackageLibrary, snapshot: () => library },
      };
    },
    expected: { cloudPackages: { status: "ready" } },
  },
])("$name", ({ when, expected }) => {
  const running = runningShow();
  when(running);
  expect(currentSnapshot(running.show)).toMatchObject(expected);
});
