/** "muted" means off or closed. */
export type ProjectionOperatorTone = "ready" | "warning" | "muted" | "danger";

/**
 * `acknowledged` is true only for the state "connected". `state` is passed through unchanged, even
 * if it is not a known one.
 */
export type ProjectionOperatorConnectionPresentation = {
  readonly state: string;
  readonly tone: ProjectionOperatorTone;
  readonly acknowledged: boolean;
};

export type ProjectionPhoneResyncStatus = "none" | "needed" | "blocked" | "publishing" | "failed";

export type ProjectionPhoneDeliveryInput = {
  readonly status: string;
  readonly viewerCount: number;
  readonly localLive: boolean;
  readonly localBlackout: boolean;
  /** Last state that the control channel has confirmed. Null if there is none yet. */
  readonly cloudLive: boolean | null;
  /**
   * Null never equals a boolean, so a value not yet confirmed counts as unacknowledged.
   */
  readonly cloudBlackout: boolean | null;
  readonly resyncStatus: ProjectionPhoneResyncStatus;
};

export type ProjectionPhoneDeliveryPresentation = {
  readonly connection: ProjectionOperatorConnectionPresentation;
  readonly deliveryTone: ProjectionOperatorTone;
  readonly viewerCount: number;
  readonly liveAcknowledged: boolean;
  readonly blackoutAcknowledged: boolean;
  /**
   * True for every resync status except "none" while connected, including "blocked" and
   * "publishing", which the operator can see but not act on.
   */
  readonly resyncVisible: boolean;
  readonly resyncActionable: boolean;
  /**
   * Depends on the resync status alone, so it stays true without a connection, when
   * `resyncVisible` is false.
   */
  readonly cloudAhead: boolean;
};

/**
 * Unknown states fall through to "danger", so a new status such as "replaced" or "degraded" is
 * prominent until it gets its own case.
 */
function connectionTone(state: string): ProjectionOperatorTone {
  switch (state) {
    case "connected":
      return "ready";
    case "connecting":
      return "warning";
    case "disconnected":
      return "muted";
    default:
      return "danger";
  }
}

export function presentProjectionOperatorConnection(state: string): ProjectionOperatorConnectionPresentation {
  return { state, tone: connectionTone(state), acknowledged: state === "connected" };
}

export function presentProjectionPhoneDelivery(
  input: ProjectionPhoneDeliveryInput,
): ProjectionPhoneDeliveryPresentation {
  const { resyncStatus } = input;
  const connection = presentProjectionOperatorConnection(input.status);
  const connected = connection.acknowledged;
  const liveAcknowledged = connected && input.cloudLive === input.localLive;
  const blackoutAcknowledged = connected && input.cloudBlackout === input.localBlackout;

  // The order sets the priority. A missing connection outranks the resync status, so
  // "disconnected" with "blocked" is "muted", not "danger". A failed or blocked resync then
  // outranks unconfirmed values, which only warn.
  let deliveryTone: ProjectionOperatorTone = "ready";
  if (!connected) deliveryTone = connection.tone;
  else if (resyncStatus === "failed" || resyncStatus === "blocked") deliveryTone = "danger";
  else if (resyncStatus !== "none" || !liveAcknowledged || !blackoutAcknowledged) deliveryTone = "warning";

  return {
    connection,
    deliveryTone,
    viewerCount: Number.isSafeInteger(input.viewerCount) ? Math.max(0, input.viewerCount) : 0,
    liveAcknowledged,
    blackoutAcknowledged,
    resyncVisible: connected && resyncStatus !== "none",
    resyncActionable: connected && (resyncStatus === "needed" || resyncStatus === "failed"),
    cloudAhead: resyncStatus === "blocked",
  };
}
