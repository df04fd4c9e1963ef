import { countOperations } from "./dying-disk";
import { launchOn } from "./profile-launch";

// Runs in a process that will be killed. If it survives, it prints the number of disk operations of the start.

const [computer = "", answer] = process.argv.slice(2);
await launchOn(computer, answer === "import");
process.stdout.write(String(countOperations()));
