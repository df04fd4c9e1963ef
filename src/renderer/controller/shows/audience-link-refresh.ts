const REFRESH_INTERVAL_MS = 30_000;

/** Keeps a link up to date while it is on the screen. Returns the function that stops this. */
export function bindAudienceLinkRefresh(refresh: () => void, target: Window = window): () => void {
  const binding = new AbortController();
  const timer = target.setInterval(() => {
    if (!target.document.hidden) refresh();
  }, REFRESH_INTERVAL_MS);
  target.addEventListener("focus", refresh, binding);
  target.addEventListener("online", refresh, binding);
  refresh();
  return () => {
    target.clearInterval(timer);
    binding.abort();
  };
}
