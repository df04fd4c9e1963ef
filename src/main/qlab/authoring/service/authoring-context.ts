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
  /** False while anything goes on that must not meet with changes in QLab. */
  readonly canAuthor: () => boolean;
  readonly onChanged?: () => void;
  readonly onProgress?: (progress: AuthoringProgress) => void;
  /** Where Script cues find the launch token, when that is not the usual place. */
  readonly bridgeTokenFilePath?: string | (() => string | undefined) | undefined;
  /** Takes the place of conversations with QLab. */
  readonly adapter?: Partial<QlabAuthoringAdapter>;
};

/** What all work on the captions in QLab shares. */
export class AuthoringContext {
  readonly scope = new CancellationScope();
  readonly exports = new LocalExports();
  readonly source: VerifiedSource;
  readonly adapter: QlabAuthoringAdapter;
  /** By place: the show for which it was found fit to take captions. */
  readonly #attestations = new Map<string, ImportedPackage>();

  constructor(readonly options: QlabAuthoringServiceOptions) {
    const { access, adapter, bridgeTokenFilePath } = options;
    // Only a Mac has QLab, and only there can such a path be checked.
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

  /** Whatever fails while the work is being cancelled is told as its cancellation. */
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

  /** To be asked after every wait: the show may have been replaced, or gone live. */
  mayAuthor(active: ImportedPackage): boolean {
    return this.options.canAuthor() && this.isActive(active);
  }

  /** A package that is opened again is another one, with the same ids or not. */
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
    this.source.clear();
  }
}

function placeOf({ workspaceUniqueId, cueListUniqueId, parentCueUniqueId }: QlabAuthoringTarget): string {
  return `${workspaceUniqueId}:${cueListUniqueId}:${parentCueUniqueId ?? ""}`;
}
