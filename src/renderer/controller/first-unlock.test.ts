// @vitest-environment happy-dom
import { expect, test } from "vitest";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import { openPage, settle } from "./controller-page.test-data";
import { preparedShow } from "./prepared-show.test-data";

const click = (id: string) => settle(() => document.getElementById(id)?.click());

test("the console stays closed until the unlock has ended, because the show refuses every action until then", async () => {
  let endUnlock: (result: DodazezevActionResult) => void = () => {};
  let endCancel: (result: DodazezevActionResult) => void = () => {};
  const locked = preparedShow({ dozAccess: "locked" });
  // What getSnapshot returns. It changes together with each push, so that a new request can't
  // contradict the pushed state.
  let shown = locked;
  const { page, push } = await openPage({
    getSnapshot: async () => shown,
    unlockShow: () =>
      new Promise((resolve) => {
        endUnlock = resolve;
      }),
    cancelUnlockShow: () =>
      new Promise((resolve) => {
        endCancel = resolve;
      }),
  });
  /** The password was right, and the receipt is being saved. */
  const unlockUntilSaving = async () => {
    await settle(() => page.selectSurface("console"));
    const password = document.querySelector<HTMLInputElement>("#doz-unlock-password");
    if (password) password.value = "elsinore";
    await click("submit-doz-unlock");
    // The snapshot already reports the show as unlocked while unlockShow is still unanswered. This
    // is the moment at which the console could open too early.
    shown = preparedShow();
    await push(shown);
  };
  await unlockUntilSaving();
  expect(page.selectedSurface).toBe("bootstrap");
  await click("cancel-doz-unlock");
  expect(page.selectedSurface).toBe("bootstrap");
  // The cancellation locks the show again before its own request is answered. The first unlock
  // request is never answered.
  shown = locked;
  await push(shown);
  await settle(() => endCancel({ ok: true, code: "ok" }));

  // The second attempt runs on the same page, so the cancelled one must leave nothing behind that
  // opens the console early or keeps it closed.
  await unlockUntilSaving();
  expect(page.selectedSurface).toBe("bootstrap");
  // Nothing is pushed here, so the answer alone opens the console.
  await settle(() => endUnlock({ ok: true, code: "ok" }));
  expect(page.selectedSurface).toBe("console");
});
