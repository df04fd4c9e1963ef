import type { QlabAuthoringTarget } from "../../../../common/qlab/authoring-records";
import type {
  QlabAuthoringActionResult,
  QlabWorkspaceSnapshot,
} from "../../../../common/qlab/window-contract";
import type { ImportedPackage } from "../../../packages/imported-package";
import { validateQlabBridgeTokenFilePath } from "../../go-input/bridge-script";
import { AuthoringFailure } from "../placement/authoring-failure";
import type { QlabAccess } from "../reading/qlab-access";
import { failureResult } from "./action-result";
import { CANCELLED_MESSAGE, CancellationScope } from "./cancellation-scope";
import { LocalExports } from "./local-export";
import { type QlabAuthoringAdapter, qlabAdapter } from "./qlab-adapter";
import { VerifiedSource } from "./verified-source";

export type AuthoringProgress = NonNullable<QlabWorkspaceSnapshot["authoringProgress"]>;

export type QlabAuthoringServiceOptions = {
  readonly access: QlabAccess;
  readonly activePackage: () => ImportedPackage | null;
  /** False while QLab's cues must not change, for example during a show. */
  readonly canAuthor: () => boolean;
  readonly onChanged?: () => void;
  readonly onProgress?: (progress: AuthoringProgress) => void;
  /** The file from which Script cues read the launch token, if it isn't the default one. */
  readonly bridgeTokenFilePath?: string | (() => string | undefined) | undefined;
  /** Replaces the access to QLab in tests. */
  readonly adapter?: Partial<QlabAuthoringAdapter>;
};

const NOTHING_COPIED = { workspaceUniqueId: "", cues: [] };

/** State and services that all operations on QLab's captions share. */
export class AuthoringContext {
  readonly scope = new CancellationScope();
  readonly exports = new LocalExports();
  readonly source: VerifiedSource;
  readonly adapter: QlabAuthoringAdapter;
  /** Captions that the show's workspace contained more than once when it was last read. */
  copied: { readonly workspaceUniqueId: string; readonly cues: readonly string[] } = NOTHING_COPIED;
  /** The show for which each target was last checked, by target. */
  readonly #attestations = new Map<string, ImportedPackage>();

  constructor(readonly options: QlabAuthoringServiceOptions) {
    const { access, adapter, bridgeTokenFilePath } = options;
    // QLab and this path only exist on macOS.
    if (access.platform === "darwin" && typeof bridgeTokenFilePath === "string") {
      validateQlabBridgeTokenFilePath(bridgeTokenFilePath);
    }
    this.source = new VerifiedSource(options.activePackage, () => this.changed());
    const work = { signal: () => this.scope.signal, tokenFilePath: () => this.tokenFilePath() };
    this.adapter = qlabAdapter(access, work, adapter);
  }

  changed(): void {
    this.options.onChanged?.();
  }

  /** Reports every failure during a cancellation as the cancellation itself. */
  failureResult(failure: unknown): QlabAuthoringActionResult {
    if (!this.scope.isAborted) return failureResult(failure);
    return failureResult(new AuthoringFailure("cancelled", CANCELLED_MESSAGE, failure));
  }

  report(completed: number, total: number, phase?: AuthoringProgress["phase"]): void {
    this.options.onProgress?.({ completed, total, ...(phase && { phase }) });
  }

  tokenFilePath(): string | undefined {
    const { access, bridgeTokenFilePath } = this.options;
    if (access.platform !== "darwin") return undefined;
    const path = typeof bridgeTokenFilePath === "function" ? bridgeTokenFilePath() : bridgeTokenFilePath;
    if (path !== undefined) validateQlabBridgeTokenFilePath(path);
    return path;
  }

  /** Check this after every await, because the show may have been replaced or gone live. */
  mayAuthor(active: ImportedPackage): boolean {
    return this.options.canAuthor() && this.isActive(active);
  }

  /** Compares the objects and not their ids, because a package that was opened again must be checked again. */
  isActive(active: ImportedPackage): boolean {
    return this.options.activePackage() === active;
  }

  attest(target: QlabAuthoringTarget, active: ImportedPackage): void {
    this.#attestations.set(placeOf(target), active);
  }

  hasWorkspaceAttestation(target: QlabAuthoringTarget, active: ImportedPackage): boolean {
    return this.#attestations.get(placeOf(target)) === active;
  }

  clearVerifiedSourceIdentity(): void {
    this.exports.clear();
    this.#attestations.clear();
    this.copied = NOTHING_COPIED;
    this.source.clear();
  }
}

function placeOf({ workspaceUniqueId, cueListUniqueId, parentCueUniqueId }: QlabAuthoringTarget): string {
  return `${workspaceUniqueId}:${cueListUniqueId}:${parentCueUniqueId ?? ""}`;
}
