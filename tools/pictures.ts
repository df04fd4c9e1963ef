// Takes the pictures of the README: npm run pictures
import { mkdirSync } from "node:fs";
import { startVirtualDesktop } from "../tests/desktop/virtual-desktop";
import type { RunningProgram } from "../tests/windows/running-program";
import { openConsole, openOutputs, startSampleShow } from "../tests/windows/running-sample-show";
import { buildProgram } from "./build-program";
import { SCENE } from "./sample-show/scene";
import { installSystemPackages, systemPackages } from "./system-packages";

const folder = "docs";
const cueNumber = SCENE.findIndex(({ texts }) => texts.en?.includes("misfortune")) + 1;

installSystemPackages([...systemPackages.forTheProgram, ...systemPackages.forTheVirtualDesktop]);
mkdirSync(folder, { recursive: true });
await buildProgram();
const desktop = await startVirtualDesktop();
Object.assign(process.env, desktop.environment);
let program: RunningProgram | null = null;
try {
  program = await startSampleShow();
  const controller = await program.page("controller");
  await openConsole(controller);
  await openOutputs(controller);
  await controller.locator("#jump-cue").fill(String(cueNumber));
  await controller.keyboard.press("Enter");
  await controller.getByRole("button", { name: "Go Live" }).click();
  await controller.locator("#start-local-performance").click();

  // In full light, as it is easier to see on a white page.
  await controller.getByRole("button", { name: "Low glare" }).click();
  await controller.locator("#low-glare-level").fill("100");
  await controller.keyboard.press("Escape");
  await controller.mouse.move(0, 0);

  const projection = await program.page("projection");
  await projection.getByText("misfortune").waitFor();
  await controller.locator('[data-tone="ready"]').nth(2).waitFor();
  await projection.screenshot({ path: `${folder}/projection.png` });
  await controller.screenshot({ path: `${folder}/console.png` });
  console.log(`Taken: ${folder}/console.png and ${folder}/projection.png`);
} finally {
  await program?.remove();
  await desktop.close();
}
