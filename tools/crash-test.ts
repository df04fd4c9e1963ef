import { killWhileWriting } from "./crash-test/kill-while-writing";

// Kills the package cache at random moments of its writes: npm run crash-test [-- KILLS]
const kills = Number(process.argv[2] ?? 300);
if (!Number.isSafeInteger(kills) || kills < 1) {
  console.error("Say how many processes to kill: npm run crash-test -- 300");
  process.exit(2);
}
console.log(`Killing ${kills} processes while they store shows …`);
try {
  const { interruptedWrites, finishedWrites } = await killWhileWriting(kills);
  console.log(`${finishedWrites} writes finished, ${interruptedWrites} were cut off.`);
  console.log(`After each of the ${kills} kills the old or the new show was there whole.`);
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}
