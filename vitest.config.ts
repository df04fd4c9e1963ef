import { fileURLToPath } from "node:url";
import { defineConfig } from "vitest/config";

const packages = fileURLToPath(new URL("./packages/", import.meta.url));

export default defineConfig({
  resolve: { alias: [{ find: /^@lanternquill\//, replacement: packages }] },
  test: {
    include: ["{packages,src,tools,tests}/**/*.test.{ts,tsx}"],
    // The tests in real windows need a desktop; they run in a project of their own.
    exclude: ["tests/windows/**", "**/node_modules/**"],
  },
});
