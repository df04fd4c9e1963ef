/**
 * Reports to the main process, through the console, that page code failed and where. Leaves out the error's message,
 * because it could contain a line of the show.
 */
export function reportPageErrors(): void {
  const ownScript = new URL("index.js", document.baseURI).href;
  addEventListener("error", ({ filename, lineno, colno }) => {
    const position = (value: number) => (filename === ownScript && isPosition(value) ? value : 0);
    console.error(`DODAZEZEV_RENDERER_UNCAUGHT_EXCEPTION line=${position(lineno)} column=${position(colno)}`);
  });
  addEventListener("unhandledrejection", () => {
    console.error("DODAZEZEV_RENDERER_UNHANDLED_REJECTION");
  });
}

function isPosition(value: number): boolean {
  return Number.isInteger(value) && value >= 1 && value <= 0x7fffffff;
}
