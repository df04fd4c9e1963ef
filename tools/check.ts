// Checks types and style, without running the tests.
import { spawnSync } from "node:child_process";

const checks = { types: ["tsc", "-p", "tsconfig.json"], style: ["biome", "ci", "."] };
/**
 * The second check runs even if the first fails. A tool that can't start or is killed has the
 * status null, so it counts as failed.
 */
const failed = Object.entries(checks).filter(([what, [tool, ...parameters]]) => {
  console.log(`Checking ${what} …`);
  return spawnSync(`node_modules/.bin/${tool}`, parameters, { stdio: "inherit" }).status !== 0;
});
for (const [what] of failed) console.log(`Failed: ${what}`);
process.exit(failed.length === 0 ? 0 : 1);
