import { ask, XServer } from "../../src/shell/x11/x-server";

interface Place {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Reads what is visible on the virtual desktop. */
export interface Screen {
  /** Returns "#rrggbb". */
  colorAt(x: number, y: number): Promise<string>;
  /** Returns the pixels with four bytes each: blue, green, red and 0. */
  pictureOf(place: Place): Promise<Buffer>;
  close(): void;
}

export async function openScreen(): Promise<Screen> {
  const { client, root } = await XServer.connect();
  const pictureOf = async ({ x, y, width, height }: Place) => {
    const [ofPixels, colors] = [2, 0xffffff];
    const { data } = await ask<{ readonly data: Buffer }>((reply) =>
      client.GetImage(ofPixels, root, x, y, width, height, colors, reply),
    );
    return data;
  };
  return {
    pictureOf,
    colorAt: async (x, y) => {
      const pixel = await pictureOf({ x, y, width: 1, height: 1 });
      return `#${pixel.readUIntLE(0, 3).toString(16).padStart(6, "0")}`;
    },
    close: () => client.terminate(),
  };
}

/** Whether a colour is black or nearly black, like the message that the engine shows in place of a crashed page. */
export function isDark(color: string): boolean {
  return /^#([0-2].){3}$/.test(color);
}

/** Continuously records the colours of some points on the screen. */
export function watchColors(screen: Screen, spots: readonly (readonly [x: number, y: number])[]) {
  let seen = new Set<string>();
  let isWatching = true;
  const watching = (async () => {
    while (isWatching) {
      for (const [x, y] of spots) {
        // A display that has just been unplugged has no colours.
        const color = await screen.colorAt(x, y).catch(() => null);
        if (color !== null) seen.add(color);
      }
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
  })();
  return {
    /** Returns every colour since the last call. */
    take: (): readonly string[] => {
      const colors = [...seen];
      seen = new Set();
      return colors;
    },
    stop: (): Promise<void> => {
      isWatching = false;
      return watching;
    },
  };
}
