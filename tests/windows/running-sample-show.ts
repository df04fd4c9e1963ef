/*
 * Starts the built program on a user data folder and drives its controller page for tests. A new
 * folder gets a show in its cache before the start, and the trust set of the same signing key
 * reaches the program through an environment variable, so the key that goes into the cache and the
 * trust set belong together. The remaining helpers work on the controller page: some click through
 * its elements, while those for outputs run inside the page, where they take the ids of outputs
 * and displays from a snapshot of the bridge.
 */
import { mkdtemp } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { readProcessFacts } from "../../src/shell/process-facts";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { putShowIntoCache } from "../../tools/sample-show/put-into-cache";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { developerSigningKey } from "../../tools/sample-show/signing-key";
import { RunningProgram } from "./running-program";

/** Starts the built program with a show in its cache. To test a restart, pass the folder of an earlier run. */
export async function startSampleShow(
  userDataFolder?: string,
  show = sampleShow(),
  { environment, ...options }: Parameters<typeof RunningProgram.start>[0] = {},
): Promise<RunningProgram> {
  const signingKey = developerSigningKey();
  const folder = userDataFolder ?? (await mkdtemp(path.join(tmpdir(), "sample-show-")));
  // A folder that the caller passes is used as it is: nothing is put into its cache, so `show` has
  // no effect then.
  if (!userDataFolder) {
    await putShowIntoCache({ facts: readProcessFacts(), userDataFolder: folder, signingKey, show });
  }
  // The caller's variables come last and can replace the trust set. The folder comes after the
  // options, so it wins over theirs.
  return RunningProgram.start({
    ...options,
    userDataFolder: folder,
    environment: {
      LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST: JSON.stringify(signingKey.trustSet),
      ...environment,
    },
  });
}

/** Opens the console from the list of shows. */
export async function openConsole(controller: Page): Promise<void> {
  await controller.getByRole("button", { name: "Open Live Console" }).click();
  await controller.locator("#doz-unlock-password").fill(SAMPLE_SHOW_PASSWORD);
  await controller.keyboard.press("Enter");
  await controller.locator("#next-cue").waitFor();
}

/** Opens the settings with the list of outputs and their displays. */
export async function openProjectorSettings(controller: Page): Promise<void> {
  await controller.locator("#nav-setup").click();
  const outputs = controller.locator("details:has([data-output-id])");
  // The attribute is null only while the list is closed. A click toggles it, so clicking without
  // this check would close an open list.
  if ((await outputs.getAttribute("open")) === null) await outputs.locator("summary").first().click();
}

/** Opens the first output. */
export async function openOutput(controller: Page, display: number): Promise<void> {
  // The callback runs in the page and can't see the variables of the test, so the index has to be
  // passed as an argument.
  await controller.evaluate(async (index) => {
    const bridge = globalThis.lanternquillDodazezev;
    const { displays } = (await bridge?.getSnapshot()) ?? {};
    await bridge?.openProjection("main", displays?.[index]?.id ?? "");
  }, display);
}

/** Opens each output on a different display. */
export async function openOutputs(controller: Page): Promise<void> {
  await controller.evaluate(async () => {
    const bridge = globalThis.lanternquillDodazezev;
    const snapshot = await bridge?.getSnapshot();
    // Pairs outputs and displays by position: output 0 goes to display 0, output 1 to display 1.
    for (const [index, { outputId }] of snapshot?.projection.outputs.entries() ?? []) {
      const answer = await bridge?.openProjection(outputId, snapshot?.displays[index]?.id ?? "");
      if (!answer?.ok) throw new Error(`The output ${outputId} does not open: ${answer?.code}`);
    }
  });
}

export async function closeOutputs(controller: Page): Promise<void> {
  await controller.evaluate(async () => {
    const bridge = globalThis.lanternquillDodazezev;
    const { projection } = (await bridge?.getSnapshot()) ?? {};
    for (const { outputId } of projection?.outputs ?? []) await bridge?.closeProjection(outputId);
  });
}
