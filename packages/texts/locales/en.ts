// The English texts of the program, by the page or window that shows them. Each other language has a file in this
// folder with the same keys. Missing translations are shown in English. Read texts with `textsFor(locale)`.
//
// These names stay the same in every language: Orrivane Cue Vezevod, Orrivane Cue, QLab, DOZ, Viewer, GO, Live, Go
// Live, App Store and Finder. So do the placeholders in braces, the signs "X", "..." and "#", and a closing "…". On
// other computers, "Mac" is replaced by "PC".

export const en = {
  /** Words and messages that several pages use. */
  common: {
    title: "Orrivane Cue Vezevod",
    live: "Live",
    version: "Version",
    cancel: "Cancel",
    tryAgain: "Try again",
    retry: "Retry",
    later: "Later",
    language: "Language",
    cuesLabel: "cues",
    stageDirection: "Stage Direction",
    skipStageDirections: "Skip Stage Directions",
    hideCharacterNames: "Hide Character Names",
    untitledShow: "Prepared show",
    noPackage: "No show synced to this Mac",
    noPackageHint: "Sign in to Orrivane Cue, sync a finalized show, then rehearse or go Live.",
    actionFailed: "The output action could not be completed.",
  },
  /** Buttons that lead to another page. */
  navigation: {
    /** The buttons that open a show, and those between the show list and the QLab page. */
    entry: {
      continueShow: "Continue show",
      liveSwitchHint: "“{show}” is Live. End this show before opening another.",
      outputSwitchHint:
        "“{show}” has an open projection window. Close its outputs before opening another show.",
      openLiveConsole: "Open Live Console",
      prepareQlab: "Prepare cues for QLab",
      goToPrepareQlab: "Go to Prepare cues for QLab",
      backToShows: "Back to shows",
    },
    /** The buttons that open the console and return to it. */
    surfaces: {
      console: "Console",
      returnToConsole: "Return to Console",
    },
  },
  /** The first page: the account, and the shows to choose from. */
  showList: {
    /** The page itself and the card of the current show. */
    page: {
      shows: "Shows",
      localPackageReady: "Show ready on this Mac",
    },
    /** The status of the account, with its buttons. */
    account: {
      cloudStatus: "Orrivane Cue",
      accountLabel: "account",
      signedOut: "Signed out",
      signingIn: "Waiting for browser",
      connected: "Connected",
      offline: "Offline — the synced show remains available",
      expired: "Session expired",
      signIn: "Sign in to Orrivane Cue",
      signOut: "Sign out",
      memoryOnly: "Keychain is unavailable. This cloud session ends when the app closes.",
      cloudIntegrationUnavailable: "Cloud Login and Sync are intentionally disabled in this local build.",
    },
    /** By the result code of the sign-in. */
    signInFailures: {
      auth_timed_out: "Browser sign-in timed out. Start sign-in again.",
      auth_listener_failed: "This Mac could not receive the browser sign-in. Try again or restart the app.",
      auth_grant_rejected: "The one-time sign-in was rejected or expired. Start sign-in again.",
      auth_service_unavailable: "The sign-in service is temporarily unavailable. Try again later.",
      auth_response_invalid: "The sign-in response could not be used by this app. Report the code below.",
      auth_storage_failed:
        "This Mac could not save the sign-in securely. Check Keychain access and try again.",
      other: "Sign-in could not be completed. Try again; if it persists, report the code below.",
    },
    /** For Windows, which saves the sign-in in its own secure storage instead of a Keychain. */
    windowsStorage: {
      memoryOnly: "Secure storage is unavailable. This cloud session ends when the app closes.",
      saveFailed:
        "This PC could not save the sign-in securely. Try again or restart the app; if it persists, report the code below.",
      readFailed:
        "This PC could not read the securely saved sign-in. Try again or restart the app. Your saved show is unchanged.",
    },
    /** The header of the list and its rows. */
    picker: {
      title: "Choose a show",
      hint: "Open captions and prepare projection before the performance.",
      needsSync: "Sync captions before the first use",
      undeployed: "Projects not yet deployed",
      /** The service's name becomes a link, so it must occur exactly once. */
      refreshPrompt:
        "Can't find a show? You may need to create a project and prepare its subtitles on Orrivane Cue first.",
      moreActions: "More actions",
    },
    /** Shows in the cloud, and copying them to this computer. */
    cloudShows: {
      refreshCloud: "Refresh projects",
      refreshingCloud: "Refreshing projects…",
      noCloudShows: "No projects are available.",
      downloadCloud: "Sync to this Mac",
      downloadingCloud: "Syncing and verifying…",
      expiresAt: "Expires",
      cloudSyncFailed: "Cloud refresh unavailable. Your synced show is still available on this Mac.",
      cloudRefreshFailed:
        "Projects could not be loaded. Check your connection and try Refresh projects again.",
      deploymentRequired: "Subtitles not deployed",
      deploymentRequiredHint: "Deploy subtitles in Orrivane Cue before syncing this project.",
      openDeployment: "Open deployment in Orrivane Cue",
      readyOnMac: "Ready on this Mac",
      editInLanternquill: "Edit in Orrivane Cue",
      updateAvailableRevision: "New finalized revision",
      activateUpdate: "Review update",
      updateDialogTitle: "Activate the newer finalized revision?",
      updateDialogBody:
        "The finalized show will be synced, verified, and activated. Your current synced show remains available if this fails.",
      cancelUpdate: "Keep current",
      confirmUpdate: "Sync and activate",
      pendingDownloadReady:
        "New version downloaded. It opens only when you choose, while the show is not Live and outputs are closed.",
      openPendingDownload: "Open new version",
      pendingDownloadBlocked: "End the show and close outputs before opening the new version.",
    },
    /** The copy of a show on this computer. */
    localCopy: {
      localCacheRecovery:
        "The local show could not be opened. Retry, or sync again when online. Your saved copy has not been deleted.",
      localCacheInvalid:
        "The saved show failed verification and cannot be used. Reconnect and sync it again. The saved copy was not deleted.",
      localCacheWrongDate:
        "Saved shows stay closed because this computer's date has gone back. If today's date is right, go online and sign in: they open again.",
      localCacheUpdateRequired: "Update Orrivane Cue Vezevod to open this show. Your saved data is retained.",
    },
    /** How to get a new copy of a show, after the one on this computer has expired. */
    expiredCopy: {
      signin: "This Mac's copy has expired. Sign in to check for an updated show.",
      refresh: "This Mac's copy has expired. Refresh projects to check whether it can be synced again.",
      deployment:
        "This Mac's copy has expired. Open this project's deployment page on Orrivane Cue to update its availability, then return here, refresh projects and sync.",
      dashboard:
        "This Mac's copy has expired and this account's current list has no available copy. Open Orrivane Cue to check the project and its deployment, then return here, refresh projects and sync.",
    },
    /** By the kind of problem between the app and the project service. */
    cloudFailures: {
      access:
        "This account cannot access projects in Orrivane Cue Vezevod. Ask the project owner to check your access.",
      service:
        "The project service is unavailable. Try again later; if it persists, send the code below to support.",
      contract:
        "The app cannot read the server's project data. Send the code below to support to check app/server compatibility.",
      network: "The app could not reach the project service. Check connectivity and try again.",
      verification: "The downloaded show was rejected. Do not use it; retry sync or report the code below.",
      wrongDate: "Check this computer's date and time, then try again.",
    },
    /** Opening a show without the cloud. */
    offlineAdmission: {
      preparationFailed:
        "Offline access could not be prepared for this show. Check your internet connection, reconnect if needed, then sync again; if it persists, report the code below.",
      passwordNotSetUp:
        "This deployment cannot be used offline because its DOZ password is not set up. Set the DOZ password in Orrivane Cue and deploy again.",
      syncNeeded: "Sync for offline password unlock",
    },
    /** Other failures. */
    failures: {
      initialSnapshot:
        "The app could not load its current state. Try again; if this continues, restart the app and report the code below.",
      signInRestore:
        "This Mac could not read the saved sign-in from Keychain. Retry; if it persists, check Keychain access or restart the app. Your saved show is unchanged.",
      signInRollback:
        "Sign-in cancellation could not restore the previous saved account. Sign in again before syncing; the verified local show is unchanged.",
      cacheWrite:
        "This Mac could not make the downloaded show ready. Check which show is marked Ready, then retry sync.",
      externalOpen: "Could not open the browser. Open Orrivane Cue in your browser and try again.",
      packageAdmission:
        "This Mac's show copy has expired. Refresh projects, then sync the show again before entering DOZ.",
    },
    /** The dialog that asks for a show's password. */
    password: {
      dozUnlockTitle: "Enter DOZ password",
      dozUnlockBody: "Unlocking DOZ takes control of this show and may replace its current cloud operator.",
      dozPasswordLabel: "DOZ password",
      dozUnlockButton: "Unlock DOZ",
      dozPasswordRequired: "Enter the DOZ password to continue.",
      dozPasswordRejected: "The DOZ password was not accepted. Try again.",
      dozUnlockUnavailable: "DOZ could not be unlocked. Check the connection and try again.",
      dozActivationTimeout:
        "Show control was authorized, but activation timed out. Try again shortly. The previous cloud operator may already have been replaced.",
    },
  },
  /** The page on which the operator runs the show. */
  console: {
    /** The top line. */
    header: {
      operatorLabel: "Operator",
      statusConnecting: "Connecting...",
      endShow: "End Show",
      goLive: "Go Live",
      viewersLabel: "Viewers:",
      intermission: {
        buttonLabel: "Intermission",
        title: "Intermission",
        extend: "+5 min",
        end: "End intermission",
      },
    },
    /** The list of cues. */
    cuePanel: {
      activeCue: "Active Cue",
      notStarted: "Not started",
      skippedMarker: "X",
      emptyCueText: "...",
    },
    /** Browsing the cues, and why something has to wait. */
    paging: {
      earlierLines: "Earlier lines",
      laterLines: "Later lines",
      leaveShowBlocked: "Finish the pending End Show cleanup first.",
      contentUpdateWaiting: "Apply during intermission or before Go Live.",
    },
    /** Jumping to a cue by its number or text. */
    cueSearch: {
      noCueMatch: "No matching subtitles. Try a line number or different text.",
    },
    /** The previews of the outputs and of a phone. */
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
    /** The buttons that step through the cues, and the options beside them. */
    controlBar: {
      lineLabel: "Line",
      jumpPlaceholder: "#",
      jumpAction: "Jump to cue",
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
    /** Why a show can't go live yet, and warnings after it has ended. */
    state: {
      cannotSaveHint: "This computer cannot save the show. The disk may be full or read-only.",
      calibrationHint:
        "Resolve the blocking show or open-output check before going Live. Rehearsal warnings are optional.",
      endShowRecoveryWarning:
        "Local show ended, but cleanup could not be confirmed. Reconnect and check the show before starting again.",
      /** The support code at the end is part of the text. */
      endShowLocalRecoveryWarning:
        "End Show is not complete: this Mac could not save the ended state, so the Viewer has not been ended. Retry End Show before closing the app or starting another show. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
    },
    /** The settings of the keyboard shortcuts. */
    shortcuts: {
      nextCue: "GO / Next",
      shortcutConflict: "That key is already assigned to another action.",
      shortcutDone: "Done",
      shortcutLiveLocked: "End Show before changing shortcuts.",
      shortcutPressKey: "Press a key…",
      shortcutRestoreDefaults: "Restore defaults",
      shortcutSaveFailed: "The shortcut works for this session but could not be saved.",
      shortcutSettings: "Keyboard shortcuts",
      shortcutSettingsHint:
        "Select an action, then press one unmodified letter, number, arrow or navigation key.",
      shortcutUnsupported: "Use one unmodified letter, number, arrow or navigation key.",
    },
    /** QLab in the console's footer, and the names of keys. */
    footer: {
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
    /** The dialog that starts a performance. */
    startPerformance: {
      title: "Start performance",
      connectBody:
        "Connect the audience service before starting, or start on this Mac only. Phones will not follow in local-only mode.",
      localBody: "The audience service is unavailable. Start on this Mac only? Phones will not follow.",
      connectAndStart: "Connect and start",
      startLocal: "Start on this Mac only",
      notReady: "The audience service is not ready. Try again, or start on this Mac only.",
    },
    /** The panel for the audience's phones. */
    phones: {
      closeAudiencePanel: "Close audience panel",
      audienceUrlLabel: "Audience URL",
      copyAudienceUrl: "Copy URL",
      audienceUrlCopied: "Copied",
      showAudienceQr: "Show QR code",
      hideAudienceQr: "Hide QR code",
      audienceQrLabel: "Audience QR code",
      audienceQrTooLong: "This URL is too long for a QR code.",
      openAudienceLinks: "View audience links in Orrivane Cue",
      phoneDelivery: "Audience URL & QR code",
      phoneDisconnected: "Not connected",
      phoneConnecting: "Connecting…",
      phoneConnected: "Connected",
      phoneOffline: "Offline — local projection continues",
      phoneReplaced: "Another controller took over",
      phoneAhead: "Phones are ahead",
      phoneOutdated: "Newer subtitles needed",
      connectPhones: "Connect audience service",
      reconnectPhones: "Reconnect audience service",
      disconnectPhones: "Disconnect audience service",
      resyncPhones: "Send current state",
      resyncNeeded: "Current local state needs confirmation before cloud resync.",
      resyncPublishing: "Sending current state…",
      resyncCloudAhead: "Cloud phones are ahead. Advance the local cue before resync.",
      cloudAck: "Cloud cue",
      viewerLiveAcknowledged: "Viewer Live acknowledged",
      viewerLivePending: "Waiting for Viewer Live acknowledgement",
      cloudDelivery: "Audience URL & QR code",
    },
    /** The status of the audience's address, in the same panel. */
    audienceLink: {
      checking: "Checking audience URL…",
      unverified:
        "Unable to verify the current audience URL. Connect to the internet and retry. Local controls remain available.",
      unavailable: "No active audience URL for this show. Refresh projects to check for a new deployment.",
    },
    /** The notification about new subtitles for the open show. */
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
      review: "Review latest update",
      apply: "Apply update",
    },
    /** Shown instead of a preview that isn't available. */
    runtime: {
      previewUnavailableTitle: "DOZ Preview Unavailable",
    },
    /** The dialog for quitting while an output is open. */
    quitting: {
      quitLiveTitle: "Projection output is still open",
      quitLiveBody:
        "Quitting will stop every local output. Blackout and quit only after confirming the venue is safe.",
      cancelQuit: "Keep output open",
      blackoutAndQuit: "Blackout and quit",
    },
  },
  /** The editor for the captions of each screen. */
  projectorSettings: {
    /** Names of sections, fields and options, which menus and other windows also use. */
    shared: {
      languageLocked: "These output languages come from the synced show.",
      title: "Projector Settings",
      summary: "Configure a projector preset before rehearsal.",
      screenLabels: {
        a: "Screen A",
        b: "Screen B",
        c: "Screen C",
      },
      sections: {
        calibrationTests: "Calibration Tests",
        position: "Position",
        basicSetup: "Basic Setup",
        advancedSettings: "Advanced settings",
        diagnostics: "Diagnostics",
      },
      labels: {
        custom: "Custom",
        screenShape: "Screen shape",
        width: "Width",
        height: "Height",
        fontFamily: "Font family",
        textSize: "Text size",
        weight: "Weight",
        shadow: "Shadow",
        maxLines: "Max lines",
        lineHeight: "Line height",
        safeArea: "Safe area",
        maxWidth: "Max width",
        outline: "Outline",
        textColor: "Text color",
        backgroundColor: "Background color",
        blackoutColor: "Blackout color",
        speakerNames: "Speaker names",
        stageDirections: "Stage directions",
        vertical: "Vertical",
        horizontal: "Horizontal",
        fineTune: "Fine tune",
        safeMode: "Safe Mode",
        previewCue: "Preview cue {position}",
        emptyCueMode: "Empty cue behavior",
      },
      actions: {
        savePreset: "Save Preset",
        downloadPreset: "Download Preset",
        uploadPreset: "Upload Preset",
        showTestCard: "Show Test Card",
        testCurrentCue: "Test Current Cue",
        testBlackout: "Test Blackout",
        auto: "Auto",
        longestSentence: "Longest sentence",
        previousCue: "Previous cue",
        nextCue: "Next cue",
        restoreShowPreset: "Restore Show Preset",
        testCard: "Test card",
        moveSubtitlesUp: "Move subtitles up",
        moveSubtitlesLeft: "Move subtitles left",
        moveSubtitlesRight: "Move subtitles right",
        moveSubtitlesDown: "Move subtitles down",
      },
      position: {
        top: "Top",
        middle: "Middle",
        bottom: "Bottom",
        left: "Left",
        center: "Center",
        right: "Right",
      },
      options: {
        off: "Off",
        soft: "Soft",
        strong: "Strong",
        thin: "Thin",
        medium: "Medium",
        show: "Show",
        hide: "Hide",
        blank: "Blank",
        standby: "Standby",
        blackout: "Blackout",
      },
      recovery: {
        backWithoutSaving: "Back without saving",
        backWithoutProjectorReady: "Back without projector",
        savingBackToConsole: "Saving...",
        backWithoutSavingTooltip: "Return to the console without saving projector settings.",
        backWithoutProjectorReadyTooltip: "Return to the console without enabling projector subtitles.",
        returnWithoutSavingAvailable: "Settings were not saved.",
        projectorNotReadyStayInSettings: "Projector subtitles are not ready. Stay here and save again.",
      },
    },
    /** Texts that only the editor uses. */
    editor: {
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
        longCueCount: "Too long: {count}.",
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
    /** The checklist before a show. */
    readiness: {
      showReadiness: "Ready for show",
      readinessBlocked: "Blocked",
      readinessWarning: "Rehearsal checks required",
      readinessReady: "Ready",
      packageValidated: "Finalized show verified",
      encryptedCacheReady: "Encrypted offline cache reopened",
      languagesMaterialized: "Selected output languages complete",
      outputsMapped: "Every configured output mapped",
      outputsHealthy: "Outputs healthy; no recovery pending",
      viewportFitPassed: "Every renderer fits its mapped viewport",
      recoveryLedgerWritable: "Local recovery ledger writable",
      sleepProtectionReady: "Display-sleep protection active",
      testCardPassed: "Test card confirmed on every output",
      testCuePassed: "Test cue confirmed on every output",
      blackoutRoundTripPassed: "Blackout round trip confirmed on every output",
    },
    /** The size of an output's picture, and whether its settings are saved. */
    scale: {
      sourceCanvas: "Reference canvas",
      previewScale: "Preview scale",
      outputScale: "Projection scale",
      outputClosed: "Output closed",
      scalingHint:
        "Text size uses this canvas. Resizing the window scales the whole image without changing the font setting.",
      autoSaved: "All settings saved automatically on this device",
      savingSettings: "Saving settings…",
      saveSettingsFailed: "Settings could not be saved. Retry Save Preset.",
    },
  },
  /** The outputs, in the console and in the projector settings. */
  outputs: {
    /** Opening outputs, choosing their displays, and what they show. */
    windows: {
      safety: "Projection output starts black and remains independent of cloud availability.",
      output: "Projection output",
      display: "Display",
      primary: "Primary",
      openOutput: "Open projection window",
      closeOutput: "Close output",
      outputOpen: "Open — safely black",
      outputClosed: "Closed",
      notReady: "Not ready",
      ready: "Ready",
      reactivate: "Reactivate",
      outputCueVisible: "Open — cue visible",
      outputStandbyVisible: "Open — standby visible",
      outputTestCardVisible: "Open — test card visible",
    },
    /** Outputs that need attention. */
    problems: {
      recoveryBlack:
        "The affected output restarted on the same display in safe black. Confirm it, then Reactivate.",
      displayRemoved:
        "A mapped display was disconnected. It was not reassigned; reconnect and verify it explicitly.",
      displayInUse:
        "That display is already in use by another projection output. Choose a different display.",
      outputFailed: "An affected output stopped safely. Reopen and verify it before Reactivate.",
      outputOverflow: "Blocked — subtitle content exceeds the safe viewport",
    },
    /** Why an output cannot be opened or moved to another display. */
    availability: {
      enableScreen: "Enable this screen in Basic Setup.",
      closeBeforeChangingDisplay: "Close this output before changing its display.",
      chooseDisplay: "Connect or choose an available display.",
      alreadyOpen: "This output is already open.",
    },
  },
  /** The window that the audience sees. */
  projectionWindow: {
    /** Shown when there is no caption. */
    picture: {
      testCardLabel: "TEST CARD",
      testCardText: "Projection test card",
      standbyShortText: "Standby",
      standbyText: "Projection V1 standby",
    },
    /** The operator's controls at its edge. */
    toolbar: {
      transparent: "Transparent",
      transparentHint:
        "Show only the subtitles over other images on this screen. The window reopens briefly.",
      transparentLive: "Not available during Live",
      transparentUnsupported: "This desktop shows no transparent windows.",
      white: "White",
      yellow: "Yellow",
      cyan: "Cyan",
      black: "Black",
      custom: "Custom…",
      windowTitle: "Orrivane Cue Vezevod Projection Output",
      controlsLabel: "Projection window controls",
      moveWindow: "Move projection window",
      moveHint: "Focus and press an arrow key to move this window a small step on this display.",
      decreaseTextSize: "Decrease text size",
      increaseTextSize: "Increase text size",
      resetPosition: "Reset",
      resetPositionHint: "Reset position; keep text size",
      toggleFullscreen: "Toggle fullscreen",
      closeWindow: "Close projection window",
    },
  },
  /** The page that adds captions to QLab, and the console's panel for QLab control. */
  qlab: {
    page: {
      subtitle:
        "Drag subtitles into QLab. During the show, each QLab GO moves the audience phones through Orrivane Cue Vezevod.",
      workspace: "QLab workspace",
      refresh: "Refresh",
      checking: "Checking QLab…",
      workspaceHint: "To use another workspace, open it in QLab, then press Refresh.",
      notEditable: "Stop QLab and switch this workspace to Edit mode first.",
      stageUnknown:
        "QLab has no Stage with this name. Choose another Stage, or create it in QLab, then send again.",
      cuesSelected:
        "Cues were selected in QLab while subtitles were being sent. They are back in their places. Send again, and leave QLab alone until it finishes.",
      numberTaken:
        "Other cues in QLab already have the numbers of these subtitles. Change or clear those numbers in QLab, then send again.",
      languagesOverlap: "Each language needs its own Stage, or its own position on a shared Stage.",
      enableHint:
        "To let QLab GO move the phones, turn on QLab control for this show in the web Deployment Tessery.",
      liveLocked: "Changes to QLab subtitles are paused while the show is Live.",
      license:
        "QLab needs a license to run the Script cue that moves phones on GO. Without one, subtitles still place but phones will not follow.",
      inQlab: "{n} in QLab",
      outdated: "{n} need updating",
      duplicate: "{n} placed more than once",
      missing: "{n} not placed",
      updateAll: "Update all subtitles in QLab",
      upToDate: "Subtitles in QLab are up to date",
      cannotCheck: "Could not check which subtitles are in QLab. Refresh to try again.",
      format: "Placed in QLab as:",
      change: "Change",
      routing: "With several languages",
      sameStage: "Stacked on one Stage",
      separateStages: "Separate Stages",
      qlabStageLabel: "Stage",
      stageName: "QLab Stage name",
      stageNameFor: "{language} Stage",
      stageOther: "+ Other Stage name…",
      stageNameHelp: "Must match the Stage name in QLab exactly.",
      stageUnsavedHint: "Save the workspace in QLab to choose from its Stages, or type the name.",
      stageMissing:
        "This Stage is not in the saved workspace yet. Create it in QLab and save before dragging.",
      unpatched: "Leave the Stage unassigned and set it in QLab later",
      stageHelpUnpatched: "Text cues are placed without a Stage; choose it in QLab.",
      layer: "Layer",
      layerHelp:
        "If the Stage also shows video or images, set the subtitle layer higher than theirs, or the subtitles will be covered.",
      shown: "Shown",
      hidden: "Hidden",
      search: "Search subtitles",
      selected: "{n} selected",
      sendSelected: "Send to QLab…",
      selectAll: "Select all",
      previousPage: "Previous 200",
      nextPage: "Next 200",
      statusCurrent: "In QLab",
      statusOutdated: "Needs update",
      statusMissing: "Not placed",
      statusDuplicate: "Placed twice",
      accessibilityCaption: "Accessibility caption",
      reasonTranslationMissing: "Translation missing",
      reasonEmptyText: "No subtitle text",
      selectFirst: "Click to select subtitles (multiple selection), then drag them into QLab together",
      updateSelected: "Update these {n} in QLab",
      dragUnsupported: "Drag is unavailable. Send the selected subtitles to QLab instead.",
      dragHint: "Press a selected subtitle and drag it into QLab",
      dragNew: "{n} new",
      dragAlsoUpdate: "{n} already in QLab will be updated after the drop",
      preparing: "Preparing the drag…",
      stageSaveToDrag:
        "QLab has unsaved changes. Save the workspace in QLab (⌘S), then press Refresh to drag with this Stage.",
      dropNotVerified: "The drop could not be verified. Check QLab before trying again.",
      transferWorking: "Preparing subtitles and GO links…",
      transferFinishing: "Finishing the QLab import…",
      transferCancelling: "Stopping after the current step…",
      verifying: "Checking {n} received subtitles in QLab…",
      transferHint: "Keep both apps open until this finishes, even if the subtitles already appear in QLab.",
      placedResult: "Placed {a} new subtitles and updated {u} in place.",
      updatedResult: "Updated {u} subtitles in place.",
      sendNeedsAnchor:
        "In QLab, select the cue the new subtitles should follow (or use an empty cue list), then send again.",
      forceApply: "Apply all App settings…",
      forceWarning:
        "Replace the caption text, languages, display, Stage/layer and playback settings for all imported subtitles of “{show}” in “{workspace}” with the App settings? Cue names, operator notes and other cues are preserved.",
      noQlab: "Open your show file in QLab, then refresh.",
      automationDenied:
        "Allow Orrivane Cue Vezevod to control QLab in System Settings → Privacy & Security → Automation, then refresh.",
      cancelled: "Cancelled. Check QLab for any subtitles already sent.",
      syncRequired: "Sync this show again to save its QLab cues on this Mac.",
      cueConflict:
        "Some QLab subtitle cues are duplicated or have changed structure or timing. Check them in QLab, or select other subtitles to update.",
      failed: "The operation could not be completed. Refresh and try again.",
      languages: "Languages",
      language2: "Second language",
      language3: "Third language",
      none: "—",
      working: "Working…",
      followOn: "The App follows QLab GO",
      followWaiting: "The App will follow when QLab and Orrivane Cue Vezevod are ready.",
      manualOn: "Manual: QLab GO does not move the phones.",
      followIntro: "After Go Live, Orrivane Cue Vezevod follows QLab GO by itself once these are ready:",
      checkCues: "Subtitles in QLab are current",
      checkLive: "Show is Live",
      checkBlackoutOff: "Blackout is off",
      checkReceiver: "Orrivane Cue Vezevod can listen to QLab (another app may be using the QLab link)",
      checkPhonesSynced: "Phones are in sync",
      switchManual: "Switch to manual",
      resumeFollow: "Follow QLab again",
      lastGo: "Last GO: {cue}",
      consoleLocked: "QLab is running the show. Switch to manual to cue from here.",
      title: "QLab",
    },
    /** The dialog for the look of the captions in QLab. */
    displaySettings: {
      title: "QLab display settings",
      apply: "Apply",
      preview: "Layout preview",
      resetPosition: "Reset position",
      alignment: "Text alignment",
      /** `forceApply` is the label of that button. */
      help: "Positions are percentages from the top-left. For existing captions, use {forceApply}.",
      clipping: "Text near the edge may be clipped. Adjust its position or size.",
    },
    /** The folder that QLab and the app share. */
    linkFolder: {
      required:
        "Choose Public (or another shared folder) for the local QLab connection, then refresh. Captions and cloud login details are never stored there.",
    },
  },
  /** New versions of the app. */
  updates: {
    /** The panel below the show list. */
    panel: {
      softwareUpdates: "Software updates",
      checkUpdates: "Check for updates",
      checkingUpdates: "Checking signed feed…",
      updateCurrent: "Current version",
      updateAvailable: "Signed update available",
      updateUnavailable: "Updates are not enabled in this build.",
      updateUpToDate: "This app is up to date.",
      downloadUpdate: "Download verified update",
      downloadRollback: "Download previous signed version",
      downloadingUpdate: "Downloading and verifying…",
      updateReady: "Verified update ready for manual install",
      revealUpdate: "Show verified update",
      updateBlockedLive: "Updates are blocked while projection output is open.",
      /** English and Chinese use the text with the same name in `prompts` instead. */
      updateFailed: "The signed update could not be verified. The current app is unchanged.",
    },
    /** The dialog that offers an update or an earlier version. */
    prompts: {
      updateRestartRequired:
        "The updater could not confirm completion. Quit and reopen the app before starting a show. Your settings and offline shows are kept.",
      updatePromptTitle: "App update available",
      updatePromptBody:
        "Version {version} is ready. Update and restart now? Your settings and offline shows will be kept.",
      updateAndRestart: "Update and restart",
      installingUpdate: "Updating the app… It will restart when ready.",
      updateFailed:
        "The app update could not be completed. Your settings and offline shows are kept. You can retry.",
      rollbackPromptTitle: "Return to a previous app version?",
      rollbackPromptBody:
        "Install signed version {version} and restart? Your current settings and offline shows will be kept. The app will check that this version can read them before proceeding.",
      rollbackAndRestart: "Return to previous version and restart",
      installingRollback: "Returning to the previous app version… It will restart when ready.",
    },
  },
  /** What the app shows outside its own windows: message boxes, file dialogs, menus, the page after sign-in. */
  system: {
    messages: {
      authCallbackInvalid: "Authorization could not be completed. Return to the app and try again.",
      authCallbackCancelled:
        "Authorization was cancelled. You can close this window and return to Orrivane Cue Vezevod.",
      authCallbackReceived:
        "Authorization received. You can close this window and return to Orrivane Cue Vezevod.",
      startupFailed: "The app could not start. Please contact support with code {code}.",
      startupDiskFull: "The disk is full. Free up some space, then open the app again.",
      startupNotWritable:
        "The app cannot save anything in its folder. The disk is read-only, or you do not have permission.",
      stillStarting: "The app is still starting. This can take a few minutes.",
      notResponding:
        "The app is already open, but it is not responding. Restart it? During a show, the audience sees black until you continue.",
      notRespondingRestart: "Restart",
      notRespondingWait: "Wait",
      presetFileType: "Orrivane Cue Projection Preset",
      moveToApplicationsTitle: "Move Orrivane Cue Vezevod to Applications?",
      moveToApplicationsDetail:
        "Run the App from the Applications folder so it can install updates. Your synced shows and settings stay on this Mac.",
      moveToApplicationsConfirm: "Move to Applications",
      moveToApplicationsLater: "Not Now",
      moveToApplicationsExists:
        "A copy of Orrivane Cue Vezevod is already in Applications. Quit this copy and open the one in Applications. To replace it, remove the older copy in Finder first.",
      moveToApplicationsManual:
        "Orrivane Cue Vezevod could not be moved automatically. Quit the App, drag it into the Applications folder in Finder, then open it from there.",
    },
    menu: {
      mainWindowLabel: "Open main window",
      /** The menus and commands that every desktop program has. */
      standard: {
        file: "File",
        edit: "Edit",
        view: "View",
        window: "Window",
        help: "Help",
        closeWindow: "Close Window",
        quit: "Quit",
        undo: "Undo",
        redo: "Redo",
        cut: "Cut",
        copy: "Copy",
        paste: "Paste",
        selectAll: "Select All",
        toggleFullScreen: "Toggle Full Screen",
        minimize: "Minimize",
        zoom: "Zoom",
        bringAllToFront: "Bring All to Front",
      },
    },
    /** Importing the data of the App Store edition. */
    migration: {
      menu: "Import App Store data…",
      offer: "Use your App Store settings and offline shows?",
      detail:
        "The App Store copy stays unchanged. Existing website-app data is kept in a backup. Close the App Store app first.",
      grant: "Allow access to your App Store data",
      failed: "Data could not be copied. Your originals are kept. Try again from the File menu.",
      blocked: "End the show and close projection before importing data.",
      restart: "Restart to import App Store data before the console opens?",
      restartButton: "Restart",
    },
  },
};

/**
 * The shape is derived from the object, so a key added, renamed or removed above changes this type
 * at once, with no second list to maintain. Because `en` is declared without `as const`, its
 * values widen: `Texts["common"]["cancel"]` is `string`, not the literal "Cancel", so an object of
 * this type may hold other wording under the same keys. Since each value is just `string`, the
 * compiler checks keys and nesting only. A dropped `{show}` or `{n}`, an empty text, or a service
 * name that occurs twice in `refreshPrompt` still type-checks, so those rules have to be kept by
 * hand.
 */
export type Texts = typeof en;
