// Builds the program.
//
//   npm run build                                       for developers, into build/program
//   npm run build -- --packaged                         as users get it, into build/packaged-program
//   npm run build -- --packaged --deployment OURS.json  the same for a service of your own
//
// deployment.json at the root of the repository names the service: its addresses, the build profile and the
// public keys that sign its shows and updates. Its values are examples, and nobody holds the private keys.
// A packaged program can check itself:
//
//   LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE=1 node build/packaged-program/main/index.mjs
import { parseArgs } from "node:util";
import { buildProgram } from "./build-program";

const { values } = parseArgs({
  options: { packaged: { type: "boolean" }, deployment: { type: "string" } },
});
const folder = await buildProgram({ isPackaged: values.packaged, deploymentFile: values.deployment });
console.log(`Built the program into ${folder}.`);
