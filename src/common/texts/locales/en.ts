// The English texts of native dialogs and menus, and of the projection windows' toolbar. Each other language has a
// file beside this one that says the same, key by key; what it lacks is shown in English.
//
// In every language the names stay as they are: Orrivane Cue Vezevod, Live, App Store and Finder. So do the
// placeholders in braces and a closing "…". "Mac" reads "PC" on Windows.

export const en = {
  /** The controls of a projection window. */
  toolbar: {
    transparent: "Transparent",
    transparentHint: "Show only the subtitles over other images on this screen. The window reopens briefly.",
    transparentLive: "Not available during Live",
    textColor: "Text color",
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
    moveSubtitlesUp: "Move subtitles up",
    moveSubtitlesDown: "Move subtitles down",
    resetPosition: "Reset",
    resetPositionHint: "Reset position; keep text size",
    toggleFullscreen: "Toggle fullscreen",
    closeWindow: "Close projection window",
  },
  /** The size of a projection window's picture, and whether its settings are saved. */
  projectionScale: {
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
  /** What the main process shows itself: the page after sign-in, message boxes, file types. */
  nativeUi: {
    authCallbackInvalid: "Authorization could not be completed. Return to the app and try again.",
    authCallbackCancelled:
      "Authorization was cancelled. You can close this window and return to Orrivane Cue Vezevod.",
    authCallbackReceived:
      "Authorization received. You can close this window and return to Orrivane Cue Vezevod.",
    startupFailed: "The app could not start. Please contact support with code {code}.",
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
  mainWindowLabel: "Open main window",
  /** Taking over the data of the App Store edition. */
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
};

export type Texts = typeof en;
