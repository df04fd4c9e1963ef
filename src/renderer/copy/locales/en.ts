// The English texts of the windows. Each other language has a file beside this one that says the same, key by
// key; what it lacks is shown in English.
//
// In every language the names stay as they are: Orrivane Cue Vezevod, Orrivane Cue, QLab, DOZ, Viewer, GO and
// Go Live. So do the placeholders in braces. "Mac" reads "PC" on Windows.

export const en = {
  /** The frame of the controller window, its states and general buttons. */
  base: {
    title: "Orrivane Cue Vezevod",
    safety: "Projection output starts black and remains independent of cloud availability.",
    shows: "Shows",
    live: "Live",
    noPackage: "No show synced to this Mac",
    noPackageHint: "Sign in to Orrivane Cue, sync a finalized show, then rehearse or go Live.",
    output: "Projection output",
    display: "Display",
    primary: "Primary",
    openOutput: "Open projection window",
    closeOutput: "Close output",
    outputOpen: "Open — safely black",
    outputClosed: "Closed",
    notReady: "Not ready",
    ready: "Ready",
    cloudStatus: "Orrivane Cue",
    accountLabel: "account",
    signedOut: "Signed out",
    signingIn: "Waiting for browser",
    connected: "Connected",
    offline: "Offline — the synced show remains available",
    expired: "Session expired",
    signIn: "Sign in to Orrivane Cue",
    signOut: "Sign out",
    cancelSignIn: "Cancel",
    tryAgain: "Try again",
    memoryOnly: "Keychain is unavailable. This cloud session ends when the app closes.",
    version: "Version",
    actionFailed: "The output action could not be completed.",
    previousCue: "Previous",
    nextCue: "GO / Next",
    blackout: "Blackout",
    reactivate: "Reactivate",
  },
  /** The show list and its cloud side. */
  cloudPackages: {
    refreshCloud: "Refresh projects",
    refreshingCloud: "Refreshing projects…",
    noCloudShows: "No projects are available.",
    downloadCloud: "Sync to this Mac",
    downloadingCloud: "Syncing and verifying…",
    expiresAt: "Expires",
    cloudSyncFailed: "Cloud refresh unavailable. Your synced show is still available on this Mac.",
    cloudRefreshFailed: "Projects could not be loaded. Check your connection and try Refresh projects again.",
  },
  cloudProjects: {
    deploymentRequired: "Subtitles not deployed",
    deploymentRequiredHint: "Deploy subtitles in Orrivane Cue before syncing this project.",
    openDeployment: "Open deployment in Orrivane Cue",
    readyOnMac: "Ready on this Mac",
  },
  cloudIntegration: {
    cloudIntegrationUnavailable: "Cloud Login and Sync are intentionally disabled in this local build.",
  },
  cloudWorkspace: {
    editInLanternquill: "Edit in Orrivane Cue",
    updateAvailableRevision: "New finalized revision",
    activateUpdate: "Review update",
    updateDialogTitle: "Activate the newer finalized revision?",
    updateDialogBody:
      "The finalized show will be synced, verified, and activated. Your current synced show remains available if this fails.",
    cancelUpdate: "Keep current",
    confirmUpdate: "Sync and activate",
  },
  /** The show list's head and rows. */
  showPicker: {
    title: "Choose a show",
    hint: "Open captions and prepare projection before the performance.",
    needsSync: "Sync captions before the first use",
    undeployed: "Projects not yet deployed",
    /** The service's name becomes a link: it stands here exactly once. */
    refreshPrompt:
      "Can't find a show? You may need to create a project and prepare its subtitles on Orrivane Cue first.",
    languageLabel: "Language",
    moreActions: "More actions",
  },
  /** The ways into a show. */
  showEntry: {
    continueShow: "Continue show",
    liveSwitchHint: "“{show}” is Live. End this show before opening another.",
    outputSwitchHint:
      "“{show}” has an open projection window. Close its outputs before opening another show.",
    openLiveConsole: "Open Live Console",
    prepareQlab: "Prepare cues for QLab",
    goToPrepareQlab: "Go to Prepare cues for QLab",
    backToShows: "Back to shows",
  },
  /** The show that is kept on this computer. */
  localCache: {
    localCacheRecovery:
      "The local show could not be opened. Retry, or sync again when online. Your saved copy has not been deleted.",
    localCacheInvalid:
      "The saved show failed verification and cannot be used. Reconnect and sync it again. The saved copy was not deleted.",
    localCacheUpdateRequired: "Update Orrivane Cue Vezevod to open this show. Your saved data is retained.",
  },
  /** The names of the surfaces. */
  shell: {
    console: "Console",
    projectorSettings: "Projector Settings",
    returnToConsole: "Return to Console",
  },
  /** The dialog that asks for a show's password. */
  dozAccess: {
    dozUnlockTitle: "Enter DOZ password",
    dozUnlockBody: "Unlocking DOZ takes control of this show and may replace its current cloud operator.",
    dozPasswordLabel: "DOZ password",
    dozUnlockButton: "Unlock DOZ",
    dozUnlockCancel: "Cancel",
    dozPasswordRequired: "Enter the DOZ password to continue.",
    dozPasswordRejected: "The DOZ password was not accepted. Try again.",
    dozUnlockUnavailable: "DOZ could not be unlocked. Check the connection and try again.",
    dozActivationTimeout:
      "Show control was authorized, but activation timed out. Try again shortly. The previous cloud operator may already have been replaced.",
  },
  previewMode: {
    noCueMatch: "No matching subtitles. Try a line number or different text.",
  },
  /** The dialog that starts a performance. */
  goLiveAdmission: {
    title: "Start performance",
    connectBody:
      "Connect the audience service before starting, or start on this Mac only. Phones will not follow in local-only mode.",
    localBody: "The audience service is unavailable. Start on this Mac only? Phones will not follow.",
    connectAndStart: "Connect and start",
    startLocal: "Start on this Mac only",
    notReady: "The audience service is not ready. Try again, or start on this Mac only.",
  },
  /** The panel for the audience's phones. */
  phoneControl: {
    closeAudiencePanel: "Close audience panel",
    audienceUrlLabel: "Audience URL",
    copyAudienceUrl: "Copy URL",
    audienceUrlCopied: "Copied",
    showAudienceQr: "Show QR code",
    hideAudienceQr: "Hide QR code",
    audienceQrLabel: "Audience QR code",
    openAudienceLinks: "View audience links in Orrivane Cue",
    phoneDelivery: "Audience URL & QR code",
    phoneDisconnected: "Not connected",
    phoneConnecting: "Connecting…",
    phoneConnected: "Connected",
    phoneOffline: "Offline — local projection continues",
    phoneReplaced: "Another controller took over",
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
  audienceLink: {
    checking: "Checking audience URL…",
    unverified:
      "Unable to verify the current audience URL. Connect to the internet and retry. Local controls remain available.",
    unavailable: "No active audience URL for this show. Refresh projects to check for a new deployment.",
    retry: "Retry",
  },
  /** Outputs that need attention, and quitting in mid-show. */
  liveSafety: {
    recoveryBlack:
      "The affected output restarted on the same display in safe black. Confirm it, then Reactivate.",
    displayRemoved:
      "A mapped display was disconnected. It was not reassigned; reconnect and verify it explicitly.",
    displayInUse: "That display is already in use by another projection output. Choose a different display.",
    outputFailed: "An affected output stopped safely. Reopen and verify it before Reactivate.",
    quitLiveTitle: "Projection output is still open",
    quitLiveBody:
      "Quitting will stop every local output. Blackout and quit only after confirming the venue is safe.",
    cancelQuit: "Keep output open",
    blackoutAndQuit: "Blackout and quit",
  },
  liveControl: {
    calibrationHint:
      "Resolve the blocking show or open-output check before going Live. Rehearsal warnings are optional.",
    cuesLabel: "cues",
    endShow: "End Show",
    endShowRecoveryWarning:
      "Local show ended, but cleanup could not be confirmed. Reconnect and check the show before starting again.",
    /** The support code at the end belongs to the text. */
    endShowLocalRecoveryWarning:
      "End Show is not complete: this Mac could not save the ended state, so the Viewer has not been ended. Retry End Show before closing the app or starting another show. · DODAZEZEV_END_LOCAL_RECOVERY_WRITE_FAILED",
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
    lineLabel: "Line",
    localPackageReady: "Show ready on this Mac",
    outputCueVisible: "Open — cue visible",
    outputStandbyVisible: "Open — standby visible",
    outputTestCardVisible: "Open — test card visible",
    screenA: "Screen A",
    screenB: "Screen B",
    screenC: "Screen C",
    stageDirection: "Stage Direction",
    untitledShow: "Prepared show",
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
    outputOverflow: "Blocked — subtitle content exceeds the safe viewport",
    recoveryLedgerWritable: "Local recovery ledger writable",
    sleepProtectionReady: "Display-sleep protection active",
    testCardPassed: "Test card confirmed on every output",
    testCuePassed: "Test cue confirmed on every output",
    blackoutRoundTripPassed: "Blackout round trip confirmed on every output",
  },
  outputAvailability: {
    enableScreen: "Enable this screen in Basic Setup.",
    closeBeforeChangingDisplay: "Close this output before changing its display.",
    chooseDisplay: "Connect or choose an available display.",
    alreadyOpen: "This output is already open.",
  },
  /** The software update panel. */
  softwareUpdates: {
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
    /** English and Chinese show the prompt's text of this name instead. */
    updateFailed: "The signed update could not be verified. The current app is unchanged.",
  },
  /** The dialog that offers an update or the way back to an earlier version. */
  softwareUpdatePrompts: {
    updateRestartRequired:
      "The updater could not confirm completion. Quit and reopen the app before starting a show. Your settings and offline shows are kept.",
    updatePromptTitle: "App update available",
    updatePromptBody:
      "Version {version} is ready. Update and restart now? Your settings and offline shows will be kept.",
    updateAndRestart: "Update and restart",
    updateLater: "Later",
    installingUpdate: "Updating the app… It will restart when ready.",
    updateFailed:
      "The app update could not be completed. Your settings and offline shows are kept. You can retry.",
    rollbackPromptTitle: "Return to a previous app version?",
    rollbackPromptBody:
      "Install signed version {version} and restart? Your current settings and offline shows will be kept. The app will check that this version can read them before proceeding.",
    rollbackAndRestart: "Return to previous version and restart",
    installingRollback: "Returning to the previous app version… It will restart when ready.",
  },
  /** By the result code of the sign-in. */
  loginFailure: {
    auth_timed_out: "Browser sign-in timed out. Start sign-in again.",
    auth_listener_failed: "This Mac could not receive the browser sign-in. Try again or restart the app.",
    auth_grant_rejected: "The one-time sign-in was rejected or expired. Start sign-in again.",
    auth_service_unavailable: "The sign-in service is temporarily unavailable. Try again later.",
    auth_response_invalid: "The sign-in response could not be used by this app. Report the code below.",
    auth_storage_failed: "This Mac could not save the sign-in securely. Check Keychain access and try again.",
    other: "Sign-in could not be completed. Try again; if it persists, report the code below.",
  },
  /** Windows keeps the sign-in in its secure storage, not in a Keychain. */
  windowsAuth: {
    memoryOnly: "Secure storage is unavailable. This cloud session ends when the app closes.",
    saveFailed:
      "This PC could not save the sign-in securely. Try again or restart the app; if it persists, report the code below.",
    readFailed:
      "This PC could not read the securely saved sign-in. Try again or restart the app. Your saved show is unchanged.",
  },
  /** By what went wrong between the app and the project service. */
  cloudFailure: {
    access:
      "This account cannot access projects in Orrivane Cue Vezevod. Ask the project owner to check your access.",
    service:
      "The project service is unavailable. Try again later; if it persists, send the code below to support.",
    contract:
      "The app cannot read the server's project data. Send the code below to support to check app/server compatibility.",
    network: "The app could not reach the project service. Check connectivity and try again.",
    verification: "The downloaded show was rejected. Do not use it; retry sync or report the code below.",
  },
  offlineAdmission: {
    preparationFailed:
      "Offline access could not be prepared for this show. Check your internet connection, reconnect if needed, then sync again; if it persists, report the code below.",
    passwordNotSetUp:
      "This deployment cannot be used offline because its DOZ password is not set up. Set the DOZ password in Orrivane Cue and deploy again.",
    syncNeeded: "Sync for offline password unlock",
  },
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
  /** What leads to a new copy of a show. Only English and Chinese say it themselves: the others show the English. */
  expiredCopy: {
    signin: "This Mac's copy has expired. Sign in to check for an updated show.",
    refresh: "This Mac's copy has expired. Refresh projects to check whether it can be synced again.",
    deployment:
      "This Mac's copy has expired. Open this project's deployment page on Orrivane Cue to update its availability, then return here, refresh projects and sync.",
    dashboard:
      "This Mac's copy has expired and this account's current list has no available copy. Open Orrivane Cue to check the project and its deployment, then return here, refresh projects and sync.",
  },
  /** The QLab page and the console's panel that follows QLab. */
  qlabPage: {
    subtitle:
      "Drag subtitles into QLab. During the show, each QLab GO moves the audience phones through Orrivane Cue Vezevod.",
    workspace: "QLab workspace",
    refresh: "Refresh",
    checking: "Checking QLab…",
    workspaceHint: "To use another workspace, open it in QLab, then press Refresh.",
    notEditable: "Stop QLab and switch this workspace to Edit mode first.",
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
    language: "Language",
    routing: "With several languages",
    sameStage: "Stacked on one Stage",
    separateStages: "Separate Stages",
    qlabStageLabel: "Stage",
    stageName: "QLab Stage name",
    stageNameFor: "{language} Stage",
    stageOther: "+ Other Stage name…",
    stageNameHelp: "Must match the Stage name in QLab exactly.",
    stageUnsavedHint: "Save the workspace in QLab to choose from its Stages, or type the name.",
    stageMissing: "This Stage is not in the saved workspace yet. Create it in QLab and save before dragging.",
    unpatched: "Leave the Stage unassigned and set it in QLab later",
    stageHelpUnpatched: "Text cues are placed without a Stage; choose it in QLab.",
    layer: "Layer",
    layerHelp:
      "If the Stage also shows video or images, set the subtitle layer higher than theirs, or the subtitles will be covered.",
    speakerNames: "Speaker names",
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
  qlabDisplaySettings: {
    title: "QLab display settings",
    apply: "Apply",
    preview: "Layout preview",
    resetPosition: "Reset position",
    alignment: "Text alignment",
    /** Takes in the name of the button `forceApply`. */
    help: "Positions are percentages from the top-left. For existing captions, use {forceApply}.",
    clipping: "Text near the edge may be clipped. Adjust its position or size.",
  },
  qlabLinkFolder: {
    required:
      "Choose Public (or another shared folder) for the local QLab connection, then refresh. Captions and cloud login details are never stored there.",
  },
};

/**
 * Derived from the English object, so adding, renaming or removing a key there changes the type
 * that the translations are written against. Without `as const` the values have the type `string`,
 * which lets another language use its own wording. For the same reason the compiler can't notice a
 * lost placeholder such as `{version}` or `{n}`; that has to be checked by eye. Keys also become
 * types elsewhere: `failure-messages.ts` takes its cloud failure categories and expired copy
 * actions from `cloudFailure` and `expiredCopy`, so a new key in either group widens what those
 * functions accept.
 */
export type Texts = typeof en;
