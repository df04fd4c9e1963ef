/*
 * Records how tolerant each text function is of an imprecise language tag. Portuguese is mocked so
 * that the texts under test read "(pt)", and each function is called with every tag in the list. A
 * tag that the function recognises must give "(pt)", and any other must give exactly the English
 * text. A change to how a function looks up its locale therefore shows up as a failing row.
 */
import { expect, test, vi } from "vitest";
import { dodazezevCopy } from "./dodazezev-copy";
import {
  cloudFailureMessage,
  expiredCacheRecoveryMessage,
  initialSnapshotFailureMessage,
  offlineAdmissionSetupMessage,
  projectionOutputAvailabilityCopy,
} from "./failure-messages";
import { audienceLinkCopy, goLiveAdmissionCopy, phoneControlCopy } from "./phone-control-copy";
import { qlabDisplaySettingsCopy, qlabLinkFolderMessage, qlabPageCopy } from "./qlab-page-copy";
import { dodazezevShellCopy, previewModeCopy } from "./shell-copy";
import { showEntryCopy, showPickerCopy } from "./show-list-copy";
import { loginFailureMessage, restoreFailureMessage, windowsAuthCopy } from "./sign-in-messages";

// Holds just the entries that the rows below read. The display settings' help is a placeholder
// here, so that row also needs it to be filled with the page's forceApply text to give "(pt)".
vi.mock("@lanternquill/texts/locales/pt", () => ({
  pt: {
    common: { tryAgain: "(pt)", retry: "(pt)" },
    navigation: { entry: { backToShows: "(pt)" }, surfaces: { console: "(pt)" } },
    showList: {
      picker: { title: "(pt)" },
      windowsStorage: { readFailed: "(pt)" },
      signInFailures: { auth_timed_out: "(pt)" },
      cloudFailures: { network: "(pt)" },
      offlineAdmission: { passwordNotSetUp: "(pt)" },
      failures: { initialSnapshot: "(pt)", signInRestore: "(pt)" },
      expiredCopy: { refresh: "(pt)" },
    },
    console: {
      cueSearch: { noCueMatch: "(pt)" },
      phones: { phoneConnected: "(pt)" },
      startPerformance: { title: "(pt)" },
    },
    outputs: { availability: { alreadyOpen: "(pt)" } },
    qlab: {
      page: { forceApply: "(pt)" },
      displaySettings: { help: "{forceApply}" },
      linkFolder: { required: "(pt)" },
    },
  },
}));

/**
 * "PT" is expected to give English everywhere, as lookups are case-sensitive. "constructor" would
 * hit an inherited property if a table were read without an own-property check.
 */
const tags = ["pt", "pt-BR", " pt-BR ", "pt_BR", "PT", "constructor", ""];
/**
 * The tag must equal the locale's name.
 */
const exact = ["pt"];
/**
 * A regional tag also counts by its language: "pt-BR" gives "pt".
 */
const byLanguage = ["pt", "pt-BR"];
/**
 * As by language, but spaces around the tag are ignored.
 */
const trimmed = ["pt", "pt-BR", " pt-BR "];
/**
 * The tag goes through resolveDodazezevUiLocale first, which also accepts an underscore.
 */
const resolved = ["pt", "pt-BR", " pt-BR ", "pt_BR"];

// The first two rows read the same record with different results: dodazezevCopy selects a locale
// for most texts, but hands the original tag to previewModeCopy. For " pt-BR " tryAgain is
// therefore English while noCueMatch is Portuguese.
test.each<{ name: string; text: (tag: string) => string | undefined; found: string[] }>([
  { name: "window texts", text: (tag) => dodazezevCopy(tag).tryAgain, found: byLanguage },
  { name: "window texts on cue search", text: (tag) => dodazezevCopy(tag).noCueMatch, found: trimmed },
  { name: "shell texts", text: (tag) => dodazezevShellCopy(tag).console, found: exact },
  { name: "cue search texts", text: (tag) => previewModeCopy(tag).noCueMatch, found: trimmed },
  { name: "phone texts", text: (tag) => phoneControlCopy(tag).phoneConnected, found: byLanguage },
  { name: "Go Live texts", text: (tag) => goLiveAdmissionCopy(tag).title, found: resolved },
  { name: "audience link texts", text: (tag) => audienceLinkCopy(tag).retry, found: resolved },
  { name: "show entry texts", text: (tag) => showEntryCopy(tag).backToShows, found: exact },
  { name: "show picker texts", text: (tag) => showPickerCopy(tag).title, found: trimmed },
  { name: "secure storage", text: (tag) => windowsAuthCopy(tag, "win32")?.readFailed, found: byLanguage },
  { name: "sign-in failures", text: (tag) => loginFailureMessage(tag, "auth_timed_out"), found: exact },
  { name: "sign-in restore", text: (tag) => restoreFailureMessage(tag, "darwin"), found: exact },
  { name: "cloud failures", text: (tag) => cloudFailureMessage(tag, "network"), found: exact },
  { name: "offline admission", text: offlineAdmissionSetupMessage, found: exact },
  { name: "start failure", text: initialSnapshotFailureMessage, found: trimmed },
  {
    name: "output availability",
    // The tag is passed on as it is, so " pt-BR " stays English here, whereas the start failure
    // trims it first.
    text: (tag) => projectionOutputAvailabilityCopy(tag).alreadyOpen,
    found: byLanguage,
  },
  { name: "expired copies", text: (tag) => expiredCacheRecoveryMessage(tag, "refresh"), found: exact },
  { name: "QLab page", text: (tag) => qlabPageCopy(tag).forceApply, found: exact },
  { name: "QLab display settings", text: (tag) => qlabDisplaySettingsCopy(tag).help, found: exact },
  { name: "QLab link folder", text: qlabLinkFolderMessage, found: exact },
])("$name are found by $found, or else in English", ({ text, found }) => {
  const english = text("en");
  // Guards the comparison below: an undefined text, or "(pt)" for English, would otherwise let
  // rows pass without proving anything.
  expect(english).toMatch(/^[A-Z]/);
  for (const tag of tags) {
    expect(text(tag), `of "${tag}"`).toBe(found.includes(tag) ? "(pt)" : english);
  }
});
