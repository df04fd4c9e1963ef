// @vitest-environment happy-dom
import { expect, test, vi } from "vitest";
import { reportPageErrors } from "./report-page-errors";

test("reports where page code failed, but not the error message", () => {
  const written = vi.spyOn(console, "error").mockImplementation(() => {});
  document.head.innerHTML = '<base href="https://app.example/projection/index.html">';
  reportPageErrors();
  for (const script of ["index.js", "other.js"]) {
    const filename = `https://app.example/projection/${script}`;
    dispatchEvent(new ErrorEvent("error", { message: "Wer da?", filename, lineno: 120, colno: 7 }));
  }
  dispatchEvent(new Event("unhandledrejection"));
  expect(written.mock.calls).toEqual([
    ["DODAZEZEV_RENDERER_UNCAUGHT_EXCEPTION line=120 column=7"],
    ["DODAZEZEV_RENDERER_UNCAUGHT_EXCEPTION line=0 column=0"],
    ["DODAZEZEV_RENDERER_UNHANDLED_REJECTION"],
  ]);
});
