/*
 * Checks the export and import of preset files: the round trip, the defaults for missing values,
 * and the exact error lists for bad input. Most import cases take one valid file as text, damage a
 * small part of it, and pass it through a real file on disk. They compare the whole error list, so
 * the order of the validation steps is part of what is tested.
 */
import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { beforeEach, expect, test } from "vitest";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { DEFAULT_PROJECTION_SETUP_STATE } from "./output-setup";
import { DEFAULT_PROJECTION_PRESET } from "./preset";
import {
  buildProjectionPresetExportFile,
  PROJECTION_PRESET_EXPORT_MAX_BYTES,
  type ProjectionPresetExportFile,
  parseProjectionPresetExportFile,
  serializeProjectionPresetExportFile,
} from "./preset-export";

/**
 * The "ß" takes two bytes in UTF-8, so the size tests notice if characters are counted instead of
 * bytes.
 */
const preset = { ...DEFAULT_PROJECTION_PRESET, name: "Großes Haus", textColor: "#f8e9a1" };
const setup = { ...DEFAULT_PROJECTION_SETUP_STATE, offsetYPercent: -12, secondaryLanguage: "zh-Hant" };

let folder: string;
beforeEach(() => {
  folder = temporaryFolder();
});

/** Writes the text to a real file and reads it back, as when an operator shares a preset. */
async function viaFile(text: string): Promise<string> {
  const path = join(folder, "preset.json");
  await writeFile(path, text);
  return readFile(path, "utf8");
}

/**
 * Throws on refused settings, so a test with wrong input shows the reasons instead of failing
 * later on a missing file.
 */
function exported(
  input: Partial<Parameters<typeof buildProjectionPresetExportFile>[0]> = {},
): ProjectionPresetExportFile {
  const result = buildProjectionPresetExportFile({ preset, setup, ...input });
  if (!result.ok) throw new Error(result.errors.join(" "));
  return result.file;
}

test("an exported file gives the same settings when it is imported", async () => {
  const scope = { tenantId: "t", showId: "s", jobId: "j", outputId: "screen-b" } as const;
  // The offset is one hour, so 20:30 is expected as 19:30 UTC below.
  const file = exported({ scope, appBuildId: "1.2.3", exportedAt: "2025-01-31T20:30:00+01:00" });
  const text = serializeProjectionPresetExportFile(file);
  // The kind must come first, indented by two spaces, and the text must end with a line break. The
  // s flag lets the dot match line breaks.
  expect(text).toMatch(/^\{\n {2}"kind": .*\}\n$/s);
  expect(text).toContain("Großes Haus");
  const imported = parseProjectionPresetExportFile(await viaFile(text));
  // The scope has no projectId, so the built file holds it as undefined and the text omits it.
  // toEqual treats both as equal.
  expect(imported).toEqual({ ok: true, file });
  expect(file).toMatchObject({
    exportedAt: "2025-01-31T19:30:00.000Z",
    app: { name: "Lanternquill", dozBuildId: "1.2.3" },
    source: { ...scope, appBuildId: "1.2.3" },
    preset,
    setup,
  });
});

test("omits an unknown source", () => {
  expect(exported().source).toBeUndefined();
  expect(exported({ appBuildId: "1.2.3" }).source).toEqual({ appBuildId: "1.2.3" });
});

test("refuses to export settings that it could not import", () => {
  // One fault for each validation step: a day that doesn't exist, a name that only the schema
  // finds too long, and an offset out of range. The errors come in the order of the steps.
  const result = buildProjectionPresetExportFile({
    exportedAt: "2025-02-30T00:00:00Z",
    preset: { ...preset, name: "x".repeat(257) },
    setup: { ...setup, offsetXPercent: 150 },
  });
  expect(result).toEqual({
    ok: false,
    errors: ["exportedAt is invalid.", "preset is invalid.", "setup.offsetXPercent is invalid."],
  });
});

test("adds defaults for missing values", () => {
  // Takes out the fields that have a default. The languages must come back as empty texts, and
  // bestModeEnabled as true.
  const { bestModeEnabled, secondaryLanguage, tertiaryLanguage, ...oldSetup } = setup;
  const { kind, schemaVersion, exportedAt } = exported();
  // There is no preset at all, and the source holds only a blank text, so it must disappear from
  // the result.
  const file = { kind, schemaVersion, exportedAt, source: { showId: " " }, setup: oldSetup };
  // toStrictEqual also fails on keys that are present but undefined, so app and source must really
  // be absent.
  expect(parseProjectionPresetExportFile(JSON.stringify(file))).toStrictEqual({
    ok: true,
    file: {
      kind,
      schemaVersion,
      exportedAt,
      preset: DEFAULT_PROJECTION_PRESET,
      setup: { ...setup, bestModeEnabled: true, secondaryLanguage: "" },
    },
  });
});

