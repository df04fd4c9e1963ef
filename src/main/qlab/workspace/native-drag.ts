/*
 * Takes captions from a request to a finished drop in QLab. Preparing compiles an archive,
 * mounting gives it to the native drag source, and the end of the drag starts a readback that
 * decides between confirmed and unverified. The prepared captions and the current state are kept
 * separately: the captions are released as soon as the drag ends, while the state lives on through
 * the check. State changes go through one method that also notifies the service. Mounting works
 * only after a successful preparation with the same transfer id.
 */
import { randomUUID } from "node:crypto";
import type { QlabAuthoringPrepareRequest } from "../../../common/qlab/authoring-records";
import type { QlabDragMount, QlabDragState } from "../../../common/qlab/window-contract";
import type { ShellWindow } from "../../../shell/contract";
import type { QlabExportSelection } from "../authoring/received/export-selection";
import type { ReceivedNativeTransfer } from "../authoring/received/received-transfer";
import type { CompiledDrag } from "../native-drag/archive/compile-archive";
import { DragRefusal } from "../native-drag/drag-refusal";
import {
  type DragComputer,
  type DragEnd,
  inspectQlabNativeDragCapability,
  QlabDragSource,
} from "../native-drag/drag-source";
import type { QlabAuthoring } from "./authoring";
import type { CueSetConfirmation } from "./cue-set-confirmation";

export interface NativeDragTools {
  readonly computer: DragComputer;
  /** Creates the archive that QLab accepts. */
  readonly compile: (selection: QlabExportSelection, transferId: string) => Promise<CompiledDrag>;
}

/** The parts of the QLab service that a drag uses. */
export interface DragSurroundings {
  readonly authoring: QlabAuthoring;
  readonly cueSet: CueSetConfirmation;
  readonly isAuthoring: boolean;
  canPrepare(): boolean;
  exclusive<Result>(work: () => Promise<Result>): Promise<Result>;
  fence(): () => boolean;
  supersede(): void;
  clearDrag(): void;
  emit(): void;
}

type PreparedDrag = {
  readonly compiled: CompiledDrag;
  /** The captions that must be in QLab after the drop. */
  readonly transfer: ReceivedNativeTransfer;
};

/**
 * Base for the other states. Spreading it resets the transfer id, count and code, so nothing of an
 * earlier drag shows up in a new one.
 */
const IDLE: QlabDragState = { status: "idle", transferId: null, count: 0, code: null };

/**
 * Captions that are dragged into QLab, from their preparation until they are complete. Each operation compares
 * `#state` after an await: if it is another object, the drag is over.
 */
export class NativeDrag {
  readonly #service: DragSurroundings;
  readonly #tools: NativeDragTools;
  #state = IDLE;
  #prepared: PreparedDrag | null = null;
  /** Exists from the first drag in the controller window on. */
  #source: QlabDragSource | null = null;

  constructor(service: DragSurroundings, tools: NativeDragTools) {
    this.#service = service;
    this.#tools = tools;
  }

  get state(): QlabDragState {
    return this.#state;
  }

  /** True while the show must not change, because its captions may be dropped at any moment. */
  get isBusy(): boolean {
    return this.#prepared !== null || this.#state.status === "verifying";
  }

  async prepare(request: QlabAuthoringPrepareRequest): Promise<QlabDragState> {
    const service = this.#service;
    // A drop that is still being checked keeps its state, and the caller gets that state back
    // instead of a new drag.
    if (service.isAuthoring || this.#state.status === "verifying") return this.#state;
    service.clearDrag();
    if (!service.canPrepare()) return { ...IDLE, status: "unavailable", code: "not_ready" };
    // This object also serves as the token of this attempt. A later call that sets any other state
    // makes the comparisons below fail.
    const preparing = this.#become({ ...IDLE, status: "preparing" });
    try {
      await service.exclusive(async () => {
        const prepared = await this.#compile(request);
        // The drag was ended or replaced during compilation, so the archive is dropped and the
        // newer state stays.
        if (this.#state !== preparing) return;
        // Asked a second time because the show may have changed while the archive was compiled.
        if (!service.canPrepare()) {
          this.#become({ ...IDLE, status: "unavailable", code: "not_ready" });
          return;
        }
        // Stored before the state changes, so whoever is notified of "ready" can already mount the
        // drag and sees `isBusy` as true.
        this.#prepared = prepared;
        const { transferId, groups } = prepared.compiled;
        this.#become({ status: "ready", transferId, count: groups.length, code: null });
      });
    } catch (error) {
      const { code, diagnosticCode } = service.authoring.failureResult(error);
      // A refusal carries its own code. For other errors the code comes from the authoring
      // service.
      const refusal = error instanceof DragRefusal ? error.code : code;
      if (this.#state === preparing) {
        this.#become({
          ...IDLE,
          status: "unavailable",
          code: refusal,
          ...(diagnosticCode && { diagnosticCode }),
        });
      }
    }
    return this.#state;
  }

  async #compile(request: QlabAuthoringPrepareRequest): Promise<PreparedDrag> {
    // Checked first, so an unsupported computer is refused before the captions are selected and
    // compiled.
    const { available, reason } = inspectQlabNativeDragCapability(this.#tools.computer);
    if (!available) throw new DragRefusal("drag_unsupported", reason);
    const selection = await this.#service.authoring.prepareExportSelection(request);
    const compiled = await this.#tools.compile(selection, randomUUID());
    const { target, manifest } = selection;
    const transfer = { target, manifest, expectedTransfers: compiled.groups, options: request.options };
    return { compiled, transfer };
  }

