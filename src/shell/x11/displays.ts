import type { Randr } from "x11";
import { isSameArea, overlaps } from "../areas";
import type { Display, DisplayEvents, DisplayMetric, Displays, Rectangle } from "../contract";
import { TypedEmitter } from "../typed-emitter";
import { WaylandOutputs } from "../wayland-outputs";
import { DisplayNames } from "./display-names";
import { ask, type XServer } from "./x-server";

/**
 * Offset from the extension's first event code. This event reports a change of one display, not of the whole screen.
 */
const DETAIL_EVENT = 1;
const READ_AGAIN_AFTER_MS = 100;

interface KnownDisplay extends Display {
  readonly isPrimary: boolean;
  readonly rotation: number;
}

/**
 * Space that a panel occupies at each edge of the whole desktop, with the start and end of the panel along that edge.
 */
interface Panel {
  readonly left: number;
  readonly right: number;
  readonly top: number;
  readonly bottom: number;
  readonly stretches: readonly number[];
}

/** The displays of the X server, updated when they change. */
export class XDisplays extends TypedEmitter<DisplayEvents> implements Displays {
  readonly #server: XServer;
  readonly #randr: Randr;
  readonly #waylandOutputs = new WaylandOutputs();
  readonly #names = new DisplayNames(() => this.#waylandOutputs.list());
  #displays: readonly KnownDisplay[] = [];
  /** Kept while no display is connected, for example after a KVM switch has changed to another computer. */
  #primary: KnownDisplay | undefined;
  /** Resolves when the displays have been read. Null if they aren't being read. */
  #reading: Promise<void> | null = null;
  #isStale = false;
  /** True from the event about a change until the displays have been read. */
  #isOutdated = false;

