import type { QlabDragMount } from "../../../../common/qlab/window-contract";
import { Runs } from "../../../../common/runs";

type Zone = NonNullable<QlabDragMount["rows"]>[number];

const MAX_ZONES = 200;
const ANSWER_TIMEOUT_MS = 15_000;

type DragZonesOptions = {
  /** Contains the rows. The selected ones can be dragged. */
  readonly list: HTMLElement;
  /** Resolves to false when the zones were refused. */
  readonly mount: (zones: readonly Zone[]) => Promise<boolean>;
  readonly onMounted: (isGraspable: boolean) => void;
  readonly onFailed: (reason: "TIMEOUT" | "REJECTED" | "IPC") => void;
};

/**
 * Keeps the main process informed where the selected rows are, because macOS begins a drag only in those areas. They
 * move when the list scrolls, the window changes, or other parts of the page grow.
 */
export class DragZones {
  readonly #options: DragZonesOptions;
  readonly #resizes = new ResizeObserver(() => this.#remount());
  readonly #attempts = new Runs();
  #mounted = "";
  #frame = 0;
  #deadline: ReturnType<typeof setTimeout> | undefined;

  constructor(options: DragZonesOptions) {
    this.#options = options;
    const { list } = options;
    const sections = list.closest(".qlab-page")?.querySelectorAll("section") ?? [];
    for (const element of [list, ...sections, ...selectedRows(list)]) this.#resizes.observe(element);
    window.addEventListener("resize", this.#resized);
    window.addEventListener("scroll", this.#scrolled, { capture: true, passive: true });
    this.#remount();
  }

  end(): void {
    this.#cancel();
    this.#resizes.disconnect();
    window.removeEventListener("resize", this.#resized);
    window.removeEventListener("scroll", this.#scrolled, { capture: true });
    // This only fails while the window closes, which ends every drag.
    this.#options.mount([]).catch(() => undefined);
  }

  readonly #scrolled = () => this.#remount();

  /** Always sends the zones again, because the window may be on another display with a different scale. */
  readonly #resized = () => {
    this.#mounted = "";
    this.#remount();
  };

  #remount(): void {
    const measured = JSON.stringify(measureZones(this.#options.list));
    if (measured === this.#mounted) return;
    this.#mounted = measured;
    this.#options.onMounted(false);
    this.#cancel();
    const isCurrent = this.#attempts.begin();
    this.#frame = requestAnimationFrame(() => void this.#mount(isCurrent));
  }

  async #mount(isCurrent: () => boolean, isRetry = false): Promise<void> {
    const zones = measureZones(this.#options.list);
    clearTimeout(this.#deadline);
    this.#deadline = setTimeout(() => this.#fail("TIMEOUT"), ANSWER_TIMEOUT_MS);
    const answer = await this.#options.mount(zones).catch(() => "lost" as const);
    if (!isCurrent()) return;
    clearTimeout(this.#deadline);
    if (answer === "lost") this.#fail("IPC");
    else if (answer) this.#options.onMounted(zones.length > 0);
    else if (isRetry) this.#fail("REJECTED");
    else this.#frame = requestAnimationFrame(() => void this.#mount(isCurrent, true));
  }

  #fail(reason: Parameters<DragZonesOptions["onFailed"]>[0]): void {
    this.#cancel();
    this.#options.onMounted(false);
    this.#options.onFailed(reason);
  }

  #cancel(): void {
    cancelAnimationFrame(this.#frame);
    clearTimeout(this.#deadline);
    this.#attempts.end();
  }
}

function selectedRows(list: HTMLElement): readonly Element[] {
  return [...list.querySelectorAll("[aria-selected='true']")];
}

/** The visible parts of the selected rows. */
function measureZones(list: HTMLElement): readonly Zone[] {
  const seen = list.getBoundingClientRect();
  return selectedRows(list)
    .map((row) => {
      const { left, top, right, bottom } = row.getBoundingClientRect();
      const x = Math.max(0, left, seen.left);
      const y = Math.max(0, top, seen.top);
      const width = Math.min(window.innerWidth, right, seen.right) - x;
      const height = Math.min(window.innerHeight, bottom, seen.bottom) - y;
      return { x, y, width, height };
    })
    .filter(({ width, height }) => width > 1 && height > 1)
    .slice(0, MAX_ZONES);
}
