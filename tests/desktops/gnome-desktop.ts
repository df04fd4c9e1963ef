/*
 * Runs GNOME's shell without a screen and steers it over D-Bus: scripts evaluated inside the shell
 * read colours and its state, and Mutter's display configuration moves the displays. The desktop
 * is handed out once the shell has finished starting and its overview is hidden. Each change of
 * displays reads the current state first and builds the new layout from it.
 */
import { DISPLAY_SIZE, eventually } from "../desktop/virtual-desktop";
import { announceScale, type DisplayArrangement, type TestedDesktop } from "./audience-tests";
import { WaylandSession } from "./wayland-session";

const MONITORS = "org.gnome.Mutter.DisplayConfig";

/** Starts GNOME's shell on Wayland with default settings and two virtual displays. */
export async function startGnomeDesktop(): Promise<TestedDesktop> {
  const monitor = ["--virtual-monitor", `${DISPLAY_SIZE.width}x${DISPLAY_SIZE.height}`];
  const session = await WaylandSession.open((socket) => ({
    command: "gnome-shell",
    parameters: [
      "--wayland",
      "--headless",
      "--unsafe-mode",
      "--wayland-display",
      socket,
      ...monitor,
      ...monitor,
    ],
  }));
  /** Runs a script inside GNOME's shell. */
  const evaluate = async (script: string): Promise<unknown> => {
    const answer = await session.call(
      ["org.gnome.Shell", "/org/gnome/Shell", "org.gnome.Shell.Eval"],
      script,
    );
    // The answer is a printed pair such as (true, '[0,128,128]'). The second part is JSON, or
    // empty if the script had no value.
    const [, isDone, result = ""] = /^\((true|false), ['"](.*)['"]\)\s*$/s.exec(answer) ?? [];
    if (isDone !== "true") throw new Error(`GNOME's shell could not run "${script}": ${answer}`);
    return result === "" ? undefined : JSON.parse(result);
  };
  await eventually("GNOME's shell", async () => (await evaluate("Main.layoutManager._startingUp")) === false);
  await evaluate("Main.overview.hide(); 0");

  const arrangeDisplays = async (arrangement: DisplayArrangement, scale = 1) => {
    const ask = (method: string, ...values: readonly string[]) =>
      session.call([MONITORS, "/org/gnome/Mutter/DisplayConfig", `${MONITORS}.${method}`], ...values);
    const state = await ask("GetCurrentState");
    // Mutter refuses a configuration whose serial is out of date, so it is read anew for each
    // change.
    const [, serial = ""] = /^\(uint32 (\d+)/.exec(state) ?? [];
    const monitors = [...state.matchAll(/\(\('([^']+)'(?:, '[^']*'){3}\), \[\('([^']+)'/g)];
    const pictures = monitors.map(([, output, mode]) => `('${output}', '${mode}', @a{sv} {})`);
    const [first = ""] = pictures;
    // Each entry becomes one area, placed 1920 pixels after the previous one. Mirrored displays
    // share a single entry and thus the same place. For "exchanged", the second output gets x = 0
    // and the first x = 1920, but the first stays primary.
    const areas = {
      first: [first],
      both: pictures,
      exchanged: pictures.toReversed(),
      mirrored: [pictures.join(", ")],
    }[arrangement];
    const places = areas.map((area, index) => {
      const [x, isPrimary] = [index * DISPLAY_SIZE.width, area.startsWith(first)];
      return `(${x}, 0, ${scale.toFixed(1)}, uint32 0, ${isPrimary}, [${area}])`;
    });
    await ask("ApplyMonitorsConfig", serial, "1", `[${places.join(", ")}]`, "{}");
  };

  return {
    environment: session.environment,
    close: () => session.close(),
    arrangeDisplays: (arrangement) => arrangeDisplays(arrangement),
    setScale: async (scale) => {
      await arrangeDisplays("both", scale);
      await announceScale(scale);
      return scale;
    },
    colorAt: async (x, y) => {
      // The colour arrives in a callback after the script has returned. Clearing the global first
      // keeps the loop below from taking the previous pixel's colour.
      await evaluate(`global.seenColor = null;
        const camera = new imports.gi.Shell.Screenshot();
        camera.pick_color(${x}, ${y}, (_, result) => {
          const [, { red, green, blue }] = camera.pick_color_finish(result);
          global.seenColor = [red, green, blue];
        }); 0`);
      let color: unknown = null;
      await eventually("a color", async () => {
        color = await evaluate("global.seenColor");
        return color !== null;
      });
      return `#${Buffer.from(color as number[]).toString("hex")}`;
    },
  };
}
