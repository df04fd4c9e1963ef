import type { WindowGeometry } from "x11";
import { overlaps } from "../areas";
import type { Rectangle } from "../contract";
import { ICONIC } from "./managed-window";
import { ask, type XServer } from "./x-server";

interface WindowTree {
  readonly parent: number;
  /** From bottom to top. */
  readonly children: readonly number[];
}

const VIEWABLE = 2;
/** Edges may differ by this much, because the desktop's coordinates are rounded to pixels. */
const EDGE_TOLERANCE_PX = 2;

/** Whether the bare desktop or another program's window covers this area of a window. The area is in pixels. */
export async function isCovered(server: XServer, window: number, area: Rectangle): Promise<boolean> {
  const { root } = server;
  const [[isDesktopShown], stacking] = await Promise.all([
    server.numbers(root, "_NET_SHOWING_DESKTOP"),
    server.numbers(root, "_NET_CLIENT_LIST_STACKING"),
  ]);
  if (isDesktopShown === 1) return true;
  const position = stacking.indexOf(window);
  if (position === -1) return false;
  const covers = stacking.slice(position + 1).map((other) =>
    // Fails if the other window has closed in the meantime.
    liesOver(server, other, area).catch(() => false),
  );
  return (await Promise.all(covers)).includes(true);
}

/** Whether the desktop has minimised or moved the window. The area is in pixels. */
export async function isAway(server: XServer, window: number, area: Rectangle): Promise<boolean> {
  const [{ mapState }, bounds, [wmState]] = await Promise.all([
    ask<{ readonly mapState: number }>((reply) => server.client.GetWindowAttributes(window, reply)),
    boundsOf(server, window),
    server.numbers(window, "WM_STATE"),
  ]);
  const isInPlace = (["x", "y", "width", "height"] as const).every(
    (side) => Math.abs(bounds[side] - area[side]) <= EDGE_TOLERANCE_PX,
  );
  return mapState !== VIEWABLE || wmState === ICONIC || !isInPlace;
}

/**
 * Returns the windows over this area that the window manager doesn't list, such as the notifications of some
 * desktops. Ignores windows of this program, of the engine and of the window manager itself.
 */
export async function unmanagedWindowsOver(
  server: XServer,
  {
    backdrop,
    page,
    area,
  }: { readonly backdrop: number; readonly page: number | null; readonly area: Rectangle },
): Promise<readonly number[]> {
  const { client, root } = server;
  const [{ children }, topLevel, [windowManager = 0]] = await Promise.all([
    ask<WindowTree>((reply) => client.QueryTree(root, reply)),
    topLevelOf(server, backdrop),
    server.numbers(root, "_NET_SUPPORTING_WM_CHECK"),
  ]);
  const position = children.indexOf(topLevel);
  if (position === -1) return [];
  const programOf = (window: number) => window & ~client.display.resource_mask;
  const known = [client.display.resource_base, page ?? 0, windowManager].map(programOf);
  const above = children.slice(position + 1).filter((window) => !known.includes(programOf(window)));
  const covers = await Promise.all(above.map((window) => liesOver(server, window, area).catch(() => false)));
  return above.filter((_, index) => covers[index]);
}

/** Returns the window itself, or the frame that the window manager has put around it. */
async function topLevelOf(server: XServer, window: number): Promise<number> {
  const { parent } = await ask<WindowTree>((reply) => server.client.QueryTree(window, reply));
  return parent === server.root || parent === 0 ? window : topLevelOf(server, parent);
}

async function liesOver(server: XServer, window: number, area: Rectangle): Promise<boolean> {
  const [{ mapState }, bounds] = await Promise.all([
    ask<{ readonly mapState: number }>((reply) => server.client.GetWindowAttributes(window, reply)),
    boundsOf(server, window),
  ]);
  // In pixels, the rounded area can overlap the next display by more than `overlaps` ignores.
  return mapState === VIEWABLE && overlaps(server.fromPixels(bounds), server.fromPixels(area));
}

/** In pixels of the screen. */
async function boundsOf({ client, root }: XServer, window: number): Promise<Rectangle> {
  const [{ width, height }, { destX: x, destY: y }] = await Promise.all([
    ask<WindowGeometry>((reply) => client.GetGeometry(window, reply)),
    ask<{ readonly destX: number; readonly destY: number }>((reply) =>
      client.TranslateCoordinates(window, root, 0, 0, reply),
    ),
  ]);
  return { x, y, width, height };
}