/**
 * Compact JSON without spaces. The cases below replace exact fragments such as "setup":{ in it, so
 * they depend on this format.
 */
const valid = JSON.stringify(exported());
/**
 * Replaces only the first brace, so the new member becomes the first one of the root object.
 */
const withMember = (member: string) => valid.replace("{", `{${member},`);
/**
 * For example, nested(2) gives [[]].
 */
const nested = (levels: number) => "[".repeat(levels) + "]".repeat(levels);
const unsupported = "file contains unsupported field: x.";
const tooComplex = "Import file is too deeply nested or complex.";

// Content errors come before those for unsupported fields, because the content is scanned first.
// The 60,000 nested lists need 120,000 bytes, which is still below the size limit, so they reach
// the depth check. In the last case, the setup errors follow their own fixed order, with
// customScreenWidth before bestModeEnabled although the file has them the other way round.
test.each([
  {
    name: "a file that is too large",
    text: valid + " ".repeat(PROJECTION_PRESET_EXPORT_MAX_BYTES + 1 - Buffer.byteLength(valid)),
    errors: ["Import file must be 131072 bytes or smaller."],
  },
  { name: "a byte-order mark", text: `\ufeff${valid}`, errors: ["Import file is not valid JSON."] },
  { name: "a list", text: "[]", errors: ["Import file must be a JSON object."] },
  // The member itself is one level below the root, so the value inside n brackets is n levels deep.
  { name: "a value 64 levels deep", text: withMember(`"x":${nested(64)}`), errors: [unsupported] },
  {
    name: "a value 65 levels deep",
    text: withMember(`"x":${nested(65)}`),
    errors: [tooComplex, unsupported],
  },
  {
    name: "a file of the maximum depth",
    text: withMember(`"x":${nested(60_000)}`),
    errors: [tooComplex, unsupported],
  },
  {
    name: "too many values",
    text: withMember(`"x":[${Array(4_096).fill(0)}]`),
    errors: [tooComplex, unsupported],
  },
  {
    name: "a prototype",
    text: withMember('"__proto__":{"setup":1}'),
    errors: [
      "file.__proto__ is not allowed in a projection preset export.",
      "file contains unsupported field: __proto__.",
    ],
  },
  {
    name: "credentials, in the order of the file",
    text: valid.replace('"app":{', '"app":{"Access-Token":1,"secret":2,'),
    errors: [
      "file.app.secret is not allowed in a projection preset export.",
      "file.app.Access-Token is not allowed in a projection preset export.",
      "app contains unsupported field: Access-Token.",
      "app contains unsupported field: secret.",
    ],
  },
  {
    name: "a link",
    text: valid.replace('"setup":{', '"setup":{"link":"x",'),
    errors: [
      "file.setup.link is not allowed in a projection preset export.",
      "setup contains unsupported field: link.",
    ],
  },
  {
    name: "a credential in a text",
    text: valid.replace("Großes Haus", "Bearer  abc.def"),
    errors: ["file.preset.name contains forbidden runtime/cloud text."],
  },
  {
    name: "a file of another kind",
    text: '{"schemaVersion":"1","app":null,"source":[],"preset":{"fontSizePx":10}}',
    errors: [
      "Import file kind is invalid.",
      "Import file schemaVersion is invalid.",
      "exportedAt is invalid.",
      "app must be an object.",
      "source must be an object.",
      "fontSizePx must be between 18 and 140.",
      "setup must be an object.",
    ],
  },
  {
    name: "settings outside their limits",
    text: valid
      .replace('"customScreenWidth":""', '"customScreenWidth":"12a"')
      .replace('"screenCount":"1"', '"screenCount":1')
      .replace('"bestModeEnabled":true', '"bestModeEnabled":null'),
    errors: [
      "setup.customScreenWidth is invalid.",
      "setup.bestModeEnabled is invalid.",
      "setup.screenCount is invalid.",
    ],
  },
])("reports the errors of $name", async ({ text, errors }) => {
  expect(parseProjectionPresetExportFile(await viaFile(text))).toEqual({ ok: false, errors });
});

test("accepts a file of exactly the maximum size in bytes", () => {
  // Trailing spaces are valid JSON and one byte each, so the size is the only thing that changes.
  // One more space is refused in the table above.
  const fill = PROJECTION_PRESET_EXPORT_MAX_BYTES - Buffer.byteLength(valid);
  expect(parseProjectionPresetExportFile(valid + " ".repeat(fill)).ok).toBe(true);
});

test("refuses a cyclic value", () => {
  const cyclic: Record<string, unknown> = { ...exported() };
  // JSON text can't express a cycle, so the value is passed already parsed. The list has further
  // errors, because the fields of the root aren't allowed in a source.
  cyclic.source = cyclic;
  expect(parseProjectionPresetExportFile(cyclic)).toMatchObject({
    ok: false,
    errors: expect.arrayContaining(["Import file must not contain cyclic data."]),
  });
});
