/*
 * Runs the authoring service against a QLab double while random designer actions interrupt it, and
 * checks that the designer's cues end up as they would have without the captions. For each seed
 * the same design is built twice: one workspace receives the captions, the other only the
 * designer's actions. The onEvent hook applies each action to both, so after execute the two
 * designs must be equal once the importer's cues are filtered out. The four captions must also be
 * present and in order. The seed is part of each comparison, so that a failure names it.
 */
import { expect, test, vi } from "vitest";
import { allCaptions } from "../../../../../tests/builders/captions-for-qlab";
import { type Dice, diceOf } from "../../../../../tests/builders/dice";
import { numberedLines, qlabShow } from "../../../../../tests/builders/qlab-show";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import { type ModelCue, ModelWorkspace } from "../../../../../tests/qlab-double/workspace-model";
import { QlabAuthoringService } from "../authoring-service";

const CUES = ["Door", "Rain", "Wind", "Steps"];

function design(workspace: ModelWorkspace): ModelWorkspace {
  const [door = "", rain = "", wind = "", steps = ""] = CUES;
  const list = workspace.currentList;
  const first = workspace.addCue(list, "Audio", { "q name": door });
  const scene = workspace.addCue(list, "Group", { "q name": "Scene 1" });
  scene.isOpen = false;
  for (const name of [rain, wind]) workspace.addCue(scene, "Audio", { "q name": name });
  workspace.addCue(list, "Audio", { "q name": steps });
  workspace.selected = [first];
  return workspace;
}

/** The designer's next action, to be done in several workspaces. */
function nextAction(roll: Dice, name: string): (workspace: ModelWorkspace) => void {
  // The dice are rolled here, outside the returned function, so that both workspaces get the same
  // action. Rolling inside it would make them drift apart.
  const selected = roll(CUES);
  const type = roll(["Audio", "Text", "Group"]);
  const values = roll([{ "q name": name, notes: "Mine", "pre wait": 7 }, { "q name": "" }]);
  const findSelected = (workspace: ModelWorkspace) =>
    workspace.allCues().filter((cue) => cue.values["q name"] === selected);
  const paste = (workspace: ModelWorkspace) => {
    workspace.pasteCue(type, values).isOpen = false;
  };
  return roll([
    paste,
    paste,
    (workspace) => {
      workspace.selected = findSelected(workspace);
    },
    (workspace) => {
      // The captions follow the first cue.
      for (const cue of findSelected(workspace).filter(({ values }) => values["q name"] !== CUES[0])) {
        workspace.delete(cue);
        workspace.pasteCue(cue.type, cue.values);
      }
    },
  ]);
}

/** The designer's cues, without the captions. Empty cues are compared by their type only. */
function designOf({ type, values, cues }: ModelCue): unknown {
  // The recursion repeats this filter at each level, so captions are left out inside the
  // designer's Groups as well.
  const own = cues.filter(({ values: { notes } }) => !String(notes).includes("Lanternquill"));
  const details = values["q name"] && [values["q name"], values.notes, values["pre wait"]];
  return [type, details, own.map(designOf)];
}

test("whatever a designer creates, pastes and selects while captions are sent is as it would be without them", async () => {
  vi.spyOn(console, "info").mockReturnValue();
  const show = qlabShow(numberedLines(4));
  for (let seed = 1; seed <= 20; seed += 1) {
    const roll = diceOf(seed);
    const { model, access } = qlabDouble();
    const workspace = design(model.openWorkspace());
    const withoutCaptions = design(new ModelWorkspace("Hamlet"));
    const service = new QlabAuthoringService({ access, activePackage: () => show, canAuthor: () => true });
    const captions = allCaptions(show, workspace);
    const anchorCueUniqueId = workspace.selected[0]?.id ?? null;
    const target = { ...captions.target, placement: "after", anchorCueUniqueId };
    const { preview } = await service.prepare({ ...captions, target });

    let makes = 0;
    // A start of 20 makes the first action due at the 20th event. If that event does not fit, or
    // fewer than two cues have been made, the count goes on below 0 and the action happens at the
    // first event that fits.
    let eventsToNext = roll([20, 40, 60, 80, 100]);
    model.onEvent = (event) => {
      eventsToNext -= 1;
      if (event === "make") makes += 1;
      // Between reading and changing the selection, the importer can't notice what the designer does.
      if (eventsToNext > 0 || makes < 2 || !/^(make|set (?!selected))/.test(event)) return;
      eventsToNext = roll([30, 45, 60]);
      const act = nextAction(roll, `New ${model.eventCount}`);
      for (const each of [workspace, withoutCaptions]) act(each);
    };
    const { ok, message } = await service.execute(preview?.planId ?? "");
    expect({ seed, ok, message }).toEqual({ seed, ok: true, message: undefined });
    expect([seed, designOf(workspace.currentList)]).toEqual([seed, designOf(withoutCaptions.currentList)]);
    // Looks at the first child of each top-level cue. A cue without children, or whose first child
    // has no text, adds nothing, so the designer's own cues do not disturb the list.
    const texts = workspace.currentList.cues.flatMap(({ cues }) => cues[0]?.values.text ?? []);
    expect([seed, ...texts]).toEqual([seed, "Line 1.", "Line 2.", "Line 3.", "Line 4."]);
  }
});
