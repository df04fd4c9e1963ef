// Takes the pictures of the README: npm run pictures
import { mkdirSync } from "node:fs";
import { chromium } from "playwright-core";
import { findChromium } from "../src/shell/engine/chromium-program";
import { startVirtualDesktop } from "../tests/desktop/virtual-desktop";
import { ProgramWithCloud } from "../tests/windows/program-with-cloud";
import { openOutputs } from "../tests/windows/running-sample-show";
import { buildProgram } from "./build-program";
import { sampleShow } from "./sample-show/sample-show";
import { SCENE } from "./sample-show/scene";
import { installSystemPackages, systemPackages } from "./system-packages";

const folder = "docs";
/**
 * Cues are counted from one, so a text at index 6 is cue 7. The same word is later used to
 * recognise the cue on the projection and the phone.
 */
const cueNumber = SCENE.findIndex(({ texts }) => texts.en?.includes("misfortune")) + 1;
const show = sampleShow();

installSystemPackages([...systemPackages.forTheProgram, ...systemPackages.forTheVirtualDesktop]);
mkdirSync(folder, { recursive: true });
await buildProgram();
const desktop = await startVirtualDesktop();
// Must come before the browser and the program start, because child processes inherit these
// variables.
Object.assign(process.env, desktop.environment);
/**
 * Declared outside the try block so that the cleanup can reach it. It stays null if the start
 * fails.
 */
let running: ProgramWithCloud | null = null;
const audience = await chromium.launch({ executablePath: findChromium(process.env), args: ["--no-sandbox"] });
try {
  running = await ProgramWithCloud.start({ shows: [show] });
  const { controller, program, cloud } = running;
  const press = (name: string) => controller.getByRole("button", { name, exact: true }).click();
  // The phone is a page in a separate browser, with a small viewport that also sets the size of
  // its picture.
  const phone = await audience.newPage({ viewport: { width: 560, height: 330 } });
  await phone.goto(`${cloud.webBaseUrl}/phone`);

  await running.signIn();
  await press(`Sync to this PC ${show.title}`);
  await press(`Open Live Console ${show.title}`);
  await running.enterPassword();
  // The phone page was opened before the sign-in and connects only in the course of these steps.
  // Its picture needs the connection.
  await running.untilPhonesAre("connected");
  await openOutputs(controller);
  await controller.locator("#nav-setup").click();
  await controller.getByText("Live Preview").waitFor();
  // Moves the pointer into the corner, so that no control is shown as hovered in the picture.
  await controller.mouse.move(0, 0);
  // The previews are drawn one after the other.
  await controller.waitForTimeout(1500);
  await controller.screenshot({ path: `${folder}/settings.png` });
  await press("Save & Back to Console");

  await controller.locator("#jump-cue").fill(String(cueNumber));
  await controller.keyboard.press("Enter");
  await press("Go Live");
  // At full brightness, which is easier to see on a white page.
  await controller.getByRole("button", { name: "Low glare" }).click();
  await controller.locator("#low-glare-level").fill("100");
  await controller.keyboard.press("Escape");
  await controller.mouse.move(0, 0);

  const projection = await program.page("projection");
  // The cue reaches the projection and the phone separately, so both are awaited before any of the
  // three pictures is taken.
  await projection.getByText("misfortune").waitFor();
  await phone.getByText("misfortune").waitFor();
  // The index starts at zero, so this waits for the third "Ready" on the page.
  await controller.getByText("Ready", { exact: true }).nth(2).waitFor();
  // The script still scrolls to the cue.
  await controller.waitForTimeout(1500);
  await projection.screenshot({ path: `${folder}/projection.png` });
  await controller.screenshot({ path: `${folder}/console.png` });
  await phone.screenshot({ path: `${folder}/phone.png` });
  console.log(`Taken, in the folder ${folder}: console.png, settings.png, projection.png and phone.png`);
} finally {
  // The desktop is closed last, because the program's windows are on it.
  await running?.remove();
  await audience.close();
  await desktop.close();
}
