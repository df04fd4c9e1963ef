// @vitest-environment happy-dom
import { expect, test } from "vitest";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import { openPage, settle } from "./controller-page.test-data";
import { liveAt, preparedShow } from "./prepared-show.test-data";

test.each([
  {
    name: "acts on the show once it is live",
    isStarted: true,
    isDialogOpen: false,
    expected: ["go_live", "next", "toggle_blackout"],
  },
  {
    name: "is dropped if the show doesn't start",
    isStarted: false,
    isDialogOpen: false,
    expected: ["go_live"],
  },
  {
    name: "goes to a dialog that has opened meanwhile",
    isStarted: true,
    isDialogOpen: true,
    expected: ["go_live"],
  },
])("a key pressed while the show starts $name", async ({ isStarted, isDialogOpen, expected }) => {
  const asked: string[] = [];
  // Stays unanswered until the test calls it, so that both keys are pressed while the request to
  // go live is still pending.
  let answer: (result: DodazezevActionResult) => void = () => {};
  const { page, push } = await openPage({
    applyOperatorAction: ({ type }) => {
      asked.push(type);
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
  });
  await push(preparedShow());
  await settle(() => page.selectSurface("console"));
  await settle(() => document.querySelector<HTMLElement>(".lnq-operator-live-toggle")?.click());
  const dialog = document.querySelector<HTMLDialogElement>("#doz-unlock-dialog");
  if (isDialogOpen) dialog?.showModal();
  for (const code of ["ArrowRight", "Space"]) {
    await settle(() => document.body.dispatchEvent(new KeyboardEvent("keydown", { code, bubbles: true })));
  }
  // Neither key has reached the show yet. Whether they will is decided when the start is answered.
  expect(asked).toEqual(["go_live"]);
  // The dialog is closed before the answer arrives. Its case therefore shows that a key belongs to
  // whatever was open when it was pressed, not when the show went live.
  dialog?.close();
  if (isStarted) await push(liveAt(0));
  await settle(() => answer(isStarted ? { ok: true, code: "ok" } : { ok: false, code: "not_ready" }));
  // The refused start may be followed by another one.
  await push(liveAt(0));
  // After a refusal, the show is live by now too, but the old keys must not act on it. After a
  // start, both are asked although "next" is never answered.
  expect(asked).toEqual(expected);
});
