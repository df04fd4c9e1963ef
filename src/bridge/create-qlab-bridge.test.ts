import { expect, test } from "vitest";
import { scriptedPageChannel } from "../../tests/builders/page-channel";
import { uuid } from "../../tests/builders/snapshots";
import { QLAB_IPC } from "../common/qlab/qlab-requests";
import { createControllerBridge } from "./create-controller-bridge";
import type { PageChannel } from "./page-channel";

const createQlabBridge = (channel: PageChannel) => createControllerBridge(channel).qlab;

test.each([
  {
    name: "a placement",
    reply: { workspaceUniqueId: "W", checkedAt: "2030-01-01T20:00:00Z", editable: true, rows: [] },
  },
  { name: "a refusal", reply: { ok: false, code: "not_ready" } },
  { name: "null after the show has changed", reply: null },
])("an inspection returns $name", async ({ reply }) => {
  const { channel } = scriptedPageChannel(() => reply);
  const inspection = createQlabBridge(channel).inspectPlacement({ workspaceUniqueId: "W", options: {} });
  await expect(inspection).resolves.toEqual(reply);
});

test("an inspection with an invalid reply rejects", async () => {
  const { channel } = scriptedPageChannel(() => ({ ok: false }));
  const inspection = createQlabBridge(channel).inspectPlacement({ workspaceUniqueId: "W", options: {} });
  await expect(inspection).rejects.toThrow();
});

test("clearing a drag needs no transfer id and ignores the reply", async () => {
  const { channel, sent } = scriptedPageChannel(() => "anything");
  const bridge = createQlabBridge(channel);
  await expect(bridge.clearDrag()).resolves.toBeUndefined();
  await expect(bridge.clearDrag(uuid(1))).resolves.toBeUndefined();
  await expect(bridge.clearDrag("that one")).rejects.toThrow();
  expect(sent).toEqual([
    { name: QLAB_IPC.clearDrag.name, argument: undefined },
    { name: QLAB_IPC.clearDrag.name, argument: uuid(1) },
  ]);
});
