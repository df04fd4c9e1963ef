import { availableParallelism, tmpdir } from "node:os";
import { fileURLToPath } from "node:url";
import { defineConfig } from "vitest/config";
import { LongestFirst } from "./tests/longest-first.ts";
import { sharedProcesses } from "./tests/shared-process.ts";

const packages = fileURLToPath(new URL("./packages/", import.meta.url));
const resolve = { alias: [{ find: /^@lanternquill\//, replacement: packages }] };

// With NODE_ENV=production, React would lack the functions that the tests use.
process.env.NODE_ENV = "test";
// The tests connect to services on this computer, which a proxy can't reach.
process.env.no_proxy = `${process.env.no_proxy ?? ""},localhost,127.0.0.1`;
// The tests create sockets in the temporary folder, and the path of a socket is limited to 107 bytes.
if (tmpdir().length > 25) process.env.TMPDIR = "/tmp";

export default defineConfig({
  test: {
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        resolve,
        test: {
          name: "rules",
          sequence: { groupOrder: 0 },
          include: ["{packages,src,tools,tests}/**/*.test.{ts,tsx}"],
          exclude: ["tests/windows/**", "tests/desktops/**", "tests/installation/**", "**/node_modules/**"],
          pool: sharedProcesses,
          isolate: false,
          // A single worker would run all files in one process, including those that need their own.
          maxWorkers: Math.max(2, availableParallelism() - 1),
          setupFiles: ["tests/fresh-modules.ts"],
          // Newer versions of Node.js have a store of their own, which hides that of the tests' pages.
          execArgv: process.allowedNodeEnvironmentFlags.has("--webstorage") ? ["--no-webstorage"] : [],
          // Only a test that hangs is to fail by it, not one on a busy computer.
          testTimeout: 30_000,
          hookTimeout: 30_000,
          expect: { poll: { timeout: 20_000, interval: 5 } },
        },
      },
      {
        resolve,
        test: {
          name: "windows",
          sequence: { groupOrder: 1 },
          include: ["tests/windows/**/*.test.ts"],
          setupFiles: ["tests/desktop/own-desktop.ts"],
          globalSetup: ["tests/desktop/built-program.ts"],
          // A desktop with three displays and a browser draws on two cores.
          maxWorkers: Math.max(2, Math.floor(availableParallelism() / 2)),
          // A busy computer may let a real window miss its moment once. A fault comes back.
          retry: 1,
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        resolve,
        test: {
          name: "desktops",
          sequence: { groupOrder: 2 },
          include: ["tests/desktops/**/*.test.ts"],
          fileParallelism: false,
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        resolve,
        test: {
          name: "installation",
          sequence: { groupOrder: 3 },
          include: ["tests/installation/**/*.test.ts"],
          setupFiles: ["tests/desktop/own-desktop.ts"],
          testTimeout: 120_000,
        },
      },
    ],
  },
});
