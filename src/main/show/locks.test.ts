/*
 * Puts a running show into one busy state at a time and checks which locks close. The locks read
 * the state at the moment of the call, so a case only has to change the show or its simulated
 * services first.
 */
import { expect, test } from "vitest";
import { type RunningShow, runningShow } from "../../../tests/builders/running-show";
import { dispatchOperatorAction } from "./actions/dispatcher";
import {
  accountBusy,
  activationBlocked,
  cachedShowLocked,
  downloadedShowLocked,
  maintenanceBlocked,
  qlabPreparationLocked,
  unlockLocked,
} from "./locks";
import { idleSubtitleUpdates } from "./services/subtitle-updates";

// Cases are locked unless they say otherwise. The first one changes nothing and proves that the
// show starts unlocked; without it, the others could pass for the wrong reason.
test.each<{ name: string; when: (running: RunningShow) => unknown; isLocked?: boolean }>([
  { name: "need not wait before a show", when: () => undefined, isLocked: false },
  {
    name: "have to wait for a live show",
    when: ({ show }) => dispatchOperatorAction(show, { type: "go_live" }),
  },
  {
    name: "have to wait for an open output",
    when: ({ windows }) => windows.openNamedProjection("main", "2"),
  },
  {
    name: "have to wait for an unlock",
    when: ({ access }) => {
      access.isUnlocking = true;
    },
  },
  {
    name: "have to wait until the end of the show is saved",
    when: ({ access }) => {
      access.isEndFailed = true;
    },
  },
  {
    name: "have to wait while End Show can be repeated on the phones",
    when: ({ control }) => {
      control.isEndRetryAvailable = true;
    },
  },
  {
    name: "have to wait while cues are sent to QLab",
    when: ({ qlab }) => {
      qlab.isBusy = true;
    },
  },
])("a downloaded show and a new version of the program $name", async ({ when, isLocked = true }) => {
  const running = runningShow();
  await when(running);
  expect(downloadedShowLocked(running.show)).toBe(isLocked);
  expect(maintenanceBlocked(running.show)).toBe(isLocked);
});

// The End is unconfirmed in both cases. Only the chance to repeat it holds back the next show;
// otherwise phones that stay unreachable would block it for good.
test.each([true, false])(
  "another show waits for an End that the phones have missed: %s",
  (retryAvailable) => {
    const { show, control } = runningShow();
    control.isEndRetryAvailable = retryAvailable;
    control.endStatus = () => ({ unconfirmed: true, retryAvailable });
    expect(cachedShowLocked(show)).toBe(retryAvailable);
  },
);

test("the account, the password and QLab have to wait for an approved correction, but the operator's steps don't", () => {
  const { show } = runningShow();
  // The correction is busy and reports no error. An error would release the account and QLab, but
  // not the unlock, which waits until the correction is finished.
  show.services = { ...show.services, subtitleUpdates: { ...idleSubtitleUpdates, busy: true } };
  const locks = [accountBusy, unlockLocked, qlabPreparationLocked, activationBlocked];
  expect(locks.map((lock) => lock(show))).toEqual([true, true, true, false]);
});
