import type { QlabDragMount } from "../../../../common/qlab/window-contract";

type Zone = NonNullable<QlabDragMount["rows"]>[number];

const MAX_ZONES = 200;
const ANSWER_TIMEOUT_MS = 15_000;

type DragZonesOptions = {
  /** Holds the rows; those that are selected can be taken hold of. */
  readonly list: HTMLElement;
  /** Gives false when the places were refused. */
  readonly mount: (zones: readonly Zone[]) => Promise<boolean>;
  readonly onMounted: (isGraspable: boolean) => void;
  readonly onFailed: (reason: "TIMEOUT" | "REJECTED" | "IPC") => void;
};

/**
 * The system begins a drag wherever the main process was told to. So it is told anew whenever the selected rows
 * have moved: by scrolling, with the window, or with what stands above them.
 */
export class DragZones {
  readonly #options: DragZonesOptions;
  readonly #resizes = new ResizeObserver(() => this.#remount());
  /** An answer to an earlier attempt tells nothing any more. */
  #attempt = 0;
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
    this.#options.mount([]).catch(() => undefined);
  }

  readonly #scrolled = () => this.#remount();

  /** The window may have been moved to another display with it, so that equal places are others. */
  readonly #resized = () => {
    this.#mounted = "";
    this.#remount();
  };

  #remount(): void {
    const measured = JSON.stringify(measureZones(this.#options.list));
    if (measured === this.#mounted) return;
    this.#mounted = measured;
    this.#options.onMounted(false);
    const attempt = this.#cancel();
    this.#frame = requestAnimationFrame(() => void this.#mount(attempt));
  }

  async #mount(attempt: number, isRetry = false): Promise<void> {
    const zones = measureZones(this.#options.list);
    clearTimeout(this.#deadline);
    this.#deadline = setTimeout(() => this.#fail("TIMEOUT"), ANSWER_TIMEOUT_MS);
    const answer = await this.#options.mount(zones).catch(() => "lost" as const);
    if (attempt !== this.#attempt) return;
    clearTimeout(this.#deadline);
    if (answer === "lost") this.#fail("IPC");
    else if (answer) this.#options.onMounted(zones.length > 0);
    else if (isRetry) this.#fail("REJECTED");
    else this.#frame = requestAnimationFrame(() => void this.#mount(attempt, true));
  }

  #fail(reason: Parameters<DragZonesOptions["onFailed"]>[0]): void {
    this.#cancel();
    this.#options.onMounted(false);
    this.#options.onFailed(reason);
  }

  /** Gives the number of the next attempt. */
  #cancel(): number {
    cancelAnimationFrame(this.#frame);
    clearTimeout(this.#deadline);
    this.#attempt += 1;
    return this.#attempt;
  }
}

function selectedRows(list: HTMLElement): readonly Element[] {
  return [...list.querySelectorAll("[aria-selected='true']")];
}

/** What is seen of the selected rows, in the window. */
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
