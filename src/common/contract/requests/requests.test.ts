import { expect, test } from "vitest";
import type { z } from "zod";
import { rendererModel, uuid } from "../../../../tests/builders/snapshots";
import { CueSearchRequestSchema } from "../cue-search";
import { DodazezevOperatorActionSchema } from "../operator-action";
import { ProjectionQuickActionSchema } from "../projection-quick-action";
import { ProjectionSettingsPreviewRequestSchema, ProjectionSettingsPreviewSchema } from "../settings-preview";
import { DownloadCloudPackageRequestSchema, OpenCloudWorkspaceRequestSchema } from "./cloud-requests";
import { CopyAudienceUrlRequestSchema } from "./phone-requests";
import { SetLocaleRequestSchema } from "./show-requests";
import { DownloadUpdateRequestSchema, InstallUpdateRequestSchema } from "./update-requests";

const search = CueSearchRequestSchema;
const action = DodazezevOperatorActionSchema;
const quick = ProjectionQuickActionSchema;
const preview = ProjectionSettingsPreviewRequestSchema;
const candidateId = "0".repeat(64);
const previewDefaults = {
  contentLane: "projector",
  presentation: "cue",
  safeAreaGuideActive: false,
  presentOnOutput: false,
};

type Case = { name: string; schema: z.ZodType; record: object; crosses?: object };

test.each<Case>([
  { name: "going live without options", schema: action, record: { type: "go_live" } },
  {
    name: "a search, trimmed before its length is checked",
    schema: search,
    record: { query: ` ${"a".repeat(128)} ` },
    crosses: { query: "a".repeat(128) },
  },
  {
    name: "the last page of the longest timeline",
    schema: search,
    record: { query: "  ", window: { offset: 99_999, limit: 1000 } },
    crosses: { query: "", window: { offset: 99_999, limit: 1000 } },
  },
  {
    name: "a download without a full sync by default",
    schema: DownloadCloudPackageRequestSchema,
    record: { jobId: uuid(1) },
    crosses: { jobId: uuid(1), requireFullSync: false },
  },
  {
    name: "an installation of the current version by default",
    schema: InstallUpdateRequestSchema,
    record: { candidateId },
    crosses: { candidateId, kind: "current" },
  },
  {
    name: "a preview of the longest cue",
    schema: preview,
    record: { outputId: "main", target: "longest" },
    crosses: { outputId: "main", target: "longest", ...previewDefaults },
  },
  {
    name: "a preview of a phone in another language",
    schema: preview,
    record: { outputId: "main", target: 99_999, contentLane: "mobile", language: "fr" },
    crosses: { ...previewDefaults, outputId: "main", target: 99_999, contentLane: "mobile", language: "fr" },
  },
  { name: "an upper-case colour", schema: quick, record: { type: "set_text_color", color: "#FFEE00" } },
  {
    name: "the cloud's dashboard",
    schema: OpenCloudWorkspaceRequestSchema,
    record: { destination: "dashboard" },
  },
])("accepts $name", ({ schema, record, crosses }) => {
  expect(schema.parse(record)).toStrictEqual(crosses ?? record);
});

test.each<Case>([
  { name: "a cue in an action that has none", schema: action, record: { type: "next", sequence: 3 } },
  { name: "a jump to a negative index", schema: action, record: { type: "jump", sequence: -1 } },
  { name: "a jump to a fractional index", schema: action, record: { type: "jump", sequence: 2.5 } },
  { name: "an unknown audience", schema: action, record: { type: "go_live", audience: "cloud" } },
  { name: "a font step that is too large", schema: quick, record: { type: "change_font_size", delta: 2 } },
  { name: "an offset that is too small", schema: quick, record: { type: "nudge_vertical", delta: 1 } },
  { name: "a search text that is too long", schema: search, record: { query: "a".repeat(129) } },
  {
    name: "an empty section of the timeline",
    schema: search,
    record: { query: "", window: { offset: 0, limit: 0 } },
  },
  {
    name: "a section beyond the maximum number of cues",
    schema: search,
    record: { query: "", window: { offset: 100_000, limit: 1 } },
  },
  { name: "an unknown kind of update", schema: DownloadUpdateRequestSchema, record: {} },
  {
    name: "a dashboard with a job",
    schema: OpenCloudWorkspaceRequestSchema,
    record: { jobId: uuid(1), destination: "dashboard" },
  },
  { name: "a regional locale", schema: SetLocaleRequestSchema, record: { locale: "en-GB" } },
  {
    name: "an incomplete address",
    schema: CopyAudienceUrlRequestSchema,
    record: { url: "captions.example" },
  },
  {
    name: "an address that is too long",
    schema: CopyAudienceUrlRequestSchema,
    record: { url: `https://captions.example/${"a".repeat(2048)}` },
  },
  { name: "a preview past the last cue", schema: preview, record: { outputId: "main", target: 100_000 } },
  {
    name: "a preview of the shortest cue",
    schema: preview,
    record: { outputId: "main", target: "shortest" },
  },
])("refuses $name", ({ schema, record }) => {
  expect(schema.safeParse(record).success).toBe(false);
});

test.each([
  {
    name: "searches a section of the timeline",
    schema: search,
    record: { query: "a", window: { offset: 0, limit: 100 } },
    issue: { path: [], message: "Only timeline reads accept a window." },
  },
  {
    name: "previews the projector in a specific language",
    schema: preview,
    record: { outputId: "main", target: 0, language: "fr" },
    issue: { path: ["language"], message: "A preview language override is mobile-only." },
  },
  {
    name: "shows a cue beyond the end of the show",
    schema: ProjectionSettingsPreviewSchema,
    record: { count: 3, cueIndex: 3, visualUnits: 12.5, longCueCount: 0, model: rendererModel() },
    issue: { path: [], message: "Settings preview cue index must be within the prepared show." },
  },
])("returns an error message for a record that $name", ({ schema, record, issue }) => {
  expect(schema.safeParse(record).error?.issues).toMatchObject([issue]);
});
