// The English texts of the operator console. Each other language has a file beside this one that says the same,
// key by key; what it lacks is shown in English.
//
// In every language the names stay as they are: QLab, DOZ and Viewer. So do the placeholders in
// braces, and the signs "X", "..." and "#".

export const en = {
  /** The catalogue of the console and of the projection settings editor. */
  catalogue: {
    /** The console's header, cue panel, preview panel and control bar. */
    operatorShell: {
      header: {
        operatorLabel: "Operator",
        statusConnecting: "Connecting...",
        endShow: "End Show",
        goLive: "Go Live",
      },
      cuePanel: {
        activeCue: "Active Cue",
        notStarted: "Not started",
        skippedMarker: "X",
        emptyCueText: "...",
      },
      previewPanel: {
        previewLabel: "Preview",
        mobilePreviewAria: "Mobile preview",
        projectionPreviewAria: "Projector preview",
        mobileMode: "Mobile",
        projectionMode: "Projector",
        setupRequired: "Setup required",
        screensLabel: "Screens",
        rotateLabel: "Rotate",
        preLivePrompt: 'Click "Go Live" to start',
        audienceHiddenPrompt: "Audience cannot see subtitles - Click 'Go Live' to start",
      },
      controlChannelBar: {
        lineLabel: "Line",
        jumpPlaceholder: "#",
        jumpAction: "Jump to cue",
        skipStageDirections: "Skip Stage Directions",
        hideCharacterNames: "Hide Character Names",
        showPreviousLine: "Show Previous Line",
        lowGlareMode: "Low glare",
        previousTitle: "Previous",
        nextTitle: "Next",
        blackout: "Blackout",
        blackoutActiveNotice: "Blackout active: audience subtitles hidden",
        cloudBehindNotice: "Cloud behind projection.",
        resync: "Resync",
        mobileControlsProjectorPreviewNotice:
          "Projector preview uses Projector Settings. These controls only affect mobile subtitles.",
      },
    },
    /** The projection settings editor. It shares further texts with the other windows. */
    projectionSetup: {
      screenProfiles: {
        sixteenNineProjector: {
          label: "16:9 Projector",
          summary: "Middle position, two-line subtitle width.",
        },
        fourThreeProjector: {
          label: "4:3 Projector",
          summary: "More side protection for older projector framing.",
        },
        ultrawide: {
          label: "Ultrawide",
          summary: "Narrower line width for very wide screens.",
        },
        ledStrip: {
          label: "LED Strip",
          summary: "Narrow strip preset with two subtitle lines.",
        },
        custom: {
          label: "Custom",
          summary: "Manual calibration through advanced settings.",
        },
        customWithSize: "Custom {width}x{height}",
      },
      fontFamilies: {
        systemSans: "System sans",
        systemSerif: "System serif",
        systemMono: "System mono",
        cjkFallback: "CJK fallback",
      },
      fontWeights: {
        regular: "Regular",
        medium: "Medium",
        semibold: "Semibold",
        bold: "Bold",
      },
      presetStatus: {
        savedInThisBrowser: {
          detail: "Ready on this device.",
        },
        unsavedChanges: {
          detail: "Save Preset or Save & Back to Console before leaving.",
        },
        notSaved: {
          detail: "Save when this setup looks right.",
        },
      },
      sections: {
        livePreview: "Live Preview",
        screen: "Screen",
        text: "Text",
      },
      labels: {
        customColorAriaLabel: "{label} custom color",
        projectionSubtitles: "Projector subtitles:",
        presetName: "Preset name",
        presetStatus: "Preset status",
        safeModePrefix: "Safe Mode:",
        focusedPreview: "Focused preview",
        clickToFocus: "Click to focus",
        blackoutPreviewAria: "{label} blackout preview",
        safeAreaSummary: "{profile} / safe area {percent}%",
        subtitleAreaSummary: "Subtitle area: {vertical} / {align} / X {x} / Y {y}",
        cuePosition: "Cue {position}",
        fineTuneReadout: "X {x} / Y {y}",
        screens: "Screens",
        screenCountSingular: "{count} Screen",
        screenCountPlural: "{count} Screens",
        screenSettings: "Screen settings",
        editScreen: "Edit screen",
        screenLanguageSummary: "{label}: {language}",
        summarySeparator: " / ",
        textSizePx: "Text size px",
      },
      actions: {
        disableProjection: "Turn off projector output",
        backToConsole: "Save & Back to Console",
        showSafeAreaGuide: "Show Safe Area Guide",
        hideCharacterNames: "Hide Character Names",
        skipStageDirections: "Skip Stage Directions",
        testCard: "Test card",
        moveSubtitlesUp: "Move subtitles up",
        moveSubtitlesLeft: "Move subtitles left",
        moveSubtitlesRight: "Move subtitles right",
        moveSubtitlesDown: "Move subtitles down",
        resetOffset: "Reset offset",
        unifiedSettings: "Unified Settings",
        perScreenSettings: "Per-screen Settings",
        copySettingsFrom: "Copy settings from another screen",
        applyCopyToScreen: "Apply Copy to {label}",
        selectSourceForScreen: "Select source for {label}",
        restoreBasicDefaults: "Restore Basic Defaults",
        restoreAdvancedDefaults: "Restore Advanced Defaults",
      },
      tooltips: {
        disableProjection: "Turn off projector output and return to the console.",
        backToConsole: "Save projector settings and return to the console.",
        savePreset: "Save these projector settings on this device.",
        downloadPreset: "Download a projector preset file for backup or another computer.",
        uploadPreset: "Load a projector preset file. Review the settings before saving.",
        safeMode:
          "Keeps projector text readable. Turn off for long-text pages that intentionally use many lines.",
        restoreBasicDefaults:
          "Restore the default screen shape, text, and position for the current edit target.",
        restoreAdvancedDefaults:
          "Restore default colors, safe area, line height, outline, and content rules for the current edit target.",
      },
      warnings: {
        safeModeLongCue: "some cues are too long. Split the cue or turn Safe Mode off.",
        safeModeSmallText: "text below {size}px may be hard to read.",
        nearSafeAreaEdge: "Near safe-area edge",
      },
      help: {
        eachScreenOpensWindow: "Each screen opens its own projector window.",
        unifiedAppliesToAllScreens: "Unified applies shape and style changes to all enabled screens.",
        onlyOneScreenEdited: "Only one screen is edited at a time.",
        safeModeFixesTwoLines: "Safe Mode fixes this at 2 lines.",
        longTextAllowsLines: "Long-text mode allows 1-50 lines.",
      },
      statusMessages: {
        unsavedPreviewChanges: "Unsaved preview changes",
      },
    },
    /** The notice of new subtitles for the open show. */
    subtitleUpdates: {
      historyUnavailable:
        "Subtitles could not be updated safely because this show is missing control history. Current subtitles and controls remain available. After the performance, end and redeploy the show before updating subtitles.",
      regionLabel: "Subtitle updates",
      title: "Update subtitles",
      closeLabel: "Close subtitle update",
      updating: "Updating subtitles…",
      applied: "Subtitles updated.",
      waiting: "Waiting to restore controls…",
      recovering: "Restoring controls…",
      retrying: "Retrying automatically. Controls are paused.",
      paused: "Controls are paused.",
      newer: "Newer subtitles are available. Review this update.",
      retained: "Update failed. Previous subtitles are still active.",
      checkFailed: "Unable to check for updates.",
      confirm: "Update DOZ and Viewer now? Controls will pause briefly.",
      none: "No updates available.",
      close: "Close",
      cancel: "Cancel",
      review: "Review latest update",
      retry: "Retry",
      apply: "Apply update",
    },
    runtime: {
      previewUnavailableTitle: "DOZ Preview Unavailable",
    },
  },
  /** QLab in the console's footer, and the names of keys. */
  auxiliary: {
    qlabActiveOptionsHint:
      "QLab control is active. Stop QLab control or disconnect the bridge before changing DOZ subtitle options.",
    qlabOpenControl: "Open QLab control",
    qlabEnabledHint:
      "QLab control is enabled for this deployment. Connect the local bridge to drive DOZ from QLab.",
    qlabEnabled: "QLab enabled",
    beta: "beta",
    pageUpKey: "Page Up",
    pageDownKey: "Page Down",
    spaceKey: "Space",
  },
  /** Paging through the cues, and what a show waits for. */
  showLifecycle: {
    earlierLines: "Earlier lines",
    laterLines: "Later lines",
    cancel: "Cancel",
    leaveShowBlocked: "Finish the pending End Show cleanup first.",
    contentUpdateWaiting: "Apply during intermission or before Go Live.",
    pendingDownloadReady:
      "New version downloaded. It opens only when you choose, while the show is not Live and outputs are closed.",
    openPendingDownload: "Open new version",
    pendingDownloadBlocked: "End the show and close outputs before opening the new version.",
  },
};

/**
 * The shape of the English catalogue, derived from the object so that the two can't drift apart.
 * Because `en` is declared without `as const`, each text widens to `string`: the type records
 * nesting and key names, but neither the wording nor the placeholders. `customWithSize`, for
 * example, is just a `string` here, so this type can't tell whether another language kept
 * `{width}` and `{height}`. texts.ts passes it to `Translations`, so adding, renaming or moving a
 * key above also changes what the translation table is typed against. Texts that texts.ts merges
 * in from elsewhere are not part of it.
 */
export type Texts = typeof en;
