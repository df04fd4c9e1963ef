import { countOperations } from "./dying-disk";
import { launchOn } from "./profile-launch";

// A process of its own, to be killed. It tells how many disk operations the start took, if it gets that far.

const [computer = "", answer] = process.argv.slice(2);
await launchOn(computer, answer === "import");
process.stdout.write(String(countOperations()));
