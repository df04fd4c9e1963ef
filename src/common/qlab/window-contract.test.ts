/*
 * Checks the QLab window schemas from both sides: records that must pass, with the value that
 * parsing gives, and records that must be refused. Both tables build their records from the same
 * small fixtures and change or add just the field in question. A refused record must therefore
 * break a single rule, and the second test counts the issues to prove it.
 */
import { expect, test } from "vitest";
import type { z } from "zod";
import { qlabWorkspaceSnapshot } from "../../../tests/builders/qlab-workspace-snapshot";
import { replaceAt } from "../../../tests/builders/replace-at";
import { uuid } from "../../../tests/builders/snapshots";
import {
  QlabAuthoringActionResultSchema,
  QlabDragMountSchema,
  QlabInputResultSchema,
  QlabLibraryQuerySchema,
  QlabLibraryRangeSchema,
  QlabStageListSchema,
  QlabWorkspaceIdSchema,
  QlabWorkspaceSnapshotSchema,
} from "./window-contract";

/**
 * Holds the fields that page queries and ranges share. Both schemas are strict, so paging or range
 * fields are added per case.
 */
const filter = { packageId: uuid(1), language: "en", query: "storm", stageDirectionMode: "skip" };
/**
 * Valid as a row, which has no upper width. As a handle it breaks one rule: 500 is over the limit
 * of 400, while 20 is within the height limit of 100.
 */
const zone = { x: 0, y: 0, width: 500, height: 20 };
const snapshot = qlabWorkspaceSnapshot();
/**
 * Repeats the schema's own message, so the two must be changed together.
 */
const mountRule = "Mount either a handle or selected rows.";

/**
 * `crosses` is the expected parse result, needed where it differs from the record.
 */
type Case = { name: string; schema: z.ZodType; record: unknown; crosses?: unknown };

test.each<Case>([
  { name: "a snapshot", schema: QlabWorkspaceSnapshotSchema, record: snapshot },
  {
    name: "the first page of the cues",
    schema: QlabLibraryQuerySchema,
    record: { ...filter, query: " storm " },
    crosses: { ...filter, offset: 0, limit: 100 },
  },
  {
    name: "a range that was selected upwards",
    schema: QlabLibraryRangeSchema,
    record: { ...filter, from: 40, to: 10 },
  },
  { name: "no drag zones", schema: QlabDragMountSchema, record: { transferId: uuid(1), rows: [] } },
  { name: "a wide drag zone", schema: QlabDragMountSchema, record: { transferId: uuid(1), rows: [zone] } },
  { name: "QLab's own id", schema: QlabWorkspaceIdSchema, record: "  workspace" },
  { name: "an unsaved workspace", schema: QlabStageListSchema, record: { status: "unsaved" } },
  {
    name: "a successful cancellation",
    schema: QlabAuthoringActionResultSchema,
    record: { ok: true, code: "cancelled", preview: null },
  },
])("$name is accepted", ({ schema, record, crosses = record }) => {
  // Without `crosses`, parsing must change nothing: QLab's id keeps its two leading spaces. In the
  // page query, " storm " is trimmed and the missing offset and limit become 0 and 100.
  expect(schema.parse(record)).toEqual(crosses);
});

test.each([
  {
    name: "more completed cues than there are",
    schema: QlabWorkspaceSnapshotSchema,
    record: replaceAt(snapshot, "authoringProgress.total", 3),
  },
  {
    name: "an unknown field in the snapshot",
    schema: QlabWorkspaceSnapshotSchema,
    record: replaceAt(snapshot, "input.volume", 3),
  },
  { name: "a page that is too long", schema: QlabLibraryQuerySchema, record: { ...filter, limit: 201 } },
  {
    name: "a range with the fields of a page",
    schema: QlabLibraryRangeSchema,
    record: { ...filter, from: 0, to: 1, offset: 0 },
  },
  {
    name: "a drag without an area",
    schema: QlabDragMountSchema,
    record: { transferId: uuid(1) },
    message: mountRule,
  },
  {
    name: "a drag with a handle and rows",
    schema: QlabDragMountSchema,
    record: { transferId: uuid(1), rect: { ...zone, width: 400 }, rows: [] },
    message: mountRule,
  },
  {
    name: "a handle as wide as a row",
    schema: QlabDragMountSchema,
    record: { transferId: uuid(1), rect: zone },
  },
  {
    name: "a success with a reason for failure",
    schema: QlabInputResultSchema,
    record: { ok: true, code: "not_ready" },
  },
  {
    name: "stages of an unsaved workspace",
    schema: QlabStageListSchema,
    record: { status: "unsaved", stages: [] },
  },
])("$name is refused", ({ schema, record, message = "" }) => {
  // `safeParse` returns the error instead of throwing it. For a record that was accepted, `error`
  // is undefined and the next line fails.
  const { error } = schema.safeParse(record);
  // A second issue would mean that the record is also refused for an unintended reason. That is
  // why the handle mounted together with rows is narrowed to 400.
  expect(error?.issues).toHaveLength(1);
  // The two mount cases name a message, to prove that the rule about handle and rows refused them.
  expect(error?.issues[0]?.message).toContain(message);
});
