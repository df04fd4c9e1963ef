import type { Shell } from "../../shell/contract";
import type { ShowState } from "./show-state";
import type { Stores } from "./stores";

/** What start-up hands to the rooms that make a service. */
export interface Program {
  readonly shell: Shell;
  readonly stores: Stores;
  readonly show: ShowState;
}
