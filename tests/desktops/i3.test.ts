/*
 * Runs the shared audience checks on i3 as a tiling desktop, then one more for its workspaces,
 * which relies on the console window and its colour from those checks.
 */
import { expect, test } from "vitest";
import { run } from "../windows/open-shell";
import { testAudienceDisplays } from "./audience-tests";
import { startXDesktop } from "./x-desktop";

// Without a configuration file, i3 opens a window that asks for one.
const desktop = await startXDesktop("i3 -c /dev/null");
await testAudienceDisplays(desktop, { isTiling: true });

test("the console is shown again if i3 hides its workspace because the display was unplugged", async () => {
  const expectConsole = (x: number) =>
    expect.poll(() => desktop.colorAt(x + 600, 450), { timeout: 15_000 }).toBe("#800000");
  await expectConsole(0);
  // Focusing the other output leaves the console's workspace without focus when its display goes
  // away.
  await run("i3-msg", [`[title="^Console$"] move container to output DUMMY1; focus output DUMMY0`]);
  await expectConsole(1920);
  await desktop.arrangeDisplays("first");
  await expectConsole(0);
});
