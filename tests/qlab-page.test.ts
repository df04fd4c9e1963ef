import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { currentSnapshot } from "../src/main/show/controller-snapshot";
import { selectAll, selectRow } from "../src/renderer/controller/qlab/library/select-captions";
import { QlabPage } from "../src/renderer/controller/qlab/qlab-page";
import { sendSelected } from "../src/renderer/controller/qlab/transfer/send-captions";
import { numberedLines, qlabShow } from "./builders/qlab-show";
import { showBesideQlab } from "./builders/show-beside-qlab";

// The page's rules, the main process behind them, and a QLab in memory.

const LINES = 30;
const beside = showBesideQlab(qlabShow(numberedLines(LINES)));
const { running, model, workspace, qlab } = beside;
vi.spyOn(console, "info").mockReturnValue();
afterAll(() => workspace.dispose());

let page: QlabPage;
const show = () => page.sync(currentSnapshot(running.show), true);
const checked = () => expect.poll(() => page.view.placement !== null && !page.view.checking).toBe(true);
const row = (position: number) => {
  const found = page.view.page?.rows[position];
  if (!found) throw new Error(`The list has no caption ${position}.`);
  return found;
};
/** The captions that lie in QLab, by their texts. */
const captions = () =>
  model.workspaces.flatMap((open) =>
    open
      .allCues()
      .filter(({ type }) => type === "Text")
      .map(({ values }) => values.text),
  );

beforeEach(async () => {
  model.workspaces.length = 0;
  model.openWorkspace("Hamlet");
  model.onEvent = () => undefined;
  page = new QlabPage(qlab);
  show();
  await checked();
});

test("new captions and placed ones are sent with one press", async () => {
  await selectRow(page, row(0), false);
  await selectRow(page, row(4), true);
  expect([...page.view.selection]).toHaveLength(5);
  await sendSelected(page);
  expect(page.view).toMatchObject({ message: "Placed 5 new subtitles and updated 0 in place.", busy: false });
  expect(page.view.selection.size).toBe(0);
  expect(captions()).toHaveLength(5);

  await selectAll(page, true);
  await sendSelected(page);
  expect(page.view.message).toBe("Placed 25 new subtitles and updated 0 in place.");
  expect(page.view.placement?.counts).toEqual({ missing: 0, current: LINES, outdated: 0, duplicate: 0 });
});
