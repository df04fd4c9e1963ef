import { killWhileImporting } from "./crash-test/kill-while-importing";
import { killWhileWriting } from "./crash-test/kill-while-writing";

// Kills the program while it imports another profile, at each disk operation, and while it writes the package cache, at
// random moments: npm run crash-test [-- KILLS]
const kills = Number(process.argv[2] ?? 300);
if (!Number.isSafeInteger(kills) || kills < 1) {
  console.error("Say how many processes to kill: npm run crash-test -- 300");
  process.exit(2);
}
try {
  console.log("Killing a profile import at each of its disk operations, and the start after it …");
  const { operations, recoveryOperations, before, imported } = await killWhileImporting();
  console.log(`${operations} operations import a profile, ${recoveryOperations} undo half an import.`);
  console.log(`Afterwards the old profile was there whole ${before} times, the new one ${imported} times.`);

  console.log(`Killing ${kills} processes while they store shows …`);
  const { interruptedWrites, finishedWrites } = await killWhileWriting(kills);
  console.log(`${finishedWrites} writes finished, ${interruptedWrites} were cut off.`);
  console.log(`After each of the ${kills} kills the old or the new show was there whole.`);
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}
