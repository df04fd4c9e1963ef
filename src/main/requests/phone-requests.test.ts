import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type RunningShow, runningShow } from "../../../tests/builders/running-show";
import { cloudPackage } from "../../../tests/builders/snapshots";
import { actionResult } from "../../common/contract/action-result";
import { idleCloudPackageLibrary } from "../show/services/cloud-package-library";
import { registerPhoneDeliveryIpc } from "./phone-requests";

const LINK = "https://captions.example/watch/hamlet";

let running: RunningShow;
/** Link that the cloud returns when it is asked again, or null if it doesn't answer. */
let confirmedLink: string | null;
/**
 * Link that the package list shows for the active show. A confirmed refresh overwrites it.
 */
let link: string | null;
/**
 * State in which phone control succeeds. A case names only the flags that differ from it.
 */
const READY = {
  isRecovered: true,
  requiresUnlock: false,
  isEndSaved: true,
  isEnding: false,
  isInStep: true,
};
/**
 * One shared object that the control functions below read at call time, so a test can change it
 * after registration.
 */
const phones = { ...READY };

beforeEach(() => {
  running = runningShow();
  link = LINK;
  confirmedLink = LINK;
  // Resets the fields in place, which undoes what the previous case changed.
  Object.assign(phones, READY);
  // Inverted: cleanup is pending as long as the end of the show hasn't been saved.
  running.access.endCleanupPending = () => !phones.isEndSaved;
  const { answers, shell, show } = running;
  // The listed package gets the job ID of the active show, otherwise its link wouldn't be found.
  const jobId = show.activePackage?.verified.manifest.source.jobId ?? "";
  registerPhoneDeliveryIpc({
    answer: answers.answer,
    show,
    control: {
      recover: async () => phones.isRecovered,
      requiresUnlock: () => phones.requiresUnlock,
      endBlocksMutation: () => phones.isEnding,
      resyncCurrentState: async () => phones.isInStep,
    },
    packages: {
      snapshot: () => ({
        ...idleCloudPackageLibrary.snapshot(),
        packages: [{ ...cloudPackage(), jobId, audienceUrl: link }],
      }),
      refreshAudienceUrl: async () => {
        // If the cloud doesn't answer, the old link stays in the list and the result is false. A
        // handler that ignored that result would copy an unconfirmed link.
        link = confirmedLink ?? link;
        return confirmedLink !== null;
      },
    },
    desktop: shell.desktop,
  });
});
afterEach(() => void vi.restoreAllMocks());

test.each([
  { name: "the operator's password", request: { password: "elsinore" }, code: "ok" },
  { name: "no password", request: { password: "" }, code: "invalid_request" },
  { name: "a password that is too long", request: { password: "x".repeat(513) }, code: "invalid_request" },
])("an unlock with $name: $code", async ({ request, code }) => {
  // The mocked unlock would accept any password, so a refusal must come from the check of the
  // request before it.
  const unlock = vi.spyOn(running.access, "unlock").mockResolvedValue(actionResult(true, "ok"));
  expect(await running.ask("unlockShow", request)).toMatchObject({ code });
  // A refused password must not reach the unlock at all.
  expect(unlock).toHaveBeenCalledTimes(code === "ok" ? 1 : 0);
});

test.each([
  { request: "connectPhoneControl", state: {}, code: "ok" },
  { request: "connectPhoneControl", state: { isRecovered: false }, code: "control_unavailable" },
  {
    request: "recoverPhoneControl",
    state: { isRecovered: false, requiresUnlock: true },
    code: "doz_unlock_failed",
  },
  { request: "disconnectPhoneControl", state: {}, code: "ok" },
  { request: "disconnectPhoneControl", state: { isEndSaved: false }, code: "control_unavailable" },
  { request: "disconnectPhoneControl", state: { isEnding: true }, code: "control_unavailable" },
  { request: "resyncPhoneControl", state: { isInStep: false }, code: "control_unavailable" },
] as const)("$request is answered $code with $state", async ({ request, state, code }) => {
  // Changes only the named flags; the others keep their values from READY.
  Object.assign(phones, state);
  expect(await running.ask(request)).toMatchObject({ code });
});

/**
 * Serves both as the replacement that the cloud returns and as a link that the list doesn't
 * contain.
 */
const MOVED = "https://captions.example/watch/elsinore";

test.each([
  { name: "the link, as the cloud confirms it", url: LINK, copied: LINK, code: "ok" },
  {
    name: "the new link, if the cloud has replaced it",
    url: LINK,
    confirmed: MOVED,
    copied: MOVED,
    code: "ok",
  },
  { name: "no other link that the page asks for", url: MOVED, copied: "", code: "invalid_request" },
  {
    name: "nothing while the cloud doesn't answer",
    url: LINK,
    confirmed: null,
    copied: "",
    code: "not_ready",
  },
])("copies $name", async ({ url, confirmed = LINK, copied, code }) => {
  // A case without `confirmed` gets LINK. An explicit null stays null, because a default only
  // replaces undefined, and means that the cloud doesn't answer.
  confirmedLink = confirmed;
  expect(await running.ask("copyAudienceUrl", { url })).toMatchObject({ code });
  // An empty clipboard shows that nothing was written.
  expect(running.shell.desktop.clipboard).toBe(copied);
});

test("reports that the link couldn't be copied", async () => {
  // Keeps the expected warning out of the test output and records it for the check below.
  vi.spyOn(console, "warn").mockReturnValue();
  // Makes the clipboard write fail, after the link itself has been accepted and confirmed.
  running.shell.desktop.failure = "The clipboard is closed.";
  expect(await running.ask("copyAudienceUrl", { url: LINK })).toMatchObject({
    ok: false,
    diagnosticCode: "DODAZEZEV_PHONE_CLIPBOARD_AUDIENCE_URL_WRITE_FAILED",
  });
  // Matches only part of the message, since the support code and the kind of error follow it.
  expect(console.warn).toHaveBeenCalledWith(
    expect.stringContaining("[dodazezev-phone] clipboard write failed operation=audience_url"),
  );
});
