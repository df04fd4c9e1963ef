// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { openPage, settle, textOf } from "../controller-page.test-data";
import { preparedShow } from "../prepared-show.test-data";

test("if the page can't load the show's state, it offers to try again", async () => {
  let isLost = true;
  await openPage({
    getSnapshot: async () => {
      if (isLost) throw new Error("The request was lost.");
      return preparedShow();
    },
  });
  // The alert appears only after the request has failed and the language has loaded.
  await settle();
  const retry = document.getElementById("retry-initial-snapshot");
  const shown = () => [textOf("cloud-action-error"), retry?.hidden, textOf("show-name")];
  expect(shown()).toEqual([
    expect.stringMatching(/ · DODAZEZEV_CONTROLLER_INITIAL_SNAPSHOT_FAILED$/),
    false,
    "",
  ]);
  // The test pushes no snapshot, so only the new request made by the click can bring the show's
  // name, clear the alert and hide the button.
  isLost = false;
  await settle(() => retry?.click());
  expect(shown()).toEqual(["", true, "Hamlet"]);
});
