/*
 * Runs discoverQlabTargets against a model of QLab from qlabDouble and compares the discovery that
 * comes back. A test first brings the model into a state through workspaces, selection, consent or
 * an event hook, then passes the matching access object to the call. Both belong to one double, so
 * a later call in the same test sees what was changed on the model before it.
 */
import { expect, test } from "vitest";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import { discoverQlabTargets } from "./discover-targets";
import { UNFINISHED_CAPTION } from "./place-script";

test("lists every cue list of every open workspace, in QLab's order", async () => {
  const { model, access } = qlabDouble();
  const hamlet = model.openWorkspace("Hamlet");
  hamlet.addList("Captions");
  hamlet.addCue(hamlet.currentList, "Audio");
  model.openWorkspace("Macbeth").isShowMode = true;
  const { status, targets } = await discoverQlabTargets(access);
  expect(status).toBe("available");
  expect(targets.map(({ workspaceName, cueListName }) => [workspaceName, cueListName])).toEqual([
    ["Hamlet", "Main Cue List"],
    ["Hamlet", "Captions"],
    ["Macbeth", "Main Cue List"],
  ]);
  // The Audio cue went to the list that was current, which is still the first one after addList.
  // The script reports null for isDemoMode in each target, whatever the workspace is like.
  expect(targets[0]).toMatchObject({ cueCount: 1, isEditMode: true, isShowMode: false, isDemoMode: null });
  expect(targets[2]).toMatchObject({ cueCount: 0, isShowMode: true, selectedAnchorUniqueId: null });
});

test.each([
  { name: "one cue that lies in its list", select: [0], anchor: "Thunder" },
  { name: "two cues", select: [0, 1], anchor: null },
  { name: "a cue in a Group", select: [2], anchor: null },
])("$name selected in QLab offers $anchor as an anchor", async ({ select, anchor }) => {
  const { model, access } = qlabDouble();
  const workspace = model.openWorkspace();
  const { currentList } = workspace;
  const thunder = workspace.addCue(currentList, "Audio", { "q name": "Thunder" });
  const group = workspace.addCue(currentList, "Group");
  // The cases select by index in this array: 0 is Thunder, 1 the Group and 2 the cue inside the
  // Group. For [2], the script takes the Group's id as the id of the anchor's list. It equals no
  // cue list, so the anchor stays null. For [0, 1], the script skips the anchor because two cues
  // are selected.
  const cues = [thunder, group, workspace.addCue(group, "Audio")];
  workspace.selected = cues.filter((_, index) => select.includes(index));
  const { targets } = await discoverQlabTargets(access);
  expect(targets[0]?.selectedAnchorName).toBe(anchor);
});

test("a cue list with nothing but leftovers of an interrupted transfer counts as empty", async () => {
  const { model, access } = qlabDouble();
  const workspace = model.openWorkspace();
  // Two leftovers are the most that lnqCountCues recognises, since it compares notes only up to a
  // count of 2.
  for (const type of ["Memo", "Group"]) {
    workspace.addCue(workspace.currentList, type, { notes: UNFINISHED_CAPTION });
  }
  expect((await discoverQlabTargets(access)).targets[0]?.cueCount).toBe(0);
  workspace.addCue(workspace.currentList, "Audio");
  // With three cues, the count is returned before any notes are read, so the two leftovers are
  // included.
  expect((await discoverQlabTargets(access)).targets[0]?.cueCount).toBe(3);
});

test.each([
  { name: "QLab does not run", spoil: { isRunning: false }, status: "qlab_not_running", code: undefined },
  {
    name: "the user has refused permission",
    spoil: { consent: "refused" },
    status: "automation_denied",
    code: "DODAZEZEV_QLAB_DISCOVER_PROCESS_EXIT",
  },
] as const)("reports when $name", async ({ spoil, status, code }) => {
  const { model, access } = qlabDouble();
  Object.assign(model, spoil);
  const discovery = await discoverQlabTargets(access);
  expect(discovery).toMatchObject({ status, targets: [] });
  // The code for refused permission has no SCRIPT part, so this refusal is reported by the catch
  // block in discoverQlabTargets and not by the script's own error handler.
  expect(discovery.diagnosticCode).toBe(code);
});

test("an error halfway offers no targets and reports the failed step", async () => {
  const { model, access } = qlabDouble();
  model.openWorkspace();
  // Nothing is selected, so the first name of a cue that the script asks for is that of the cue
  // list, in the step CUES.
  model.onEvent = (event) => {
    if (event === "get q name") model.isRunning = false;
  };
  // The status isn't qlab_not_running, because the script checks that only once, before it reads
  // anything. Error -600 loses its sign and becomes the ending _N600.
  expect(await discoverQlabTargets(access)).toMatchObject({
    status: "failed",
    targets: [],
    diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_SCRIPT_CUES_N600",
  });
});

test("a background check never shows the system's permission dialog", async () => {
  const { model, access } = qlabDouble();
  model.openWorkspace();
  model.consent = "not asked";
  expect((await discoverQlabTargets(access, false)).status).toBe("automation_denied");
  // This has to be checked before the next call, which may ask for permission and so change the
  // consent.
  expect(model.consent).toBe("not asked");
  expect((await discoverQlabTargets(access)).status).toBe("available");
});

test("outside macOS nothing is run", async () => {
  const { access } = qlabDouble();
  // If this were called, its plain Error would lead to the code ending in RESPONSE_SCHEMA. The
  // expected code therefore shows that the platform check came first.
  const runQlabAppleScript = () => Promise.reject(new Error("Not here."));
  expect(await discoverQlabTargets({ ...access, platform: "win32", runQlabAppleScript })).toMatchObject({
    status: "failed",
    diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_UNAVAILABLE",
  });
});
