import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import type { DodazezevSnapshot } from "../../src/common/contract/controller-snapshot";
import {
  type PracticeCloud,
  type PracticeCloudOptions,
  startPracticeCloud,
} from "../../tools/practice-cloud/practice-cloud";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { developerSigningKey } from "../../tools/sample-show/signing-key";
import { eventually, RunningProgram } from "./running-program";

type Launch = Pick<NonNullable<Parameters<typeof RunningProgram.start>[0]>, "mainScript" | "environment">;

export const patience = { timeout: 15_000 };

/** The built program with its own cloud service. No user is signed in at first. */
export class ProgramWithCloud {
  program!: RunningProgram;
  controller!: Page;

  private constructor(
    readonly cloud: PracticeCloud,
    readonly userDataFolder: string,
    /** Folder with a replacement for `xdg-open`, which records the addresses. */
    private readonly browserFolder: string,
    private readonly launch: Launch,
  ) {}

  static async start(
    options: Partial<PracticeCloudOptions> = {},
    launch: Launch = {},
  ): Promise<ProgramWithCloud> {
    const cloud = await startPracticeCloud({ signingKey: developerSigningKey(), ...options });
    const userDataFolder = await mkdtemp(path.join(tmpdir(), "program-with-cloud-"));
    const browserFolder = await mkdtemp(path.join(tmpdir(), "browser-"));
    const script = `#!/bin/sh\necho "$1" >> "${browserFolder}/opened"\n`;
    await writeFile(`${browserFolder}/xdg-open`, script, { mode: 0o755 });
    await writeFile(`${browserFolder}/opened`, "");
    const running = new ProgramWithCloud(cloud, userDataFolder, browserFolder, launch);
    await running.#startProgram();
    return running;
  }

  async #startProgram(): Promise<void> {
    this.program = await RunningProgram.start({
      ...this.launch,
      userDataFolder: this.userDataFolder,
      environment: {
        ...this.cloud.environment,
        LANTERNQUILL_DODAZEZEV_DEV_SHOW_PACKAGE_TRUST: JSON.stringify(developerSigningKey().trustSet),
        PATH: `${this.browserFolder}:${process.env.PATH}`,
        ...this.launch.environment,
      },
    });
    this.controller = await this.program.page("controller");
  }

  /** Restarts the program as after a crash. */
  async restart(): Promise<void> {
    await this.program.kill();
    await this.#startProgram();
  }

  /** Returns all addresses that the program has opened in the browser. */
  async openedPages(): Promise<readonly string[]> {
    return (await readFile(`${this.browserFolder}/opened`, "utf8")).split("\n").filter(Boolean);
  }

  /** Starts a sign-in and returns the address that the program opens in the browser. */
  async askToSignIn(press = () => this.controller.locator("#sign-in").click()): Promise<string> {
    const { length } = await this.openedPages();
    await press();
    return eventually("the sign-in page", async () => (await this.openedPages())[length] ?? null);
  }

  async signIn(press?: () => Promise<void>): Promise<void> {
    const page = await (await fetch(await this.askToSignIn(press))).text();
    if (!page.includes("You can close this window")) throw new Error(`The sign-in ended with: ${page}`);
  }

  snapshot(): Promise<DodazezevSnapshot | undefined> {
    return this.controller.evaluate(() => globalThis.lanternquillDodazezev?.getSnapshot());
  }

  async expectAccount(status: DodazezevSnapshot["cloudStatus"]): Promise<void> {
    await eventually(`an account that is ${status}`, async () =>
      (await this.snapshot())?.cloudStatus === status ? true : null,
    );
  }

  /** Enters the show's password in the open dialog. */
  async enterPassword(): Promise<void> {
    await this.controller.locator("#doz-unlock-password").fill(SAMPLE_SHOW_PASSWORD);
    await this.controller.keyboard.press("Enter");
  }

  /** Waits until the console reports this state of the connection to the phones. */
  async untilPhonesAre(status: DodazezevSnapshot["phoneControl"]["status"]): Promise<void> {
    await this.controller.locator(`#phone-control-status[data-status=${status}]`).waitFor();
  }

  /** Returns to the list of shows, wherever the previous test ended. */
  async leaveShow(): Promise<void> {
    const button = (name: string) => this.controller.getByRole("button", { name, exact: true });
    const dialog = this.controller.locator("dialog[open]");
    const soon = { timeout: 1000 };
    // A dialog may open at any time, and one that shows progress stays open until the work is done.
    await eventually("the list of shows", async () => {
      if (await dialog.isVisible()) await dialog.press("Escape", soon);
      if (await button("End Show").isVisible()) await button("End Show").click(soon);
      if (!(await button("Back to shows").isVisible())) return true;
      await button("Back to shows").click(soon);
      return null;
    });
  }

  async remove(): Promise<void> {
    await this.program.remove();
    await this.cloud.close();
    await rm(this.browserFolder, { recursive: true });
  }
}
