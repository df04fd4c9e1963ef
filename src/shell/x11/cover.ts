import type { WindowGeometry } from "x11";
import { overlaps } from "../areas";
import type { Rectangle } from "../contract";
import { ask, type XServer } from "./x-server";

const VIEWABLE = 2;

/** Whether the bare desktop or another program's window lies over this area of a window. In pixels. */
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
    // One that has gone meanwhile covers nothing.
    liesOver(server, other, area).catch(() => false),
  );
  return (await Promise.all(covers)).includes(true);
}

async function liesOver({ client, root }: XServer, window: number, area: Rectangle): Promise<boolean> {
  const [{ mapState }, { width, height }, { destX: x, destY: y }] = await Promise.all([
    ask<{ readonly mapState: number }>((reply) => client.GetWindowAttributes(window, reply)),
    ask<WindowGeometry>((reply) => client.GetGeometry(window, reply)),
    ask<{ readonly destX: number; readonly destY: number }>((reply) =>
      client.TranslateCoordinates(window, root, 0, 0, reply),
    ),
  ]);
  return mapState === VIEWABLE && overlaps({ x, y, width, height }, area);
}
