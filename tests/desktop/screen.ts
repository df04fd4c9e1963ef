import x11, { type XClient } from "x11";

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
  const { client, root } = await new Promise<{ client: XClient; root: number }>((resolve, reject) => {
    x11.createClient((error, { client, screen }) => {
      if (error) reject(error);
      else resolve({ client, root: screen[0]?.root ?? 0 });
      return true;
    });
  });
  const pictureOf = ({ x, y, width, height }: Place) =>
    new Promise<Buffer>((resolve, reject) => {
      const [ofPixels, colors] = [2, 0xffffff];
      client.GetImage(ofPixels, root, x, y, width, height, colors, (error, image) => {
        if (error) reject(error);
        else resolve(image.data);
        return true;
      });
    });
  return {
    pictureOf,
    colorAt: async (x, y) => {
      const pixel = await pictureOf({ x, y, width: 1, height: 1 });
      return `#${pixel.readUIntLE(0, 3).toString(16).padStart(6, "0")}`;
    },
    close: () => client.terminate(),
  };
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
