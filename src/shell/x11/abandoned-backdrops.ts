import type { WindowGeometry } from "x11";
import type { AbandonedBackdrop } from "../audience-backdrops";
import { isRunning } from "../is-running";
import { ask, type XServer } from "./x-server";

/** Finds the backdrops of programs that were killed. */
export async function findAbandonedBackdrops(server: XServer): Promise<readonly AbandonedBackdrop[]> {
  const { client, root } = server;
  const [managed, { children }] = await Promise.all([
    server.numbers(root, "_NET_CLIENT_LIST"),
    ask<{ readonly children: readonly number[] }>((reply) => client.QueryTree(root, reply)),
  ]);
  const backdrops = await Promise.all(
    [...new Set([...managed, ...children])].map(async (id): Promise<AbandonedBackdrop | null> => {
      const [owner] = await server.numbers(id, "_LANTERNQUILL_STAGE").catch(() => []);
      if (owner === undefined || isRunning(owner)) return null;
      // A click on the black must not take the keyboard focus from the console. The first value marks the second as set.
      server.setNumbers(id, "WM_HINTS", "WM_HINTS", [1, 0, 0, 0, 0, 0, 0, 0, 0]);
      const [{ width, height }, { destX, destY }] = await Promise.all([
        ask<WindowGeometry>((reply) => client.GetGeometry(id, reply)),
        ask<{ readonly destX: number; readonly destY: number }>((reply) =>
          client.TranslateCoordinates(id, root, 0, 0, reply),
        ),
      ]);
      const bounds = server.fromPixels({ x: destX, y: destY, width, height });
      return { bounds, drop: () => client.KillClient(id) };
    }),
  );
  return backdrops.filter((backdrop) => backdrop !== null);
}
