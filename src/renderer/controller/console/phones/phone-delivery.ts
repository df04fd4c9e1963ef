/*
 * Turns a snapshot into the texts and flags that describe how far the phones follow the show. The
 * shared presentation works out the flags from the phone control state and the local live and
 * blackout state. On top of that come a status text, chosen by connection status, and a receipt,
 * chosen by resync status. It is a plain function of the snapshot, so callers that pass the same
 * snapshot show the same state.
 */
import {
  type ProjectionPhoneDeliveryPresentation,
  presentProjectionPhoneDelivery,
} from "@lanternquill/projection-core/operator/presentation";
import { colon } from "@lanternquill/texts/colon";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";

export type PhoneDelivery = ProjectionPhoneDeliveryPresentation & {
  readonly statusText: string;
  /** Position that the phones have confirmed. Empty while they can't be reached. */
  readonly receipt: string;
};

export function presentPhoneDelivery(snapshot: DodazezevSnapshot): PhoneDelivery {
  const { locale, phase, phoneControl, projection, cloudPackages } = snapshot;
  const copy = dodazezevCopy(locale);
  const { status, resyncStatus, cloudAckIndex } = phoneControl;
  // The overrides must follow the spread, otherwise the raw "offline" status would replace
  // "degraded" again.
  const delivery = presentProjectionPhoneDelivery({
    ...phoneControl,
    status: status === "offline" ? "degraded" : status,
    localLive: phase === "live",
    localBlackout: projection.blackoutActive,
  });

  // Outdated content outranks the other messages of a connected phone, and it also suppresses the
  // receipt below.
  const isOutdated = cloudPackages.contentUpdate?.reasonKey === "required_by_phones";
  const connected = () => {
    if (isOutdated) return copy.phoneOutdated;
    // The phones are ahead, and wait until the operator reaches their cue.
    return resyncStatus === "blocked" && phase === "live" ? copy.phoneAhead : copy.phoneConnected;
  };
  const statusText = {
    connecting: copy.phoneConnecting,
    connected: connected(),
    offline: isPasswordMissing(snapshot) ? copy.dozPasswordRequired : copy.phoneOffline,
    replaced: copy.phoneReplaced,
    disconnected: copy.phoneDisconnected,
  }[status];
  // The cue index counts from zero and is shown from one: index 11 reads as 12, and null as a
  // dash. An unacknowledged blackout state adds the resync hint between the live text and the cue.
  const receipt = {
    publishing: copy.resyncPublishing,
    blocked: copy.resyncCloudAhead,
    needed: copy.resyncNeeded,
    failed: copy.resyncNeeded,
    none: [
      delivery.liveAcknowledged ? copy.viewerLiveAcknowledged : copy.viewerLivePending,
      ...(delivery.blackoutAcknowledged ? [] : [copy.resyncNeeded]),
      `${copy.cloudAck}${colon(locale)} ${cloudAckIndex === null ? "—" : cloudAckIndex + 1}`,
    ].join(" · "),
  }[resyncStatus];
  // The empty string matters to callers, which write `receipt || statusText` and so fall back to
  // the status text.
  const isReceiptKnown = delivery.connection.acknowledged && !isOutdated;
  return { ...delivery, statusText, receipt: isReceiptKnown ? receipt : "" };
}

/** The program no longer tries to connect the phones, for example because their lease has expired. */
function isPasswordMissing({ cloudStatus, reconnectsPhones, phoneControl }: DodazezevSnapshot): boolean {
  // All three conditions are needed. While the program still reconnects by itself, or the cloud
  // isn't connected, the ordinary offline text is shown instead of a request for the password.
  return cloudStatus === "connected" && phoneControl.requiresUnlock && !reconnectsPhones;
}
