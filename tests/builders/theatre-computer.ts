import path from "node:path";
import { createShowWindows } from "../../src/main/application/show-windows";
import type { EncryptedPackageStore } from "../../src/main/packages/cache/encrypted-package-store";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import { type PackageImportContext, PackageImportService } from "../../src/main/packages/package-import";
import {
  verifyShowPackage,
  verifyShowPackageOrdering,
} from "../../src/main/packages/verification/package-verifier";
import type { ShowPackageVerifier } from "../../src/main/packages/verification/verification-thread";
import { NativeProjectionPresetStore } from "../../src/main/projection/preset-store";
import { ProjectionSettingsAutoSave } from "../../src/main/projection/settings-auto-save";
import { registerProjectionRenderIpc } from "../../src/main/requests/render-acknowledgement";
import { restoreCachedPackage } from "../../src/main/show/activation/cached-show";
import { SyncedPackages } from "../../src/main/show/activation/synced-packages";
import { createShowState } from "../../src/main/show/create-show-state";
import { dispatchOperatorAction } from "../../src/main/show/dispatcher";
import { LiveLifecycle } from "../../src/main/show/live-lifecycle";
import type { ShowAccess } from "../../src/main/show/show-services";
import type { ShowState } from "../../src/main/show/show-state";
import type { DodazezevWindowManager } from "../../src/main/windows/window-manager";
import { createSigningKey, type SigningKey } from "../../tools/sample-show/signing-key";
import { ShellDouble } from "../shell-double/shell-double";
import { KeyringDouble } from "./keyring-double";
import { type PublishedShow, StationWithCache } from "./package-cache";

export const PASSWORD = "swordfish";

/** Of the password above. */
const OFFLINE_ADMISSION = {
  algorithm: "sha256-salted-sha256-v1",
  salt: "00c0ffee",
  hash: "439c6d47dd471350039e55378709e45365e17d17c8ad6228cec214e14d16b871",
} as const;

export type ProgramRun = {
  readonly shell: ShellDouble;
  readonly windows: DodazezevWindowManager;
  readonly show: ShowState;
  readonly store: EncryptedPackageStore;
  readonly access: ShowAccess;
  readonly synced: SyncedPackages;
  readonly act: (action: object) => ReturnType<typeof dispatchOperatorAction>;
  /** Stores a show as the package sync does. */
  readonly download: (
    published: PublishedShow,
    context?: Partial<PackageImportContext>,
  ) => Promise<ImportedPackage>;
};

const verifier: ShowPackageVerifier = {
  verifyShowPackage: async (archive, options) => verifyShowPackage(archive, options),
  verifyShowPackageOrdering: async (archive, options) => verifyShowPackageOrdering(archive, options),
};

/** A computer without a network, whose disk outlives every run of the program. */
export class TheatreComputer {
  readonly #folder: string;
  readonly #signingKey: SigningKey;
  readonly station: StationWithCache;

  constructor(folder: string, signingKey = createSigningKey(), keyring = new KeyringDouble()) {
    this.#folder = folder;
    this.#signingKey = signingKey;
    this.station = new StationWithCache({ rootDir: path.join(folder, "packages"), signingKey, keyring });
  }

  /** Starts the main process, which opens the last show. A run that is just left behind was killed. */
  async start(): Promise<ProgramRun> {
    const shell = new ShellDouble();
    const show = createShowState({ appVersion: "1.2.3", appBuildLabel: "", systemLocale: () => "en" });
    const store = this.station.openStore();
    const importer = new PackageImportService({
      dodazezevVersion: "1.2.3",
      trustSet: this.#signingKey.trustSet,
      verifier,
      store,
    });
    const presets = new NativeProjectionPresetStore({
      rootDir: path.join(this.#folder, "presets"),
      appBuildId: "1.2.3",
    });
    show.packageStore = store;
    show.packageImporter = importer;
    show.projectionPresetStore = presets;
    show.projectionAutoSave = new ProjectionSettingsAutoSave({
      settings: show.projectionSettings,
      manifest: () => show.activePackage?.verified.manifest ?? null,
      save: (...record) => presets.save(...record),
      remove: (...record) => presets.delete(...record),
      changed: () => undefined,
    });
    await restoreCachedPackage(show, { isStartUp: true });
    show.liveLifecycle = new LiveLifecycle(shell.power);
    const windows = createShowWindows(show, { shell, bridgeRoot: "/program", windowPreferencesPath: "" });
    registerProjectionRenderIpc({
      channel: shell.channel,
      manager: windows,
      readiness: show.readinessTracker,
    });
    windows.createController();

    const synced = new SyncedPackages(show, importer);
    return {
      shell,
      windows,
      show,
      store,
      access: show.dozAccess,
      synced,
      act: (action) => dispatchOperatorAction(show, action),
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
