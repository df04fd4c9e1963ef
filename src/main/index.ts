import { createShell } from "../shell/create-shell";
import { startApplication } from "./application/start-up";

const shell = await createShell().catch((error: unknown) => {
  // Without a display server there is no place for a message either.
  const reason = error instanceof Error ? error.message : String(error);
  console.error(`[dodazezev-startup] DODAZEZEV_STARTUP_SHELL_READY_FAILED. ${reason}`);
  process.exit(1);
});
await startApplication(shell);
