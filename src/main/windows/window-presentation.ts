/** In its check of itself the packaged program opens windows but never shows them. */
export function shouldPresentWindows(): boolean {
  return process.env.LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE !== "1";
}
