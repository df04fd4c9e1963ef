/*
 * Saves the window preferences and the preset of one look in turn, in the folder given as the
 * argument, so that a kill can hit either of them.
 */
import path from "node:path";
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { OperatorPreferences } from "../../src/main/preferences/operator-preferences";
import { NativeProjectionPresetStore } from "../../src/main/projection/settings-on-disk";
import { showPackageDocuments } from "../builders/show-package-documents";

// Runs in a process that the test kills. Reports when everything has been saved once, and then continues saving.

const [folder = ""] = process.argv.slice(2);
const { manifest, profiles } = showPackageDocuments();
const [look] = profiles.profiles;
if (!look) throw new Error("The package has no look.");

const presets = new NativeProjectionPresetStore({
  rootDir: path.join(folder, "presets"),
  appBuildId: "1.2.3",
  now: () => Date.parse(manifest.createdAt),
});
const preferences = new OperatorPreferences(path.join(folder, "windows.json"));
for (let round = 0; ; round += 1) {
  preferences.saveOperatorPreferences(createInitialProjectionV1State());
  await preferences.flushWindowPreferences();
  // The text size runs from 20 to 119 and then starts at 20 again, so one save differs from the
  // next.
  await presets.save(manifest, "main", {
    ...look,
    preset: { ...look.preset, fontSizePx: 20 + (round % 100) },
  });
  // The test begins its random wait at this output, so it comes only after both saves have
  // finished.
  if (round === 0) process.stdout.write("saved\n");
}
