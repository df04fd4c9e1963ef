import { expect, test } from "vitest";
import { type RunningShow, runningShow } from "../../../tests/builders/running-show";
import { dispatchOperatorAction } from "./actions/dispatcher";
import { cachedShowLocked, downloadedShowLocked, maintenanceBlocked } from "./locks";

test.each<{ name: string; when: (running: RunningShow) => unknown; isLocked?: boolean }>([
  { name: "wait for nobody before a show", when: () => undefined, isLocked: false },
  {
    name: "wait for a live show",
    when: ({ show }) => dispatchOperatorAction(show, { type: "go_live" }),
  },
  { name: "wait for an open output", when: ({ windows }) => windows.openNamedProjection("main", "2") },
  {
    name: "wait for an unlock",
    when: ({ access }) => {
      access.isUnlocking = true;
    },
  },
  {
    name: "wait for an End that is not saved on this computer",
    when: ({ access }) => {
      access.isEndFailed = true;
    },
  },
  {
    name: "wait for an End that may be tried again on the phones",
    when: ({ control }) => {
      control.isEndRetryAvailable = true;
    },
  },
  {
    name: "wait for QLab to have its cues",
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

test.each([true, false])(
  "another show waits for an End that the phones have missed: %s",
  (retryAvailable) => {
    const { show, control } = runningShow();
    control.isEndRetryAvailable = retryAvailable;
    control.endStatus = () => ({ unconfirmed: true, retryAvailable });
    expect(cachedShowLocked(show)).toBe(retryAvailable);
  },
);
