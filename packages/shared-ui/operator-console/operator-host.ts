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

/** Everything that the console displays. */
export type OperatorConsoleSnapshot = {
  readonly live: boolean;
  readonly lowGlare: boolean;
  /** Class name that sets the console's background colour. */
  readonly shellTone: string;
  readonly model: {
    readonly header: OperatorShellHeaderModel;
    readonly cue: OperatorCuePanelModel;
    readonly preview: OperatorPreviewPanelModel;
    readonly controls: OperatorControlBarModel;
  };
};

/** Handlers for everything that the operator can do in the console. */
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
  /** Replaced with every update, so read it each time instead of storing it. */
  readonly actions: OperatorConsoleActions;
};

export type OperatorHostStore = {
  readonly host: OperatorHost;
  readonly update: (next: OperatorHostInput) => void;
};

/** Stores the host's latest data and notifies the console of changes. */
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
