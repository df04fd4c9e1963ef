/*
 * Shows the number of viewers, one line about delivery, and the buttons that connect, disconnect
 * or resync the phones. It keeps no state: texts, tone and button visibility are derived from the
 * snapshot on every render, and a pressed button becomes visible here through a later snapshot.
 */
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { isPhoneControlRecoveryDisabled } from "../../../../common/texts/phone-control-copy";
import { presentPhoneDelivery } from "./phone-delivery";
import type { PhonePanelProps } from "./use-phone-panel";

/** State of the connection to the phones, with the button that restores it. */
export function PhoneConnection({ snapshot, options: { bridge, runPhoneAction } }: PhonePanelProps) {
  const copy = dodazezevCopy(snapshot.locale);
  const { status } = snapshot.phoneControl;
  // `resyncVisible` decides whether the button is there at all, `resyncActionable` whether it can
  // be pressed. When it is visible but not actionable, its title gives the reason.
  const { viewerCount, statusText, receipt, deliveryTone, resyncVisible, resyncActionable } =
    presentPhoneDelivery(snapshot);
  // The lock disables connecting and resyncing, but not disconnecting. Its reason takes precedence
  // over the resync hint in the title.
  const isLocked = isPhoneControlRecoveryDisabled(snapshot);
  const lockReason = isLocked ? copy.phoneOffline : undefined;
  // An attempt in progress counts as connected, so the connect button is gone while it runs. An
  // "offline" connection gets both the reconnect and the disconnect button, a "disconnected" one
  // just the connect button.
  const isConnected = status === "connected" || status === "connecting";
  return (
    <>
      <p>
        {copy.viewersLabel} {viewerCount}
      </p>
      <p id="phone-panel-detail" className="phone-panel__detail" data-tone={deliveryTone}>
        {receipt || statusText}
      </p>
      <div className="phone-panel__buttons">
        {!isConnected && (
          <button
            type="button"
            id="connect-phones"
            className="lnq-operator-button lnq-operator-button--primary"
            disabled={isLocked}
            title={lockReason}
            onClick={() => void runPhoneAction(() => bridge.connectPhoneControl(), "connect")}
          >
            {status === "offline" ? copy.reconnectPhones : copy.connectPhones}
          </button>
        )}
        {status !== "disconnected" && (
          <button
            type="button"
            id="disconnect-phones"
            className="lnq-operator-button"
            onClick={() => void runPhoneAction(() => bridge.disconnectPhoneControl(), "disconnect")}
          >
            {copy.disconnectPhones}
          </button>
        )}
        {resyncVisible && (
          <button
            type="button"
            id="resync-phones"
            className="lnq-operator-button lnq-operator-button--amber"
            disabled={isLocked || !resyncActionable}
            title={lockReason ?? (resyncActionable ? undefined : copy.resyncNeeded)}
            onClick={() => void runPhoneAction(() => bridge.resyncPhoneControl(), "resync")}
          >
            {copy.resyncPhones}
          </button>
        )}
      </div>
    </>
  );
}
