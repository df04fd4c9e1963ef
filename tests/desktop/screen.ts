import x11, { type XClient } from "x11";

/** What can be seen on the virtual desktop. */
export interface Screen {
  /** "#rrggbb" */
  colorAt(x: number, y: number): Promise<string>;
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
  return {
    colorAt: (x, y) =>
      new Promise((resolve, reject) => {
        const [ofPixels, allPlanes] = [2, 0xffffffff];
        client.GetImage(ofPixels, root, x, y, 1, 1, allPlanes, (error, image) => {
          if (error) reject(error);
          else resolve(`#${image.data.readUIntLE(0, 3).toString(16).padStart(6, "0")}`);
          return true;
        });
      }),
    close: () => client.terminate(),
  };
}
