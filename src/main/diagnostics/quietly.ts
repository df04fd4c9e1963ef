/** A fault of an observer must not reach what it observes. */
export function quietly(observe: () => void): void {
  try {
    observe();
  } catch {
    // The log lacks a record; the show goes on.
  }
}