  /**
   * Defines the areas of the window in which drags begin. Returns false if they belong to another drag or aren't
   * inside the window.
   */
  mount({ transferId, rect, rows = [] }: QlabDragMount, window: ShellWindow): boolean {
    const compiled = this.#prepared?.compiled;
    // Without prepared captions `compiled` is undefined and the ids differ, so this also covers a
    // drag that is already over.
    if (compiled?.transferId !== transferId || !this.#service.canPrepare()) return false;
    const { contentSize, nativeHandle } = window;
    // Areas may touch the right and bottom edges. In a window 1000 wide, x 800 with width 200
    // fits, but x 900 with width 200 reaches 1100 and refuses the whole mount.
    const isInside = [...rows, ...(rect ? [rect] : [])].every(
      ({ x, y, width, height }) => x + width <= contentSize.width && y + height <= contentSize.height,
    );
    if (!isInside) return false;
    // Created once and then reused with the handle of the first window. This is why `dispose` has
    // to run before another window can get a source of its own.
    this.#source ??= new QlabDragSource(this.#tools.computer, nativeHandle, (end) => void this.#end(end));
    const { archive, groups } = compiled;
    const payload = {
      archive,
      label: `Orrivane Cue · ${groups.length} cues`,
      transferId,
      groupCueUniqueIds: groups.map(({ groupCueUniqueId }) => groupCueUniqueId),
    };
    // A single rectangle takes precedence, and the rows are then ignored although they were
    // checked too.
    if (rect) this.#source.setDragPayload(rect, payload);
    else this.#source.setDragZones(rows, payload);
    return true;
  }

  async #end({ transferId, operation }: DragEnd): Promise<void> {
    const prepared = this.#prepared;
    // The end of an earlier drag is ignored. As the captions are released below, a second end of
    // the same drag stops here as well.
    if (prepared?.compiled.transferId !== transferId) return;
    const service = this.#service;
    service.supersede();
    this.#release();
    service.cueSet.clear();
    service.cueSet.allowScan();
    // Any operation other than "copy" counts as cancelled. The cue set was cleared in both cases,
    // so the captions have to be found again.
    const isDropped = operation === "copy";
    const verifying = this.#become({ ...this.#state, status: isDropped ? "verifying" : "cancelled" });
    if (!isDropped) return;

    const isCurrent = service.fence();
    const outcome = await this.#verify(prepared.transfer);
    // Another drag or a discard has taken over during the readback, so its state must not be
    // overwritten.
    if (this.#state !== verifying) return;
    // Captions that were found still count as unverified if the show changed meanwhile. In that
    // case the outcome is a string, so no diagnostic code is added below.
    const isConfirmed = outcome === "confirmed" && isCurrent() && service.canPrepare();
    this.#become(
      isConfirmed
        ? { ...verifying, status: "confirmed" }
        : {
            ...verifying,
            status: "unverified",
            code: "destination_readback_failed",
            ...(typeof outcome === "object" && outcome),
          },
    );
  }

  /**
   * Turns a failed readback into a value, because the drag source doesn't wait for `#end` and
   * nobody would handle a rejection.
   */
  async #verify(
    transfer: ReceivedNativeTransfer,
  ): Promise<"confirmed" | "refused" | { diagnosticCode: string }> {
    const { authoring } = this.#service;
    try {
      const isConfirmed = await this.#service.exclusive(() => authoring.readbackNativeTransfer(transfer));
      return isConfirmed ? "confirmed" : "refused";
    } catch (error) {
      const { diagnosticCode = "DODAZEZEV_QLAB_ACTION_FAILED" } = authoring.failureResult(error);
      console.warn(`[dodazezev-qlab] DODAZEZEV_QLAB_NATIVE_RECEIPT_EXCEPTION ${diagnosticCode}`);
      return { diagnosticCode };
    }
  }

  /** Ends the drag at the page's request, unless the request is about an earlier drag. */
  clear(transferId?: string): void {
    // Without an id, whichever drag is in progress is meant. During preparation the state has no
    // id yet, so a request that names one doesn't end it.
    const isCurrent = transferId === undefined || transferId === this.#state.transferId;
    if (isCurrent && this.#isInProgress) this.#service.clearDrag();
  }

  /** Call this after every change of the show. */
  reconcile(): void {
    if (!this.#isInProgress || this.#service.canPrepare()) return;
    this.#service.clearDrag();
    // Set after the drag was cleared, so that the page is left with the reason and not with an
    // idle state.
    this.#become({ ...IDLE, status: "unavailable", code: "not_ready" });
    this.#service.authoring.invalidate("not_ready");
  }

  /** Ends the drag. Captions that were already dropped stay in QLab. */
  discard(): void {
    // Without a plan id this cancels all authoring work, so it is limited to a preparation that is
    // still running.
    if (this.#state.status === "preparing") this.#service.authoring.cancel();
    this.#release();
    this.#become(IDLE);
  }

  /** Call this when the controller window is closed or replaced. */
  dispose(): void {
    this.#source?.dispose();
    this.#source = null;
  }

  /**
   * Verifying doesn't count, because the captions are already in QLab. `clear` and `reconcile`
   * therefore leave a running check alone.
   */
  get #isInProgress(): boolean {
    return this.#prepared !== null || this.#state.status === "preparing";
  }

  /**
   * Stops further drags of these captions but keeps the source, which the next mount fills again.
   */
  #release(): void {
    this.#source?.clearDragSource();
    this.#prepared = null;
  }

  #become(state: QlabDragState): QlabDragState {
    this.#state = state;
    this.#service.emit();
    return state;
  }
}
