/*
 * Renders a button with the phones' status text, coloured through its tone attribute and with the
 * receipt as tooltip when there is one. A click opens the connection face of the phone panel. The
 * button hands its element to the panel state through `chip`, so that the panel's dismissal can
 * take it into account.
 */
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import { presentPhoneDelivery } from "./phone-delivery";
import type { PhonePanelState } from "./use-phone-panel";

type PhoneStatusChipProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly panel: Pick<PhonePanelState, "chip" | "showConnection">;
};

/** Shows beside the show's name whether the phones follow. */
export function PhoneStatusChip({ snapshot, panel }: PhoneStatusChipProps) {
  const { statusText, receipt, deliveryTone } = presentPhoneDelivery(snapshot);
  return (
    <button
      ref={panel.chip}
      type="button"
      id="phone-control-status"
      className="phone-status-chip"
      data-status={snapshot.phoneControl.status}
      data-tone={deliveryTone}
      aria-haspopup="dialog"
      title={receipt || statusText}
      onClick={panel.showConnection}
    >
      {statusText}
    </button>
  );
}
