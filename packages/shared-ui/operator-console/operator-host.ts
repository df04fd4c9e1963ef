import type {
  OperatorControlBarActions,
  OperatorControlBarModel,
  OperatorCuePanelActions,
  OperatorCuePanelModel,
  OperatorPreviewPanelActions,
  OperatorPreviewPanelModel,
  OperatorShellHeaderActions,
  OperatorShellHeaderModel,
} from "./console-records";

/** Everything that the console shows. */
export type OperatorConsoleSnapshot = {
  readonly live: boolean;
  readonly lowGlare: boolean;
  /** A class that colours the console's background. */
  readonly shellTone: string;
  readonly model: {
    readonly header: OperatorShellHeaderModel;
    readonly cue: OperatorCuePanelModel;
    readonly preview: OperatorPreviewPanelModel;
    readonly controls: OperatorControlBarModel;
  };
};

/** Everything that the operator can ask for in the console. */
export type OperatorConsoleActions = {
  readonly header: OperatorShellHeaderActions;
  readonly cue: OperatorCuePanelActions;
  readonly preview: OperatorPreviewPanelActions;
  readonly controls: OperatorControlBarActions;
};

export type OperatorHostInput = {
  readonly snapshot: OperatorConsoleSnapshot;
  readonly actions: OperatorConsoleActions;
};

export type OperatorHost = {
  readonly state: {
    readonly current: () => OperatorConsoleSnapshot;
    readonly subscribe: (listener: () => void) => () => void;
  };
  /** Belongs to the current snapshot: read it each time, never keep it. */
  readonly actions: OperatorConsoleActions;
};

export type OperatorHostStore = {
  readonly host: OperatorHost;
  readonly update: (next: OperatorHostInput) => void;
};

/** Holds what the host last said, and tells the console when that changes. */
export function createOperatorHost(initial: OperatorHostInput): OperatorHostStore {
  let current = initial;
  const listeners = new Set<() => void>();
  return {
    host: {
      state: {
        current: () => current.snapshot,
        subscribe: (listener) => {
          listeners.add(listener);
          return () => void listeners.delete(listener);
        },
      },
      get actions() {
        return current.actions;
      },
    },
    update: (next) => {
      current = next;
      for (const listener of [...listeners]) listener();
    },
  };
}
