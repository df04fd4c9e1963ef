/*
 * Bundles each bridge's entry point into one browser script in memory, then checks two things:
 * what the script does to the globals of a bare VM context, and which source files contributed
 * code to it. Both checks use the same `bundle` helper, which returns the script's text together
 * with those paths.
 */
import { createContext, runInContext } from "node:vm";
import { build } from "esbuild";
import { beforeAll, describe, expect, test, vi } from "vitest";
import { scriptedPageChannel } from "../../tests/builders/page-channel";

async function bundle(entryPoint: string) {
  const { outputFiles, metafile } = await build({
    entryPoints: [entryPoint],
    bundle: true,
    minify: true,
    format: "iife",
    platform: "browser",
    tsconfig: "tsconfig.json",
    write: false,
    metafile: true,
  });
  const [output] = Object.values(metafile.outputs);
  // Files that were read but left no bytes in the output, such as modules dropped by tree shaking,
  // are left out. The tests below are therefore about shipped code, not about imports.
  const inputs = Object.entries(output?.inputs ?? {}).filter(([, { bytesInOutput }]) => bytesInOutput > 0);
  return { script: outputFiles[0]?.text ?? "", files: inputs.map(([path]) => path) };
}

describe.each([
  { entryPoint: "src/bridge/controller-bridge.ts", name: "lanternquillDodazezev" },
  { entryPoint: "src/bridge/projection-bridge.ts", name: "lanternquillProjection" },
])("$entryPoint", ({ entryPoint, name }) => {
  let bridge: Awaited<ReturnType<typeof bundle>>;
  beforeAll(async () => {
    bridge = await bundle(entryPoint);
  });

  test("only adds the bridge to the page's globals", () => {
    const { channel } = scriptedPageChannel();
    // The pages' security policy blocks `Function`, and reports even the attempt to use it.
    const makeScript = vi.fn();
    const page = createContext({ URL, Function: makeScript });
    const globalNames = () => runInContext("Object.getOwnPropertyNames(globalThis)", page) as string[];
    // Taken before the channel is added, so a channel that the script left behind would count as a
    // second new global and fail the comparison.
    const before = globalNames();
    Object.assign(page, { __lanternquillPageChannel: channel });
    runInContext(bridge.script, page);
    expect(globalNames().filter((name) => !before.includes(name))).toEqual([name]);
    // Outside strict mode, deleting or overwriting a fixed property fails silently. The method is
    // still found afterwards only if neither took effect.
    expect(runInContext(`delete globalThis.${name}; ${name} = {}; typeof ${name}.getSnapshot`, page)).toBe(
      "function",
    );
    expect(runInContext(`Object.isFrozen(${name})`, page)).toBe(true);
    expect(makeScript).not.toHaveBeenCalled();
    // The first run took the channel, so a second run in the same page finds none.
    expect(() => runInContext(bridge.script, page)).toThrow("no channel");
  });

  test("contains Zod's messages in one language only", () => {
    expect(bridge.files.filter((path) => path.includes("zod/v4/locales/"))).toEqual([
      expect.stringContaining("locales/en.js"),
    ]);
  });
});

test("the projection bridge, which every cue passes, contains no code for the controller or QLab", async () => {
  const { files } = await bundle("src/bridge/projection-bridge.ts");
  expect(
    files.filter((path) => /qlab|controller|(show|settings|phone|update)-requests|cloud|preset/.test(path)),
  ).toEqual([]);
});
