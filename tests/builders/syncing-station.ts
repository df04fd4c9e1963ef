/*
 * Puts together one run of the program, the sync that fills its package cache, and a practice
 * cloud, so that a test can follow a show from the service to the computer. `start` hands the same
 * signing key to the cloud and the computer, and the constructor connects the sync to the run's
 * own show, store and importer. Tests steer the sync through the fields of the account and phone
 * script doubles, and read from their lists what it requested. A restart keeps the cloud, the
 * folder and the computer, but gets new doubles and a new sync.
 */
import { CloudAuthClient } from "../../src/main/cloud/client/cloud-auth-client";
import { CloudPackageSync } from "../../src/main/cloud/packages/cloud-package-sync";
import { createContentUpdateHandlers } from "../../src/main/cloud/packages/content-update-handlers";
import { reopenAfterWrongDate } from "../../src/main/show/activation/wrong-date";
import type { ContentUpdateNotice, PhoneScript } from "../../src/main/show/services/phone-script";
import { idleServices } from "../../src/main/show/services/show-services";
import { type PracticeCloud, startPracticeCloud } from "../../tools/practice-cloud/practice-cloud";
import type { PublishedShow } from "../../tools/practice-cloud/published-show";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { ControlSessionDouble } from "./running-show";
import { temporaryFolder } from "./temporary-folder";
import { PASSWORD, type ProgramRun, TheatreComputer } from "./theatre-computer";

/** A signed-in computer with a package cache and a running show, and the cloud service that provides the shows. */
export class SyncingStation {
  /**
   * Takes a function, because this field may be initialized before the constructor's parameter is
   * assigned to `cloud`. The cloud is only looked up when a token is requested.
   */
  readonly account = new AccountDouble(() => this.cloud);
  readonly control = new ControlSessionDouble();
  readonly phoneScript = new PhoneScriptDouble();
  readonly sync: CloudPackageSync;

  private constructor(
    readonly cloud: PracticeCloud,
    readonly folder: string,
    private readonly computer: TheatreComputer,
    readonly run: ProgramRun,
  ) {
    const { show, synced, importer, store } = run;
    // Keeps the importer as `this`, which the bare method would lose. The method is also looked up
    // at each call, so a spy that a test puts on the importer later takes effect.
    const verifyArchive: typeof importer.verifyArchive = (...asked) => importer.verifyArchive(...asked);
    this.sync = new CloudPackageSync({
      auth: this.account,
      client: new CloudAuthClient({ origins: cloud }),
      shows: synced,
      verifyArchive,
      handlers: createContentUpdateHandlers({
        show,
        shows: synced,
        phoneScript: this.phoneScript,
        verifyArchive,
      }),
      candidateStore: store,
      // The result is dropped, so the sync doesn't wait for the show to be reopened.
      onServiceTime: (serviceTimeMs) => void reopenAfterWrongDate(show, store, serviceTimeMs),
      onChanged: () => undefined,
    });
    // Comes last because the two depend on each other: the sync is built from the show, and the
    // show then gets the sync as a service. The cached show was already restored by then, without
    // these services.
    show.services = { ...idleServices, connectedControl: this.control, cloudPackages: this.sync };
  }

  static async start(): Promise<SyncingStation> {
    const signingKey = createSigningKey();
    const other = sampleShow({ revision: 2 });
    const ids = {
      showId: "macbeth",
      projectId: "1c5f6a70-6f5b-4a5e-9a2e-3d1f0b7c8e92",
      jobId: "2d6a7b81-7a6c-4b6f-8b3f-4e2a1c8d9fa3",
    };
    // The getters `earnest` and `macbeth` rely on this order. The ids are spread last so that they
    // replace those of the sample's source, while its other fields stay.
    const shows = [sampleShow(), { ...other, title: "Macbeth", source: { ...other.source, ...ids } }];
    const cloud = await startPracticeCloud({ signingKey, shows, password: PASSWORD });
    const folder = temporaryFolder();
    const computer = new TheatreComputer(folder, signingKey);
    return new SyncingStation(cloud, folder, computer, await computer.start());
  }

  /** Restarts the program as after a crash, with only the data on the disk. */
  async restart(): Promise<SyncingStation> {
    // The earlier run isn't stopped, so it gets no chance to tidy up. What a test has set on the
    // old doubles doesn't carry over to the new station.
    return new SyncingStation(this.cloud, this.folder, this.computer, await this.computer.start());
  }

  get earnest(): PublishedShow {
    return this.cloud.shows[0] as PublishedShow;
  }

  get macbeth(): PublishedShow {
    return this.cloud.shows[1] as PublishedShow;
  }

  /**
   * Unlocks first, with the password that the cloud was started with. A refused action comes back
   * as an answer with a code, not as an exception, so it is turned into an error that fails the
   * test at this step.
   */
  async goLive(): Promise<void> {
    await this.run.access.unlock(PASSWORD);
    const answer = await this.run.act({ type: "go_live", audience: "local" });
    if (!answer.ok) throw new Error(`The show does not go live: ${answer.code}`);
  }
}

/**
 * Status, identity and token are all derived from `userId` at each call, so setting it to null
 * signs the operator out everywhere at once.
 */
export class AccountDouble {
  userId: string | null = "operator";
  readonly refused: string[] = [];

  constructor(private readonly cloud: () => PracticeCloud) {}

  snapshot = () => ({ status: this.userId ? "connected" : "signed_out", persistence: "none" }) as const;
  accountIdentity = () => this.userId;
  getValidIdToken = async () => (this.userId ? this.cloud().account.issueIdToken() : null);
  rejectApiCredential = (idToken: string) => void this.refused.push(idToken);
}

export class PhoneScriptDouble implements PhoneScript {
  /** Content update that the cloud has announced. */
  announced: ContentUpdateNotice | null = null;
  /** Whether the phones show the announced script already. */
  isRequired = false;
  /**
   * If false, `prepareContentUpdateApply` refuses, but the request is still recorded in `asked`.
   */
  mayApply = true;
  /** Operations requested from the phones, in order. */
  readonly asked: string[] = [];

  pendingContentUpdate = () => this.announced;
  requiredContentUpdate = () => (this.isRequired ? this.announced : null);
  stageSubtitleRevision = (update: ContentUpdateNotice) => {
    this.announced = update;
  };
  withdrawSubtitleRevision = () => {
    this.announced = null;
  };
  prepareContentUpdateApply = async () => {
    this.asked.push("prepare");
    return this.mayApply;
  };
  cancelContentUpdateApply = async () => void this.asked.push("cancel");
  /**
   * For content revision 3, this records "apply 3". It changes neither `announced` nor
   * `isRequired`, so a test that needs the phones to move on sets these itself.
   */
  applyPendingContentRevision = async ({ contentRevision }: ContentUpdateNotice) => {
    this.asked.push(`apply ${contentRevision}`);
    return true;
  };
}
