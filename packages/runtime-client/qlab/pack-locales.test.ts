/*
 * Checks that a computer's language and time zone don't influence the cues. The builder is bundled
 * once into a script in memory, which then runs in a new Node process for each setting, because
 * locale and zone are taken from the environment at the start. Each process prints one digest per
 * language, and these must equal the pinned ones.
 */
import { execFileSync } from "node:child_process";
import { buildSync } from "esbuild";
import { expect, test } from "vitest";

const program = buildSync({
  stdin: {
    contents: `
      import { createHash } from "node:crypto";
      import { canonicalizeJson } from "@lanternquill/projection-core/show-package/canonical-json";
      import { buildQlabProjectionManifest } from "./pack-builder";
      import { preparedShow } from "./prepared-show.test-data";
      const digests = ["en", "ja", "ar"].map((language) => {
        const pack = buildQlabProjectionManifest(preparedShow(language));
        return createHash("sha256").update(canonicalizeJson(pack)).digest("hex");
      });
      const { locale, timeZone } = Intl.DateTimeFormat().resolvedOptions();
      console.log(JSON.stringify({ system: [locale, timeZone], digests }));
    `,
    resolveDir: import.meta.dirname,
  },
  bundle: true,
  platform: "node",
  format: "esm",
  write: false,
}).outputFiles[0]?.text;

// These locales sort the script's languages differently, and Turkish has its own upper case.
test.each([
  ["et-EE", "UTC"],
  ["da-DK", "Asia/Tokyo"],
  ["tr-TR", "America/New_York"],
])("a computer set to %s creates the same cues in English, Japanese and Arabic", (locale, timeZone) => {
  const env = { ...process.env, LC_ALL: `${locale.replace("-", "_")}.UTF-8`, TZ: timeZone };
  const output = execFileSync(process.execPath, ["--input-type=module"], { input: program, env });
  // The system values prove that the settings took effect. Without them, equal digests could come
  // from three runs in the same locale.
  expect(JSON.parse(output.toString())).toEqual({
    system: [locale, timeZone],
    digests: [
      "6aaa4fab3926e458e9131b6e40348104fe23dfb42d5a7222c885422ba774acea",
      "256dd2ec4fce19ace895ab1743eb7789bd525353e76fdda859c30f6c1677b4f6",
      "51b2be0195818180cd2d0f8213b4ae3cc5805e1fac9b48fdd4c93d2ce3516e1a",
    ],
  });
});
