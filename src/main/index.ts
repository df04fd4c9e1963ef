import { createShell } from "../shell/linux-shell";
import { startApplication } from "./application/start-up";

await startApplication(await createShell());
