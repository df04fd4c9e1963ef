/**
 * Links the show with QLab, whose GO steps it while the input is armed; the idle version is never
 * armed or busy, and its methods do nothing.
 */
export interface QlabWorkspace {
  readonly input: {
    /** A GO in QLab steps the show. */
    readonly armed: boolean;
    disarm(reason: "manual_takeover"): void;
  };
  isAuthoringBusy(): boolean;
  invalidate(reason: "source_changed"): void;
  reconcile(): void;
  dispose(): Promise<void>;
}

export const idleQlabWorkspace: QlabWorkspace = {
  input: { armed: false, disarm: () => undefined },
  isAuthoringBusy: () => false,
  invalidate: () => undefined,
  reconcile: () => undefined,
  dispose: async () => undefined,
};
