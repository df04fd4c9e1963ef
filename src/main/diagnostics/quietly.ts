/** Ignores errors of an observer, so that they don't affect what it observes. */
export function quietly(observe: () => void): void {
  try {
    observe();
  } catch {
    // Only a log record is missing, and the show goes on.
  }
}
