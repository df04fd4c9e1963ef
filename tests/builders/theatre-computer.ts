/*
 * Runs the real main-process code on a simulated shell, with a folder that outlives each run.
 * `TheatreComputer` owns what a computer keeps between runs: the folder, the signing key and the
 * package station with its keyring. Each `start` opens the stores, restores the last show from
 * them, and only then connects the windows. The returned `ProgramRun` gives tests the parts of
 * that run, along with shortcuts to act as the operator and to save a show.
 */
import path from "node:path";
import type { EncryptedPackageStore } from "../../src/main/packages/cache/encrypted-package-store";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import type { PackageImportContext, PackageImportService } from "../../src/main/packages/package-import";
import {
  verifyShowPackage,
  verifyShowPackageOrdering,
} from "../../src/main/packages/verification/package-verifier";
import type { ShowPackageVerifier } from "../../src/main/packages/verification/verification-threads";
import { createWindowAnswers } from "../../src/main/requests/answer";
import { registerProjectionRenderIpc } from "../../src/main/requests/render-acknowledgement";
import { dispatchOperatorAction } from "../../src/main/show/actions/dispatcher";
import { restoreCachedPackage } from "../../src/main/show/activation/cached-show";
import { SyncedPackages } from "../../src/main/show/activation/synced-packages";
import { createShowState } from "../../src/main/show/create-show-state";
import type { ShowAccess } from "../../src/main/show/show-parts";
import type { ShowState } from "../../src/main/show/show-state";
import { openStores, type Stores } from "../../src/main/show/stores";
import type { DodazezevWindowManager } from "../../src/main/windows/window-manager";
import { createSigningKey, type SigningKey } from "../../tools/sample-show/signing-key";
import { ShellDouble } from "../shell-double/shell-double";
import { KeyringDouble } from "./keyring-double";
import { type PublishedShow, StationWithCache } from "./package-cache";
import { silentDiagnostics } from "./running-show";

export const PASSWORD = "swordfish";

/** Verifier of `PASSWORD`. */
const OFFLINE_ADMISSION = {
  algorithm: "sha256-salted-sha256-v1",
  salt: "00c0ffee",
  hash: "439c6d47dd471350039e55378709e45365e17d17c8ad6228cec214e14d16b871",
} as const;

/**
 * `store` and `importer` are the same objects as in `stores`, and `windows` and `access` belong to
 * `show`, so a change through one is visible through the other.
 */
export type ProgramRun = {
  readonly shell: ShellDouble;
  readonly windows: DodazezevWindowManager;
  readonly show: ShowState;
  readonly stores: Stores;
  readonly store: EncryptedPackageStore;
  readonly access: ShowAccess;
  readonly importer: PackageImportService;
  readonly synced: SyncedPackages;
  /**
   * Accepts any object, so tests can also send actions that the dispatcher has to refuse.
   */
  readonly act: (action: object) => ReturnType<typeof dispatchOperatorAction>;
  /** Saves a show like the package sync. */
  readonly download: (
    published: PublishedShow,
    context?: Partial<PackageImportContext>,
  ) => Promise<ImportedPackage>;
};

/**
 * Verifies on the calling thread. The functions are `async` so that an error they throw becomes a
 * rejected promise. `verifyManifest` verifies the whole package too, and merely returns less.
 */
const verifier: ShowPackageVerifier = {
  verifyShowPackage: async (archive, options) => verifyShowPackage(archive, options),
  verifyManifest: async (archive, options) => verifyShowPackage(archive, options).manifest,
  verifyShowPackageOrdering: async (archive, options) => verifyShowPackageOrdering(archive, options),
};

/** A computer without a network. Its disk keeps its data between runs of the program. */
export class TheatreComputer {
  readonly #folder: string;
  readonly #signingKey: SigningKey;
  readonly station: StationWithCache;

  /**
   * The defaults create a new key and keyring each time. To open the folder of an earlier computer
   * with another one, pass on the key and the keyring of the first.
   */
  constructor(folder: string, signingKey = createSigningKey(), keyring = new KeyringDouble()) {
    this.#folder = folder;
    this.#signingKey = signingKey;
    this.station = new StationWithCache({ rootDir: path.join(folder, "packages"), signingKey, keyring });
  }

  /** Starts the main process, which opens the last show. To simulate a kill, simply start another run. */
  async start(): Promise<ProgramRun> {
    const shell = new ShellDouble();
    // The shell and the stores must be given the same folder; otherwise, the program's files would
    // be spread over two places.
    shell.application.setUserDataFolder(this.#folder);
    const stores = openStores({
      userDataFolder: this.#folder,
      appVersion: shell.facts.applicationVersion,
      packageStore: this.station.openStore(),
      trustSet: this.#signingKey.trustSet,
      verifier,
    });
    const show = createShowState({
      shell,
      stores,
      diagnostics: silentDiagnostics,
      appBuildLabel: "",
      bridgeRoot: "/program",
    });
    // Awaited before the render requests are registered and the controller is created, so both
    // find the restored show in place.
    await restoreCachedPackage(show, { isStartUp: true });
    const { windows } = show;
    registerProjectionRenderIpc({
      ...createWindowAnswers(shell.channel, windows),
      manager: windows,
      readiness: show.readinessTracker,
    });
    windows.createController();

    const synced = new SyncedPackages(show, stores.packageImporter);
    return {
      shell,
      windows,
      show,
      stores,
      store: stores.packageStore,
      access: show.dozAccess,
      importer: stores.packageImporter,
      synced,
      act: (action) => dispatchOperatorAction(show, action),
      // The ids come from the package's own manifest. `context` is spread last, so a test can
      // replace any of them, such as passing another `jobId` to simulate a mismatch.
      download: ({ archive, verified }, context) => {
        const { projectId, jobId } = verified.manifest.source;
        return synced.importArchive(archive, {
          projectId,
          jobId,
          offlineAdmission: OFFLINE_ADMISSION,
          ...context,
        });
      },
    };
  }
}
