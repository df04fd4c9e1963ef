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
import { buildProgram } from "./build-program";
import { buildDebianPackage } from "./release/debian-package";
import { installSystemPackages, systemPackages } from "./system-packages";

const { values } = parseArgs({
  options: { packaged: { type: "boolean" }, deployment: { type: "string" } },
});
const folder = await buildProgram({ isPackaged: values.packaged, deploymentFile: values.deployment });
console.log(`Built the program into ${folder}.`);
if (values.packaged) {
  installSystemPackages(systemPackages.forTheDebianPackage);
  console.log(`Install it with: sudo apt install ./${buildDebianPackage(folder, values.deployment)}`);
}