  private constructor(server: XServer, randr: Randr) {
    super();
    this.#server = server;
    this.#randr = randr;
    const { ScreenChange, CrtcChange, OutputChange } = randr.NotifyMask;
    randr.SelectInput(server.root, ScreenChange | CrtcChange | OutputChange);
    server.on("event", ({ name, type, atom }) => {
      // The work areas change when a panel opens or closes, which changes the list of windows.
      const { _NET_CLIENT_LIST, _GTK_WORKAREAS_D0 } = server.atoms;
      const isPanelChange =
        name === "PropertyNotify" && (atom === _NET_CLIENT_LIST || atom === _GTK_WORKAREAS_D0);
      // The event for the whole screen may come before a new display is usable, so both are handled.
      const isDisplayChange = name === "RRScreenChangeNotify" || type === randr.firstEvent + DETAIL_EVENT;
      if (isDisplayChange || isPanelChange) this.#changed();
    });
    server.scale.on("changed", () => this.#changed());
  }

  static async open(server: XServer): Promise<XDisplays> {
    const randr = await ask<Randr>((reply) => server.client.require("randr", reply));
    const displays = new XDisplays(server, randr);
    for (;;) {
      const { displays: found, isComplete } = await readDisplays(server, randr, displays.#names);
      displays.#know(found);
      if (isComplete) return displays;
      await new Promise((resolve) => setTimeout(resolve, READ_AGAIN_AFTER_MS));
    }
  }

  get isOutdated(): boolean {
    return this.#isOutdated;
  }

  list(): readonly Display[] {
    return this.#displays;
  }

  primary(): Display {
    if (!this.#primary) throw new Error("No display has been attached.");
    return this.#primary;
  }

  #know(displays: readonly KnownDisplay[]): void {
    this.#displays = displays;
    this.#primary = displays.find(({ isPrimary }) => isPrimary) ?? displays[0] ?? this.#primary;
  }

  /** Resolves when the displays have been read after this call. */
  async refresh(): Promise<void> {
    this.#isStale = true;
    this.#reading ??= this.#read();
    // Reading fails if a display is unplugged meanwhile. There may be no further event, so it is repeated.
    await this.#reading.catch(() => this.#refreshLater());
  }

  #refreshLater(): void {
    setTimeout(() => this.#changed(), READ_AGAIN_AFTER_MS).unref();
  }

  #changed(): void {
    this.#isOutdated = true;
    void this.refresh();
  }

  async #read(): Promise<void> {
    try {
      while (this.#isStale) {
        this.#isStale = false;
        const { displays, isComplete } = await readDisplays(this.#server, this.#randr, this.#names);
        if (!this.#isStale) this.#replace(displays);
        if (!isComplete) this.#refreshLater();
      }
      this.#isOutdated = false;
    } finally {
      this.#reading = null;
    }
  }

  #replace(displays: readonly KnownDisplay[]): void {
    const before = this.#displays;
    this.#know(displays);
    const find = (list: readonly KnownDisplay[], id: number) => list.find((display) => display.id === id);
    for (const display of before) if (!find(displays, display.id)) this.emit("removed", display);
    for (const display of displays) {
      const earlier = find(before, display.id);
      if (!earlier) this.emit("added", display);
      else {
        const metrics = changedMetrics(earlier, display);
        if (metrics.length > 0) this.emit("changed", { display, metrics });
      }
    }
  }
}

function changedMetrics(before: KnownDisplay, now: KnownDisplay): readonly DisplayMetric[] {
  const metrics: DisplayMetric[] = [];
  if (!isSameArea(before.bounds, now.bounds)) metrics.push("bounds");
  if (!isSameArea(before.workArea, now.workArea)) metrics.push("workArea");
  if (before.resolution.width !== now.resolution.width) metrics.push("scaleFactor");
  if (before.rotation !== now.rotation) metrics.push("rotation");
  return metrics;
}

async function readDisplays(
  server: XServer,
  randr: Randr,
  names: DisplayNames,
): Promise<{ readonly displays: readonly KnownDisplay[]; readonly isComplete: boolean }> {
  const { client, root } = server;
  const [resources, primary, panels, desktop, workAreas] = await Promise.all([
    ask<{ readonly outputs: readonly number[]; readonly config_timestamp: number }>((reply) =>
      randr.GetScreenResourcesCurrent(root, reply),
    ),
    ask<number>((reply) => randr.GetOutputPrimary(root, reply)),
    readPanels(server),
    ask<{ readonly width: number; readonly height: number }>((reply) => client.GetGeometry(root, reply)),
    server.numbers(root, "_GTK_WORKAREAS_D0"),
  ]);
  const places = await Promise.all(
    resources.outputs.map(async (output) => {
      const info = await ask<{ readonly name: string; readonly crtc: number }>((reply) =>
        randr.GetOutputInfo(output, resources.config_timestamp, reply),
      );
      if (info.crtc === 0) return null;
      const area = await ask<Rectangle & { readonly rotation: number }>((reply) =>
        randr.GetCrtcInfo(info.crtc, resources.config_timestamp, reply),
      );
      return area.width > 0 && area.height > 0 ? { id: output, output: info.name, area } : null;
    }),
  );
  const inUse = places.filter((place) => place !== null);
  const knownNames = await names.of(inUse, desktop.width);
  const displays = await Promise.all(
    inUse.map(async ({ id, output, area }) => {
      const known = knownNames.get(output);
      if (!known) return null;
      const { name, description } = known;
      return {
        id: displayId(name),
        socket: name,
        label: description.trim() || (await readMonitorName(server, randr, id)) || name,
        isInternal: /^(eDP|LVDS|DSI)/i.test(name),
        bounds: server.fromPixels(area),
        resolution: { width: area.width, height: area.height },
        workArea: server.fromPixels(givenWorkArea(area, workAreas) ?? withoutPanels(area, panels, desktop)),
        isPrimary: id === primary,
        rotation: area.rotation,
      };
    }),
  );
  const found = displays.filter((display) => display !== null);
  return { displays: withDistinctLabels(found), isComplete: found.length === inUse.length };
}

/**
 * Adds the output's name to the labels of displays that would otherwise look the same, such as two projectors of one
 * model.
 */
export function withDistinctLabels<Labelled extends { readonly label: string; readonly socket: string }>(
  displays: readonly Labelled[],
): readonly Omit<Labelled, "socket">[] {
  return displays.map(({ socket, ...display }) => {
    const isUnique = displays.filter(({ label }) => label === display.label).length === 1;
    return isUnique ? display : { ...display, label: `${display.label} (${socket})` };
  });
}

/**
 * Returns the work area that GNOME publishes, because its panels are not windows. There are four numbers for each
 * display.
 */
function givenWorkArea(display: Rectangle, workAreas: readonly number[]): Rectangle | null {
  for (let start = 0; start + 4 <= workAreas.length; start += 4) {
    const [x = 0, y = 0, width = 0, height = 0] = workAreas.slice(start);
    const workArea = { x, y, width, height };
    if (width > 0 && height > 0 && overlaps(workArea, display)) return workArea;
  }
  return null;
}

/** Depends only on the name of the computer's output, so that it is the same after a restart. */
export function displayId(outputName: string): number {
  let hash = 0x811c9dc5;
  for (const byte of Buffer.from(outputName)) hash = Math.imul(hash ^ byte, 0x01000193) >>> 0;
  return hash & 0x7fffffff;
}

async function readMonitorName(server: XServer, randr: Randr, output: number): Promise<string | null> {
  const { data } = await ask<{ readonly data: Buffer }>((reply) =>
    randr.GetOutputProperty(output, server.atoms.EDID, 0, 0, 64, false, false, reply),
  ).catch(() => ({ data: Buffer.alloc(0) }));
  return monitorName(data);
}

/** Reads the monitor's name from its EDID. */
export function monitorName(description: Buffer): string | null {
  for (let start = 54; start + 18 <= Math.min(description.length, 126); start += 18) {
    const isName = description.readUInt32BE(start) === 0xfc && description[start + 4] === 0;
    if (!isName) continue;
    const text = description.subarray(start + 5, start + 18);
    // The name should end with a line feed, but some manufacturers pad it with zero bytes.
    const end = text.findIndex((byte) => byte < 0x20);
    return text.toString("latin1", 0, end === -1 ? text.length : end).trim() || null;
  }
  return null;
}

async function readPanels(server: XServer): Promise<readonly Panel[]> {
  const windows = await server.numbers(server.root, "_NET_CLIENT_LIST");
  const struts = await Promise.all(
    windows.map((window) => server.numbers(window, "_NET_WM_STRUT_PARTIAL").catch(() => [])),
  );
  return struts
    .filter((strut) => strut.length === 12)
    .map(([left = 0, right = 0, top = 0, bottom = 0, ...stretches]) => ({
      left,
      right,
      top,
      bottom,
      stretches,
    }));
}

/**
 * Subtracts the panels from the display's area. A panel belongs to the displays along its edge. All values are in
 * pixels.
 */
export function withoutPanels(
  display: Rectangle,
  panels: readonly Panel[],
  desktop: { readonly width: number; readonly height: number },
): Rectangle {
  let [left, top] = [display.x, display.y];
  let [right, bottom] = [display.x + display.width, display.y + display.height];
  const [displayRight, displayBottom] = [right, bottom];
  for (const panel of panels) {
    const crosses = (side: number) => {
      const [start = 0, end = 0] = panel.stretches.slice(side * 2);
      return side < 2 ? start < displayBottom && end >= display.y : start < displayRight && end >= display.x;
    };
    if (panel.left > display.x && panel.left < displayRight && crosses(0)) left = Math.max(left, panel.left);
    const fromRight = desktop.width - panel.right;
    if (fromRight < displayRight && fromRight > display.x && crosses(1)) right = Math.min(right, fromRight);
    if (panel.top > display.y && panel.top < displayBottom && crosses(2)) top = Math.max(top, panel.top);
    const fromBottom = desktop.height - panel.bottom;
    if (fromBottom < displayBottom && fromBottom > display.y && crosses(3))
      bottom = Math.min(bottom, fromBottom);
  }
  return { x: left, y: top, width: right - left, height: bottom - top };
}
