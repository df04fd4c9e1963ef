/*
 * Builds filled-in example values for the controller, the projection windows and the package
 * lists. The small builders feed the large one: the controller's snapshot takes its packages and
 * outputs from the others, so a change to one of them shows there too. Ids are derived from a
 * number, which ties a cached package to the cloud package with the same number. Dates are written
 * out and not taken from the clock.
 */
import { createBlackProjectionModel } from "@lanternquill/projection-core/display/renderer-model";
import { PROJECTION_OUTPUT_IDS, type ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import {
  DEFAULT_PROJECTION_SETUP_STATE,
  presentProjectionSettings,
} from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { CloudPackages } from "../../src/common/contract/cloud-packages";
import type { ProjectionOutputRuntime } from "../../src/common/contract/controller-projection";
import type { DodazezevSnapshot } from "../../src/common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../src/common/contract/package-summary";
import type { ProjectionOutputSnapshot } from "../../src/common/contract/projection-snapshot";

/**
 * The current caption, the previous line and the controller's three cues all share this text. A
 * test that must tell them apart needs the role label, the index or the cue number.
 */
const caption = "Wer ist da? Nein, antwortet mir: Halt, und gebt euch zu erkennen!";

/**
 * Pads the number to the twelve digits of the last group, so 201 gives an id that ends in
 * 000000000201. The fixed digits 4 and 8 keep the form of a version 4 UUID. Longer numbers aren't
 * cut and would break that form.
 */
export function uuid(last: number): string {
  return `00000000-0000-4000-8000-${String(last).padStart(12, "0")}`;
}

/** An output that shows a caption in its own window. */
export function outputRuntime(outputId: ProjectionOutputId = "main"): ProjectionOutputRuntime {
  // The argument changes only the output id and the profile id, for example `profile-main`. Each
  // output names display "2", which is the second display in the controller's snapshot and has the
  // same size as this viewport.
  return {
    outputId,
    enabled: true,
    profileId: `profile-${outputId}`,
    language: "de",
    expectedDisplayId: "2",
    open: true,
    displayId: "2",
    recovery: "none",
    viewportFit: "fit",
    viewport: { width: 1920, height: 1080 },
    settings: {
      ...presentProjectionSettings({
        preset: DEFAULT_PROJECTION_PRESET,
        setup: DEFAULT_PROJECTION_SETUP_STATE,
      }),
      dirty: false,
      savedLocal: true,
      saveState: "saved",
    },
    model: rendererModel(),
  };
}

export function rendererModel(): ProjectionOutputSnapshot["model"] {
  // The black model comes first, so that the fields below replace its values and the others stay.
  // The previous line has another speaker, in keeping with `sameRole: false`. Cue index 1 counts
  // from zero and belongs to `line-2`.
  return {
    ...createBlackProjectionModel(),
    mode: "cue",
    text: caption,
    roleLabel: "BERNARDO",
    previousLine: { roleLabel: "FRANCISCO", text: caption, sameRole: false },
    language: "de",
    debug: { cueIndex: 1, lineId: "line-2", reason: null },
  };
}

export function projectionSnapshot(): ProjectionOutputSnapshot {
  // Display and source size agree with the output's runtime state, and the model is the same. A
  // test that changes the size on one side has to change the other too.
  return {
    outputId: "main",
    displayId: "2",
    locale: "en",
    revision: 7,
    sourceHeight: 1080,
    sourceWidth: 1920,
    quickControls: {
      enabled: true,
      fullscreen: true,
      fontSizeMode: "auto",
      fontSizePx: 58,
      offsetYPercent: 0,
      safeAreaGuideActive: false,
      transparent: false,
      canBeTransparent: true,
      coversConsole: false,
      textColor: "#ffffff",
      liveLocked: true,
    },
    model: rendererModel(),
  };
}

export function cachedPackage(number = 1): CachedPackageSummary {
  // The offsets keep the ids of one package apart: number 1 gives package 1, project 101 and job
  // 201. From number 100 on they overlap with those of other packages, since package 101 has the
  // id of project 101. The expiry is far in the future, so the package doesn't run out under a
  // real clock.
  return {
    packageId: uuid(number),
    projectId: uuid(100 + number),
    showId: `show-${number}`,
    jobId: uuid(200 + number),
    revisionId: `revision-${number}`,
    showName: "Hamlet",
    cueCount: 1800,
    languages: ["de", "en"],
    notAfter: "2131-01-01T00:00:00.000Z",
    createdAt: "2030-01-01T00:00:00.000Z",
    cacheStatus: "ready",
    offlinePasswordReady: true,
  };
}

export function cloudPackage(number = 1): CloudPackages["packages"][number] {
  // Uses the same offsets as the cached package, so number 1 is project 101 and job 201 in both.
  // The revision ids differ, with 64 letters here and `revision-1` there, so a comparison by
  // revision finds no match.
  return {
    jobId: uuid(200 + number),
    projectId: uuid(100 + number),
    scriptId: null,
    projectName: "Hamlet",
    projectStatus: "active",
    audienceUrl: "https://captions.example/hamlet",
    readyAt: "2030-01-01T00:00:00.000Z",
    updatedAt: "2030-01-01T00:00:00.000Z",
    notAfter: "2131-01-01T00:00:00.000Z",
    sourceRevisionId: "a".repeat(64),
    languages: ["de", "en"],
    cueCount: 1800,
  };
}

/** A live show on three outputs, with one cue before and one after the current one. */
export function controllerSnapshot(): DodazezevSnapshot {
  // The open package has no creation date or cache state of its own. These fields are taken out
  // here and the rest is reused.
  const { createdAt: _, cacheStatus: __, offlinePasswordReady: ___, ...packageSummary } = cachedPackage();
  // `index` counts from zero, `position` and the cue number from one: `cue(1)` has position 2 and
  // cue number "2".
  const cue = (index: number) => ({
    cueNumber: String(index + 1),
    roleLabel: "BERNARDO",
    text: caption,
    isStageDirection: false,
    index,
    position: index + 1,
  });
  // The parts describe one moment and must stay in step. `currentIndex` 1 is the index that the
  // cloud has acknowledged, with none pending, and also the one in each output's model. The count
  // of 1800 is that of the package, and the update is blocked because the phase is live.
  return {
    phase: "live",
    dozAccess: "admitted",
    dozRefusal: null,
    reconnectsPhones: false,
    cloudEnd: { unconfirmed: false, retryAvailable: false, localRecoveryFailed: false },
    appVersion: "1.2.3",
    appBuildLabel: "development · —",
    cacheRestoreStatus: "idle",
    locale: "en",
    package: { ...packageSummary, projectId: uuid(101) },
    cachedPackages: [cachedPackage()],
    displays: [
      {
        id: "1",
        internal: true,
        label: "Pult",
        primary: true,
        bounds: { x: 0, y: 0, width: 1440, height: 900 },
      },
      {
        id: "2",
        internal: false,
        label: "Bühne",
        primary: false,
        bounds: { x: 1440, y: 0, width: 1920, height: 1080 },
      },
    ],
    projection: {
      open: true,
      blackoutActive: false,
      presentation: "cue",
      operatorOptions: {
        lowGlareMode: false,
        skipStageDirections: true,
        hideCharacterNames: false,
        showPreviousLine: true,
      },
      settingsView: { mode: "unified", selectedOutputId: "main" },
      cueContext: { count: 1800, currentIndex: 1, previous: cue(0), current: cue(1), next: cue(2) },
      outputs: PROJECTION_OUTPUT_IDS.map(outputRuntime),
    },
    localStatus: "ready",
    cloudIntegrationAvailable: true,
    cloudAccountEmail: "captions@theatre.example",
    cloudStatus: "connected",
    cloudPersistence: "keychain",
    cloudAuthRestoreFailure: null,
    cloudPackages: {
      status: "ready",
      generatedAt: "2030-01-01T00:00:00.000Z",
      downloadingJobId: null,
      downloadedShare: null,
      pendingJobIds: [],
      contentUpdate: null,
      cancelAvailable: false,
      packages: [cloudPackage()],
      unavailableProjects: [],
    },
    phoneControl: {
      requiresUnlock: false,
      status: "connected",
      resyncStatus: "none",
      leaseGeneration: 3,
      viewerCount: 42,
      cloudAckIndex: 1,
      cloudPendingIndex: null,
      cloudLive: true,
      cloudBlackout: false,
      intermissionUntil: null,
      lastCloudEvent: null,
    },
    update: {
      status: "blocked_live",
      availableVersion: null,
      stagedVersion: null,
      rollbackVersion: null,
      rollbackCandidateId: null,
      stagedKind: null,
      candidateId: null,
      canInstall: false,
    },
    liveSafety: {
      sleepProtection: "active",
      quitConfirmationRequired: false,
      recovery: "none",
      affectedDisplayId: null,
      affectedOutputId: null,
    },
    showReadiness: {
      status: "ready",
      checks: {
        packageValidated: true,
        encryptedCacheReady: true,
        selectedLanguagesMaterialized: true,
        allOutputsMapped: true,
        outputsHealthy: true,
        viewportFitPassed: true,
        recoveryLedgerWritable: true,
        sleepProtectionActive: true,
        testCardPassed: true,
        testCuePassed: true,
        blackoutRoundTripPassed: true,
      },
    },
  };
}
