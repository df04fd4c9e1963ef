/*
 * Holds at most one identity, paired with the package object from which it was derived. Reading it
 * compares that object with the active package, so a change of show makes the identity unavailable
 * even if nobody calls `clear`. Storing and clearing both notify the owner through `onChanged`.
 */
import type { QlabProjectionPackManifest } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { ImportedPackage } from "../../../packages/imported-package";
import { type QlabSourceIdentity, sourceIdentityFromManifest } from "./source-identity";

/** The identity of the QLab cues for the open show. Null after another package was opened. */
export class VerifiedSource {
  #known: { readonly active: ImportedPackage; readonly identity: QlabSourceIdentity } | null = null;

  constructor(
    readonly activePackage: () => ImportedPackage | null,
    readonly onChanged: () => void,
  ) {}

  get(): QlabSourceIdentity | null {
    const active = this.activePackage();
    // Packages are compared by reference. Another object with the same ids gives null until
    // `remember` was called for it.
    return active?.cacheReady && this.#known?.active === active ? this.#known.identity : null;
  }

  remember(active: ImportedPackage, manifest: QlabProjectionPackManifest): QlabSourceIdentity {
    // This can throw, so it comes first. The earlier identity then stays and no change is
    // announced.
    const identity = sourceIdentityFromManifest(active, manifest);
    this.#known = { active, identity };
    this.onChanged();
    return identity;
  }

  clear(): void {
    this.#known = null;
    this.onChanged();
  }
}
