interface SnapshotSource<Snapshot> {
  readonly getSnapshot: () => Promise<Snapshot>;
  readonly onSnapshot: (listener: (snapshot: Snapshot) => void) => () => void;
}

/**
 * Requests the first snapshot while the console's script is still loading, so that its first picture already shows it.
 * A snapshot that is pushed before the page asks replaces it. The pushed one may be older, but every change causes
 * another push. Outputs don't use this, because their first snapshot must know where the window was placed.
 */
export function withEarlySnapshot<Snapshot, Bridge extends SnapshotSource<Snapshot>>(
  bridge: Bridge & SnapshotSource<Snapshot>,
): Bridge {
  let early: Promise<Snapshot> | null = bridge.getSnapshot();
  // If this request fails, the page sends its own.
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
