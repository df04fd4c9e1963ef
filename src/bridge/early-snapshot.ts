interface SnapshotSource<Snapshot> {
  readonly getSnapshot: () => Promise<Snapshot>;
  readonly onSnapshot: (listener: (snapshot: Snapshot) => void) => () => void;
}

/**
 * Requests the first snapshot while the console's script is still loading, so that its first picture already shows it.
 * A snapshot that is pushed before the page asks replaces it. That one can be older, but each change is followed by
 * another push. Outputs don't use this: a queued push may date from before their window was placed.
 */
export function withEarlySnapshot<Snapshot, Bridge extends SnapshotSource<Snapshot>>(
  bridge: Bridge & SnapshotSource<Snapshot>,
): Bridge {
  let early: Promise<Snapshot> | null = bridge.getSnapshot();
  // The page then sends its own request.
  early.catch(() => {
    early = null;
  });
  const stopListening = bridge.onSnapshot((snapshot) => {
    early = Promise.resolve(snapshot);
  });
  return Object.freeze({
    ...bridge,
    getSnapshot: () => {
      stopListening();
      const answer = early ?? bridge.getSnapshot();
      early = null;
      return answer;
    },
  });
}
