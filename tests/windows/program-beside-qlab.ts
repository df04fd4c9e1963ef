// Main script that runs the program with a simulated QLab.
import { startServices } from "../../src/main/application/services";
import { startApplication } from "../../src/main/application/start-up";
import { osascriptProgram } from "../../src/main/qlab/authoring/scripts/osascript";
import { createQlabWorkspace } from "../../src/main/qlab/create-qlab-workspace";
import { createShell } from "../../src/shell/create-shell";
import { macThatDrags } from "./drag-by-files";

const { BRIDGE_PORT, DRAG_FOLDER, NEXT_PUBLIC_API_URL, OSASCRIPT } = process.env;
const shell = await createShell();
// Adds a native handle, which only exists on macOS.
shell.windows.on("opened", (window) => Object.assign(window, { nativeHandle: new Uint8Array(8) }));

await startApplication(shell, (program, diagnostics) => {
  const services = startServices(program, diagnostics);
  // Without a cloud service, nothing would permit QLab to control the show.
  if (!NEXT_PUBLIC_API_URL) services.connectedControl.qlabPermission = () => "allowed";
  return {
    ...services,
    qlabWorkspace: createQlabWorkspace(program, {
      platform: "darwin",
      osascript: osascriptProgram(OSASCRIPT),
      bridgePort: Number(BRIDGE_PORT),
      ...(DRAG_FOLDER && macThatDrags(DRAG_FOLDER)),
    }),
  };
});
