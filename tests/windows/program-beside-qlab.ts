// A main script: the program on a computer with QLab on it.
import { startServices } from "../../src/main/application/services";
import { startApplication } from "../../src/main/application/start-up";
import { osascriptProgram } from "../../src/main/qlab/authoring/scripts/osascript";
import { createQlabWorkspace } from "../../src/main/qlab/create-qlab-workspace";
import { createShell } from "../../src/shell/create-shell";
import { macThatDrags } from "./drag-by-files";

const { BRIDGE_PORT, DRAG_FOLDER, NEXT_PUBLIC_API_URL, OSASCRIPT } = process.env;
const shell = await createShell();
// Only macOS has such a handle.
shell.windows.on("opened", (window) => Object.assign(window, { nativeHandle: new Uint8Array(8) }));

await startApplication(shell, (program, diagnostics) => {
  const services = startServices(program, diagnostics);
  // Only a cloud can let QLab lead the show. Where a test has none, this stands in for it.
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
