// Builds the program.
//
//   npm run build                                       for developers, into build/program
//   npm run build -- --packaged                         as users get it: a Debian package in build
//   npm run build -- --packaged --deployment OURS.json  the same for a service of your own
//
// deployment.json at the root of the repository names the service: its addresses, the build profile and the
// public keys that sign its shows and updates. Its values are examples, and nobody holds the private keys.
// The program in the package also lies in build/packaged-program. It can check itself:
//
//   LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE=1 build/packaged-program/orrivane-cue-vezevod
import { parseArgs } from "node:util";
import { incompleteLocales } from "@lanternquill/texts/missing-translations";
import { buildProgram } from "./build-program";
import { buildDebianPackage } from "./release/debian-package";
import { readSourceState } from "./release/release-records";
import { installSystemPackages, systemPackages } from "./system-packages";

const { values } = parseArgs({
  options: { packaged: { type: "boolean" }, deployment: { type: "string" } },
});
if (values.packaged) {
  refuseMissingTranslations();
  refuseMissingHistory();
}
const folder = await buildProgram({ isPackaged: values.packaged, deploymentFile: values.deployment });
console.log(`Built the program into ${folder}.`);
if (values.packaged) {
  installSystemPackages(systemPackages.forTheDebianPackage);
  console.log(`Install it with: sudo apt install ./${buildDebianPackage(folder, values.deployment)}`);
}

/** Developers may add an English text alone, but users get the program in every language. */
function refuseMissingTranslations(): void {
  const locales = incompleteLocales();
  if (locales.length === 0) return;
  console.error(`Some texts are still missing in ${locales.join(", ")}.`);
  console.error(`To list them: npm run missing-translations -- ${locales.join(" ")}`);
  process.exit(1);
}

/** The number of a package is the number of commits. An update is only installed if it has increased. */
function refuseMissingHistory(): void {
  if (readSourceState()) return;
  console.error(
    "The number of a package is the number of commits, but git can't read the whole history here.",
  );
  console.error("Build it in a complete clone of the repository that belongs to you.");
  process.exit(1);
}
