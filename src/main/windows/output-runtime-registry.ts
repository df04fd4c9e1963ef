import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionOutputRuntime } from "../../common/contract/controller-projection";

/** What happened to an output's window after it was lost. */
export type OutputRecovery = ProjectionOutputRuntime["recovery"];

export type OutputInterruptionReason =
  "renderer_unresponsive" | "renderer_crash" | "load_failed" | "display_removed";

export interface OutputInterruption {
  readonly outputId: ProjectionOutputId;
  readonly reason: OutputInterruptionReason;
  readonly displayStillPresent: boolean;
}

export type OutputRuntimeEntry = {
  readonly outputId: ProjectionOutputId;
  readonly open: boolean;
  /** Display of the open window, or null. */
  readonly displayId: string | null;
  readonly recovery: OutputRecovery;
  /** The window was reopened automatically once. */
  readonly recoveryAttempted: boolean;
};

export type OutputRuntimeSnapshot = Omit<OutputRuntimeEntry, "recoveryAttempted">;

/**
 * Records which outputs are open, and on which displays. No two share a display. A lost window is reopened automatically
 * once, and again only after the operator has opened the output: a page that keeps crashing must not flicker in front of
 * the audience.
 */
export class OutputRuntimeRegistry {
  /** In the order in which the outputs were first opened. */
  readonly #entries = new Map<ProjectionOutputId, OutputRuntimeEntry>();

  canOpen(outputId: ProjectionOutputId, displayId: string): boolean {
    for (const entry of this.#entries.values()) {
      if (entry.open && entry.displayId === displayId && entry.outputId !== outputId) return false;
    }
    return true;
  }

  /** Returns false and changes nothing if another output is open on the display. */
  open(outputId: ProjectionOutputId, displayId: string, recovering: boolean): boolean {
    if (!this.canOpen(outputId, displayId)) return false;
    this.#entries.set(outputId, {
      outputId,
      open: true,
      displayId,
      recovery: recovering ? "output_reopened_black" : "none",
      recoveryAttempted: recovering && (this.#entries.get(outputId)?.recoveryAttempted ?? true),
    });
    return true;
  }

  /** Records that the user has moved the window to another display, where no other output is open. */
  moveToDisplay(outputId: ProjectionOutputId, displayId: string): void {
    const entry = this.#entries.get(outputId);
    if (entry?.open) this.#entries.set(outputId, { ...entry, displayId });
  }

  close(outputId: ProjectionOutputId): void {
    const entry = this.#entries.get(outputId);
    if (entry) this.#entries.set(outputId, { ...entry, open: false, displayId: null });
  }

  recoveryOf(outputId: ProjectionOutputId): OutputRecovery {
    return this.#entries.get(outputId)?.recovery ?? "none";
  }

  /** Clears the recovery state of one output, or of all. */
  clearRecovery(outputId?: ProjectionOutputId): void {
    for (const entry of [...this.#entries.values()]) {
      if (outputId === undefined || entry.outputId === outputId) {
        this.#entries.set(entry.outputId, { ...entry, recovery: "none" });
      }
    }
  }

  /** Records the loss of an output's window, and decides whether it is reopened automatically. */
  interrupt({ outputId, reason, displayStillPresent }: OutputInterruption): {
    readonly recoveryScheduled: boolean;
  } {
    const attempted = this.#entries.get(outputId)?.recoveryAttempted ?? false;
    const removed = reason === "display_removed";
    const recoveryScheduled = !removed && displayStillPresent && !attempted;
    const failure = removed ? "display_removed" : "output_failed";
    this.#entries.set(outputId, {
      outputId,
      open: false,
      displayId: null,
      recovery: recoveryScheduled ? "output_reopened_black" : failure,
      recoveryAttempted: attempted || recoveryScheduled,
    });
    return { recoveryScheduled };
  }

  snapshot(): OutputRuntimeSnapshot[] {
    return Array.from(this.#entries.values(), ({ recoveryAttempted: _, ...entry }) => entry);
  }
}
