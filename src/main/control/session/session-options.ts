import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import { uptimeMs } from "../../packages/cache/steady-clock";
import type { ContentUpdateNotice } from "../../show/services/phone-script";
import type { ConnectedControlClient } from "../client/connected-control-client";
import type { LedPhones } from "./phone-lead";

export interface ControlSessionOptions {
  readonly auth: {
    /** Null when nobody is signed in. */
    getValidIdToken(forceRefresh?: boolean): Promise<string | null>;
  };
  /** Called when the cloud refuses the account. The account may still look signed in. */
  readonly onAccountRefused?: () => void;
  readonly client: Pick<
    ConnectedControlClient,
    "acquireLease" | "renewLease" | "activate" | "release" | "publish" | "stream"
  >;
  /** Identifies this run of the program to the cloud. */
  readonly deviceId: string;
  readonly getProjectionState: () => ProjectionV1State;
  /** Id of the script line of a cue in the active show. */
  readonly getLineId: (index: number) => string | null;
  /** Called synchronously on every change. It may call back into the session, even to disconnect. */
  readonly onChanged: () => void;
  /** Called when the cloud has a newer revision of the script. The result is not awaited. */
  readonly onContentUpdate?: (update: ContentUpdateNotice) => unknown;
  /** Called when the phones are connected, but have refused the script on the stage. */
  readonly onScriptRefused?: () => void;
  /** Phones that an earlier run of the program led and couldn't release, for example in a crash. */
  readonly unreleasedPhones?: LedPhones | null;
  /** In ms since 1970. */
  readonly now?: () => number;
  /** Time since any moment, in ms. Nobody can set this clock, and it doesn't stop during sleep. */
  readonly uptime?: () => number;
  readonly random?: () => number;
  readonly renewalDelayMs?: () => number;
  readonly streamRetryDelayMs?: () => number;
}

const RENEWAL_DELAY_MS = 33_000;
const STREAM_RETRY_DELAY_MS = 2500;

export function withDefaults(options: ControlSessionOptions): Required<ControlSessionOptions> {
  return {
    now: () => Date.now(),
    uptime: options.now ?? uptimeMs,
    random: Math.random,
    onAccountRefused: () => undefined,
    onContentUpdate: () => undefined,
    onScriptRefused: () => undefined,
    unreleasedPhones: null,
    renewalDelayMs: () => RENEWAL_DELAY_MS,
    streamRetryDelayMs: () => STREAM_RETRY_DELAY_MS,
    ...options,
  };
}
