import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ContentUpdateNotice } from "../../show/services/phone-texts";
import type { ConnectedControlClient } from "../client/connected-control-client";

export interface ControlSessionOptions {
  readonly auth: {
    /** Null when nobody is signed in. */
    getValidIdToken(forceRefresh?: boolean): Promise<string | null>;
  };
  /** The cloud does not take the account any more, which itself may not know it yet. */
  readonly onAccountRefused?: () => void;
  readonly client: Pick<
    ConnectedControlClient,
    "acquireLease" | "renewLease" | "activate" | "release" | "publish" | "stream"
  >;
  /** Names this run of the program to the cloud. */
  readonly deviceId: string;
  readonly getProjectionState: () => ProjectionV1State;
  /** Of a cue of the active show. */
  readonly getLineId: (index: number) => string | null;
  /** Called in the middle of whatever the session does. It may call back, even to end the connection. */
  readonly onChanged: () => void;
  /** The cloud has newer texts of the show. Nothing waits for them. */
  readonly onContentUpdate?: (update: ContentUpdateNotice) => unknown;
  /** In ms since 1970. */
  readonly now?: () => number;
  readonly random?: () => number;
  readonly renewalDelayMs?: () => number;
  readonly streamRetryDelayMs?: () => number;
}

const RENEWAL_DELAY_MS = 33_000;
const STREAM_RETRY_DELAY_MS = 2500;

export function withDefaults(options: ControlSessionOptions): Required<ControlSessionOptions> {
  return {
    now: () => Date.now(),
    random: Math.random,
    onAccountRefused: () => undefined,
    onContentUpdate: () => undefined,
    renewalDelayMs: () => RENEWAL_DELAY_MS,
    streamRetryDelayMs: () => STREAM_RETRY_DELAY_MS,
    ...options,
  };
}
