import type { Shell } from "../../shell/contract";
import type { ShowState } from "./show-state";
import type { Stores } from "./stores";

/** Passed to every function that creates a service. */
export interface Program {
  readonly shell: Shell;
  readonly stores: Stores;
  readonly show: ShowState;
}
