/*
 * Lets captions be dragged out of a window into QLab through a native macOS module. The capability
 * check reports beforehand, as a status with a reason, whether the module can be used, whereas
 * constructing a drag source throws when it can't. The source checks rectangles and payloads, then
 * hands them to the native view it has created, without keeping them itself. The end of a drag is
 * reported through the callback given to the constructor, with a transferId like that of the
 * payload.
 */
import {
  QLAB_AUTHORING_MAX_ARCHIVE_BYTES,
  QLAB_SELECTION_LIMIT,
} from "../../../common/qlab/authoring-records";
import type { Rectangle, ShellPlatform } from "../../../shell/contract";

/** The program's native macOS module for drags that begin in a window. */
export interface DragView {
  /** Makes drags that begin in the rectangle carry the cues. Replaces the previous setting. */
  setDragPayload(handle: Rectangle, archive: Uint8Array, label: string, transferId: string): void;
  /**
   * The rectangles share one payload, so a drag from any of them carries the same archive.
   */
  setDragZones(rows: readonly Rectangle[], archive: Uint8Array, label: string, transferId: string): void;
  clearDragSource(): void;
  dispose(): void;
}

/** The end of a drag. "copy" means that QLab has accepted the cues. */
export interface DragEnd {
  readonly transferId: string;
  readonly operation: string;
}

/**
 * The shape expected of what loadNativeModule returns as unknown. The capability check treats it
 * as partial, while the constructor relies on it.
 */
type DragModule = {
  readonly createController: (view: Uint8Array, onEnded: (end: DragEnd) => void) => DragView;
};

/** The parts of the computer on which dragging depends. */
export interface DragComputer {
  readonly platform: ShellPlatform;
  readonly architecture: string;
  /** Throws when the module doesn't exist. */
  readonly loadNativeModule: () => unknown;
}

/**
 * The keys also define the type of a capability's status, so a new status needs a reason here
 * before it can be returned.
 */
const CAPABILITY_REASONS = {
  unsupported_platform: "Native QLab drag requires macOS Apple Silicon.",
  native_addon_unavailable: "The native drag module is unavailable; use Send.",
  available: "Native drag is available. Destination acceptance is checked after the drop.",
} as const;

export type DragCapability = {
  readonly available: boolean;
  readonly status: keyof typeof CAPABILITY_REASONS;
  readonly reason: string;
};

export function inspectQlabNativeDragCapability(computer: DragComputer): DragCapability {
  const status = capabilityStatus(computer);
  return { available: status === "available", status, reason: CAPABILITY_REASONS[status] };
}

/**
 * The platform comes first, so the module isn't loaded where it can't run. A module that fails to
 * load and one without createController give the same status.
 */
function capabilityStatus(computer: DragComputer): DragCapability["status"] {
  if (!isAppleSilicon(computer)) return "unsupported_platform";
  try {
    const { createController } = computer.loadNativeModule() as Partial<DragModule>;
    return typeof createController === "function" ? "available" : "native_addon_unavailable";
  } catch {
    return "native_addon_unavailable";
  }
}

function isAppleSilicon({ platform, architecture }: DragComputer): boolean {
  return platform === "darwin" && architecture === "arm64";
}

export type DragPayload = {
  readonly archive: Uint8Array;
  /** Text beside the pointer during the drag. */
  readonly label: string;
  readonly transferId: string;
  readonly groupCueUniqueIds: readonly string[];
};

/**
 * Defines the areas of a window from which captions can be dragged. Validates all values, because the native module
 * doesn't.
 */
export class QlabDragSource {
  readonly #view: DragView;

  constructor(computer: DragComputer, windowHandle: Uint8Array | null, onEnded: (end: DragEnd) => void) {
    refuseUnless(isAppleSilicon(computer), "Native QLab cue drag is unavailable on this platform.");
    // Eight bytes is the size of a pointer on arm64, which the check above requires. A null handle
    // is refused here too, because its length is undefined.
    if (windowHandle?.length !== 8) {
      throw new Error("Native QLab cue drag requires a trusted native view handle of the window.");
    }
    // Unlike in the capability check, a failure to load isn't caught here and reaches the caller.
    const { createController } = computer.loadNativeModule() as DragModule;
    this.#view = createController(windowHandle, onEnded);
  }

  /**
   * The far edges are limited as well as the size. A handle at x = 99,700 with a width of 400 ends
   * at 100,100 and is refused, although the width alone is allowed.
   */
  setDragPayload(handle: Rectangle, payload: DragPayload): void {
    refuseUnless(
      isRectangle(handle) &&
        handle.width <= 400 &&
        handle.height <= 100 &&
        handle.x + handle.width <= 100_000 &&
        handle.y + handle.height <= 100_000,
      "Native QLab drag handle bounds must be a finite rectangle no larger than 400 by 100 DIP.",
    );
    validatePayload(payload);
    this.#view.setDragPayload(handle, payload.archive, payload.label, payload.transferId);
  }

  /**
   * An empty list is accepted, because every is true when there are no rows. The payload must be
   * valid even then.
   */
  setDragZones(rows: readonly Rectangle[], payload: DragPayload): void {
    refuseUnless(
      rows.length <= 200 && rows.every(isRectangle),
      "Native QLab drag rows must be 0 to 200 finite visible rectangles.",
    );
    validatePayload(payload);
    this.#view.setDragZones(rows, payload.archive, payload.label, payload.transferId);
  }

  clearDragSource(): void {
    this.#view.clearDragSource();
  }

  dispose(): void {
    this.#view.dispose();
  }
}

/**
 * Number.isFinite refuses NaN and the infinities. The origin may be 0, at the edge of the window,
 * but an area without width or height is refused.
 */
function isRectangle({ x, y, width, height }: Rectangle): boolean {
  return [x, y, width, height].every(Number.isFinite) && x >= 0 && y >= 0 && width > 0 && height > 0;
}

/**
 * Both setters call this before the native module, so a refused payload leaves the previous
 * setting in place.
 */
function validatePayload({ archive, label, groupCueUniqueIds }: DragPayload): void {
  refuseUnless(
    archive.length >= 8 && archive.length <= QLAB_AUTHORING_MAX_ARCHIVE_BYTES,
    "Native QLab drag payload is outside the supported archive size.",
  );
  // Trimming serves only to refuse a blank label. The limit counts outer spaces, and the label is
  // passed on with them.
  refuseUnless(label.trim() && label.length <= 128, "Native QLab drag label is invalid.");
  // The ids aren't handed to the native module. Their number is checked here, from one up to the
  // selection limit.
  refuseUnless(
    groupCueUniqueIds.length >= 1 && groupCueUniqueIds.length <= QLAB_SELECTION_LIMIT,
    "Native QLab drag Group identities are missing or over limit.",
  );
}

/**
 * The condition is unknown rather than boolean so that a trimmed label can be passed directly: an
 * empty one is falsy and is refused.
 */
function refuseUnless(condition: unknown, message: string): void {
  if (!condition) throw new Error(message);
}
