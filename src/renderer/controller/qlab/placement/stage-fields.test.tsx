// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { useState } from "react";
import { afterEach, expect, test } from "vitest";
import { FIRST_STATE, type QlabPageState } from "../page-state";
import { viewOf } from "../page-view";
import type { QlabPage } from "../qlab-page";
import { StageFields } from "./stage-fields";

// Without this, panels of earlier tests would stay in the document, and the lookups by label and
// role would find more than one element.
afterEach(cleanup);

/**
 * The id must equal `stageList.workspaceId` below. Otherwise the fields would treat the list of
 * Stages as belonging to another workspace and show text fields instead of menus.
 */
const target = { workspaceUniqueId: "hamlet", workspaceName: "Hamlet" };

/**
 * Holds the page's state in React and derives a new view on each render, so a choice comes back to
 * the fields as it would on the page. The chosen Stage is printed as JSON because the quotes and
 * repeated spaces stay visible there.
 */
function Stages({ names }: { readonly names: readonly string[] }) {
  const [state, setState] = useState<QlabPageState>({
    ...FIRST_STATE,
    discovery: { targets: [target] } as unknown as QlabPageState["discovery"],
    stageList: { workspaceId: "hamlet", list: { status: "ok", stages: names } },
  });
  const change = (changes: Partial<QlabPageState>) => setState((before) => ({ ...before, ...changes }));
  // Merges one level deeper than `change`, so that choosing a Stage keeps the other choices.
  const choose = (choices: Partial<QlabPageState["choices"]>) =>
    setState((before) => ({ ...before, choices: { ...before.choices, ...choices } }));
  return (
    <>
      <StageFields page={{ change, choose } as QlabPage} view={viewOf(state)} />
      <output>{JSON.stringify(state.choices.stage)}</output>
    </>
  );
}

/**
 * Looks the field up anew each time, because the menu is replaced by a text field during the
 * second test.
 */
const field = () => screen.getByLabelText<HTMLSelectElement | HTMLInputElement>("QLab Stage name");

test("a Stage with two spaces in a row in its name can be chosen", () => {
  render(<Stages names={["Balcony  left"]} />);
  // Skips the first option, which has an empty value and only shows the label.
  const [, option] = [...field().querySelectorAll("option")];
  expect(option?.getAttribute("value")).toBe("Balcony  left");
  fireEvent.change(field(), { target: { value: "Balcony  left" } });
  expect(screen.getByRole("status").textContent).toBe('"Balcony  left"');
});

test("another Stage's name can be typed at once", () => {
  render(<Stages names={["Balcony"]} />);
  // This is the value of the menu's last entry. It must open the text field and not be stored as a
  // name.
  fireEvent.change(field(), { target: { value: "__other__" } });
  expect(field().tagName).toBe("INPUT");
  expect(document.activeElement).toBe(field());
});
