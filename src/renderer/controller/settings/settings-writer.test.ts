import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type { SettingsEdit } from "@lanternquill/shared-ui/projection-settings/settings-edits";
import { beforeEach, expect, test } from "vitest";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";
import { preparedShow } from "../prepared-show.test-data";
import { SettingsWriter } from "./settings-writer";

const ok: DodazezevActionResult = { ok: true, code: "ok" };
const refused: DodazezevActionResult = { ok: false, code: "invalid_request" };

let writer: SettingsWriter;
let sent: UpdateProjectionSettingsRequest[];
/** Answers the oldest pending write. */
let answer: (result: DodazezevActionResult) => Promise<void>;

beforeEach(() => {
  sent = [];
  const waiting: ((result: DodazezevActionResult) => void)[] = [];
  writer = new SettingsWriter({
    updateProjectionSettings: (request) => {
      sent.push(request);
      return new Promise((resolve) => waiting.push(resolve));
    },
  });
  const turn = () => new Promise((resolve) => setImmediate(resolve));
  answer = async (result) => {
    await turn();
    waiting.shift()?.(result);
    await turn();
  };
  writer.sync(outputsWith({}));
});

function outputsWith(look: Partial<ProjectionPreset>) {
  return preparedShow().projection.outputs.map((output) => ({
    ...output,
    settings: { ...output.settings, preset: { ...output.settings.preset, ...look } },
  }));
}

const look =
  (preset: Partial<ProjectionPreset>): SettingsEdit =>
  (settings) => ({ ...settings, preset: { ...settings.preset, ...preset } });
const draft = () => writer.drafts.get("main")?.preset;
const before = outputsWith({})[0]?.settings.preset;

test("edits take effect at once, are written in order, and stay until the show contains them", async () => {
  const edits = [70, 71, 72].map((fontSizePx) => writer.edit(["main"], look({ fontSizePx })));
  expect(draft()).toMatchObject({ fontSizePx: 72 });
  for (const _ of edits) await answer(ok);
  expect(sent.map(({ preset }) => preset.fontSizePx)).toEqual([70, 71, 72]);

  writer.sync(outputsWith({ fontSizePx: 71 }));
  expect(draft()).toMatchObject({ fontSizePx: 72 });
  writer.sync(outputsWith({ fontSizePx: 72 }));
  expect(writer.drafts.size).toBe(0);
});

test("undoing an edit also counts for the next edit, even if the first one has just been written", async () => {
  void writer.edit(["main"], look({ textColor: "#123456" }));
  void writer.edit(["main"], look({ textColor: before?.textColor }));
  // The show still has the old colour. The write of the new one is in progress.
  writer.sync(outputsWith({}));
  await answer(ok);
  writer.sync(outputsWith({ textColor: "#123456" }));
  void writer.edit(["main"], look({ maxLines: 5 }));
  expect(draft()).toMatchObject({ textColor: before?.textColor, maxLines: 5 });
});

test("a write that changes nothing leaves no draft, although no snapshot follows", async () => {
  const edit = writer.edit(["main"], look({}));
  await answer(ok);
  expect(await edit).toEqual(ok);
  expect(writer.drafts.size).toBe(0);
});

test("a refused edit stays, doesn't block later ones, and can be undone", async () => {
  const first = writer.edit(["main"], look({ maxLines: 9 }));
  const second = writer.edit(["main"], look({ fontWeight: 700 }));
  await answer(refused);
  await answer(ok);
  expect(await Promise.all([first, second])).toEqual([refused, ok]);
  expect(draft()).toMatchObject({ maxLines: 9, fontWeight: 700 });
  writer.amend(["main"], look({ maxLines: before?.maxLines, fontWeight: before?.fontWeight }));
  expect(writer.drafts.size).toBe(0);
  expect(sent).toHaveLength(2);
});

test("pending edits aren't written to another show", async () => {
  void writer.edit(["main"], look({ maxLines: 3 }));
  const late = writer.edit(["main"], look({ maxLines: 4 }));
  await answer(ok);
  const later = writer.edit(["main"], look({ maxLines: 5 }));
  writer.close();
  await answer(ok);
  expect(await late).toEqual(ok);
  expect(await later).toMatchObject({ ok: false, code: "cloud_package_changed" });
  expect(sent).toHaveLength(2);
});

test("when the page closes, only the latest edits are written, and only once", async () => {
  const edits = [70, 71, 72].map((fontSizePx) => writer.edit(["main"], look({ fontSizePx })));
  await new Promise(setImmediate);
  writer.flush();
  const sizes = () => sent.map(({ preset }) => preset.fontSizePx);
  expect(sizes()).toEqual([70, 72]);
  // The operator has cancelled closing the window.
  await answer(ok);
  await answer(refused);
  expect(await Promise.all(edits)).toEqual([ok, refused, refused]);
  void writer.edit(["main"], look({ fontSizePx: 73 }));
  await answer(ok);
  expect(sizes()).toEqual([70, 72, 73]);
});
