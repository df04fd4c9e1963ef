// Texts that no screen shows, so they need no translations. Callers still expect them in their records.

export const unshownTexts = {
  showList: {
    picker: {
      open: "Open",
      openLocal: "Open local version",
    },
  },
  console: {
    header: {
      statusLive: "Live",
      statusDegraded: "Degraded",
      retry: "Retry",
      satelliteActive: "Satellite Active",
      openProjectionScreenTitle: "Open {label}",
      saveProjectionModeSettingFirstTitle: "Save Projector Settings first",
      fallbackProjectionScreenA: "Projector Screen A",
      projectionModeSetting: "Projector Settings",
      projectionModeSettingRequiredTitle: "Projector settings required",
      openProjectionModeSettingTitle: "Open Projector Settings",
      manualCheckRequired: "Manual check required",
      readyForRehearsal: "Ready for rehearsal",
      needsManualChecks: "Needs manual checks",
      readinessButtonLabel: "Checklist",
      showReadinessTitle: "Checklist",
      readinessDescription: "Short rehearsal checklist. Hover each item for the exact path to verify it.",
      close: "Close",
      currentState: "System checks",
      manualChecks: "Manual checks",
      readinessWarning: "Not production proof. Confirm phones and projector physically before showtime.",
      statusReady: "Ready",
      statusBlocked: "Blocked",
      statusManualCheckRequired: "Manual check required",
      statusInfo: "Info",
      testCaptions: {
        buttonLabel: "Checklist",
      },
    },
    paging: {
      leaveShow: "Leave show",
      leaveShowTitle: "Leave this show?",
      leaveShowBody:
        "Phone control is released, open outputs close, and this Mac forgets its local admission. Reopening this show later needs internet and the DOZ password.",
      leaveShowConfirm: "Leave show",
      contentUpdateReady: "New subtitles available ({count} lines changed)",
      contentUpdateApply: "Apply subtitles",
      contentUpdateFailed: "Subtitle update could not be completed. Your current subtitles are kept.",
      contentUpdateRetry: "Retry update",
    },
    previewPanel: {
      screenA: "Screen A",
      localBackupReady: "Local backup ready",
      endShowPrompt: 'Click "End Show" to finish',
      projectionMonitorTitle: "Projector preview",
      projectionMonitorSetupBody: "Use Projector Settings to save a preset for Screen A.",
      liveCueStatus: "Live cue {cueNumber}",
      preLiveFirstCueStatus: "Pre-live first cue",
    },
    controlBar: {
      projectionBlackoutActiveNotice: "Projection blackout active; cloud not confirmed",
    },
    state: {
      setup: "Setup",
      localStatus: "Local readiness",
      blocked: "Offline cache unavailable",
      availableCloudShows: "Projects",
      currentRevision: "Current revision",
      workspaceUnavailable: "This older synced show has no exact script link.",
      showLibrary: "Shows",
      operatorLabel: "Operator",
      projectionPreview: "Projection preview",
      dozUnlocking: "Unlocking…",
      mobileMode: "Mobile",
      mobilePreviewAria: "Mobile preview",
      previewLabel: "Preview",
      projectorMode: "Projector",
      projectorPreviewAria: "Projector preview",
      rotateLabel: "Rotate",
      sleepProtectionActive: "Projection output is protected from automatic display sleep.",
      sleepProtectionFailed:
        "Display-sleep protection is unavailable. Keep this Mac awake before continuing.",
      activeCue: "Active Cue",
      calibration: "Projection rehearsal",
      emptyCueText: "Empty cue",
      goLive: "Go Live",
      hideCharacterNames: "Hide Character Names",
      lowGlareMode: "Low glare",
      mobileOptionsHint:
        "Mobile-only option. Switch to Mobile preview to edit; use Projector Settings for projector subtitles.",
      nextCuePreview: "Next",
      notStarted: "Not started",
      showPreviousLine: "Show Previous Line",
      skipStageDirections: "Skip Stage Directions",
      standby: "Standby",
      testCard: "Test card",
      testCue: "Test cue",
      jumpCue: "Cue number",
      jump: "Jump",
    },
    footer: {
      qlabDisabledControl: "QLab control disabled",
      qlabDisabledHint: "Enable QLab control in Deployment Tessery, then use this same DOZ link.",
      qlabOff: "QLab off",
      runtimeLabel: "Runtime",
      scheduledEndTime: "Scheduled end time",
      accessEnded: "",
      underTenSeconds: "",
      underFiveMinutes: "",
      underFiveHours: "",
    },
  },
  projectorSettings: {
    editor: {
      presetStatus: {
        working: {
          label: "Working",
          detail: "Finish the open Dashboard or save action.",
        },
        savedToCloud: {
          label: "Saved to cloud",
          detail: "New DOZ sessions can load this preset.",
        },
        presetDownloaded: {
          label: "Preset downloaded",
          detail: "Use the file as a backup or Dashboard upload.",
        },
        presetUploaded: {
          label: "Preset uploaded",
          detail: "Review it, then save when ready.",
        },
        projectionDisabled: {
          label: "Projector output off",
          detail: "Projector output is off for this browser.",
        },
        cacheCleared: {
          label: "Cache cleared",
          detail: "Save Preset to prepare projection again.",
        },
        cacheNotReady: {
          label: "Cache not ready",
          detail: "Click Save Preset to store this projector setup in this browser.",
        },
        savedInThisBrowser: {
          label: "Saved on this device",
        },
        unsavedChanges: {
          label: "Unsaved changes",
        },
        notSaved: {
          label: "Not saved",
        },
        cloudSaveUnavailable: {
          label: "Cloud save unavailable",
          detail: "Use Save Preset, or download and upload from Dashboard.",
        },
        popupBlocked: {
          label: "Popup blocked",
          detail: "Allow popups, then try Save to Cloud again.",
        },
        authorizationTimedOut: {
          label: "Authorization timed out",
          detail: "Open Dashboard again and approve the save.",
        },
        storageFull: {
          label: "Storage full",
          detail: "Free browser storage or download a preset backup.",
        },
        uploadFailed: {
          label: "Upload failed",
          detail: "Choose a valid projection preset JSON file.",
        },
        downloadFailed: {
          label: "Download failed",
          detail: "Review the preset, then try Download Preset again.",
        },
        saveFailed: {
          label: "Save failed",
          detail: "Try again, or use Download Preset as a backup.",
        },
        presetReset: {
          label: "Preset reset",
          detail: "Review the setup and save a fresh preset.",
        },
        setupIncomplete: {
          label: "Setup incomplete",
          detail: "Return to console, reopen Projector Settings, then save again.",
        },
        default: {
          label: "Preset status",
          detail: "Save when this setup looks right.",
        },
      },
      labels: {
        testCard: "TEST CARD",
        commaSeparator: ", ",
      },
      actions: {
        saveToCloud: "Save to Cloud",
        clearLocalProjectionCache: "Clear Local Projector Cache",
        prepareReloadCandidate: "Prepare Reload Candidate",
        runReloadReadinessTest: "Run Reload Readiness Test",
      },
      tooltips: {
        saveToCloud:
          "Save this preset to cloud through Dashboard authorization. This is explicit, not automatic cross-device sync or offline reload support.",
      },
    },
  },
  qlab: {
    page: {
      clear: "Clear",
      sendInstead: "Send {n} to QLab",
      demoHint: "QLab does not accept dropped cues in Demo mode.",
    },
  },
};
