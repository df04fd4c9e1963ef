import { setTimeout as pause } from "node:timers/promises";
import { vi } from "vitest";
import type { CloudPackageSync } from "../../src/main/cloud/packages/cloud-package-sync";
import { startCloudPackages } from "../../src/main/cloud/packages/start-cloud-packages";
import { createCloudAuthClient } from "../../src/main/cloud/runtime-cloud-client";
import type { ConnectedControlSession } from "../../src/main/control/session/connected-control-session";
import { startControlSession } from "../../src/main/control/start-control-session";
import type { NativeSubtitleUpdates } from "../../src/main/control/subtitle-updates/native-subtitle-updates";
import { startSubtitleUpdates } from "../../src/main/control/subtitle-updates/start-subtitle-updates";
import { idleCloudAccount } from "../../src/main/show/services/cloud-account";
import { idleServices } from "../../src/main/show/services/show-services";
import type { PracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import { AccountDouble } from "./syncing-station";
import { PASSWORD, type ProgramRun, type TheatreComputer } from "./theatre-computer";

/** A signed-in computer with the program's own services for phones, packages and corrections. */
export class CloudStation {
  readonly account: AccountDouble;
  readonly session: ConnectedControlSession;
  readonly packages: CloudPackageSync;
  readonly corrections: NativeSubtitleUpdates;

  private constructor(
    cloud: PracticeCloud,
    readonly run: ProgramRun,
  ) {
    const { shell, show, stores } = run;
    const program = { shell, show, stores };
    const account = new AccountDouble(() => cloud);
    for (const [name, value] of Object.entries(cloud.environment)) vi.stubEnv(name, value);
    this.account = account;
    this.session = startControlSession(program, {
      auth: account,
      onAccountRefused: () => undefined,
      onContentUpdate: async (update) => {
        while (this.corrections.busy) await pause(50);
        await this.packages.stageContentUpdate(update);
        await this.packages.followPhones();
      },
      onScriptRefused: () => this.corrections.checkNow(),
    });
    const phoneScript = this.session.script;
    const client = createCloudAuthClient(shell.facts);
    this.packages = startCloudPackages(program, { client, auth: account, phoneScript });
    this.corrections = startSubtitleUpdates(program, { packages: this.packages, phoneScript });
    show.services = {
      ...idleServices,
      cloudAuth: {
        ...idleCloudAccount,
        snapshot: account.snapshot,
        accountIdentity: account.accountIdentity,
      },
      cloudPackages: this.packages,
      connectedControl: this.session,
      subtitleUpdates: this.corrections,
    };
    this.corrections.start();
  }

  static async start(cloud: PracticeCloud, computer: TheatreComputer): Promise<CloudStation> {
    return new CloudStation(cloud, await computer.start());
  }

  async openShow(jobId: string): Promise<void> {
    await this.packages.refresh();
    const { ok, code } = await this.packages.download(jobId);
    if (!ok) throw new Error(`The show can't be opened: ${code}`);
  }

  unlock = () => this.run.access.unlock(PASSWORD);

  /** Text of a cue in the script that the audience currently sees. */
  textAt = (cueIndex: number) => this.run.show.activePackage?.verified.cues.cues[cueIndex]?.texts.en;

  /** Stops the services as if the program had been killed. */
  async stop(): Promise<void> {
    this.corrections.stop();
    await this.session.disconnect();
  }
}
