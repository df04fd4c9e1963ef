/*
 * Renders the entry button and, while a face is selected, a floating panel with either the
 * audience links or the phone connection. Which face is open is not kept here but comes in through
 * `panel`, which the status chip uses too. Buttons and dismissal change that state through the
 * callbacks in `panel`, and the next render shows the result.
 */
import { FloatingPanel } from "@lanternquill/shared-ui/operator-console/floating-panel";
import { PartBoundary } from "@lanternquill/shared-ui/operator-console/part-boundary";
import { useDismissal } from "@lanternquill/shared-ui/operator-console/use-dismissal";
import { useRef } from "react";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import { AudienceLinks } from "./audience-links";
import { PhoneConnection } from "./phone-connection";
import { presentPhoneDelivery } from "./phone-delivery";
import type { PhonePanelProps, PhonePanelState } from "./use-phone-panel";

/** Button and panel for this station's connection to the audience's phones. */
export function PhonePanel({ panel, ...props }: PhonePanelProps & { readonly panel: PhonePanelState }) {
  const { snapshot } = props;
  const { face, close, toggleLinks } = panel;
  // The wrapper marks the panel's own area for dismissal, while `entry` is the element that the
  // floating panel is anchored to.
  const area = useRef<HTMLDivElement>(null);
  const entry = useRef<HTMLButtonElement>(null);
  const copy = dodazezevCopy(snapshot.locale);
  // For the connection, the title is the same status text that the chip shows, so the heading
  // changes with the snapshot while the panel is open.
  const title = face === "connection" ? presentPhoneDelivery(snapshot).statusText : copy.cloudDelivery;
  // The chip is passed separately because it lies outside `area`.
  useDismissal(face !== null, area, close, panel.chip);

  return (
    <div ref={area} id="phone-delivery-toggle">
      <button
        ref={entry}
        type="button"
        id="phone-panel-entry"
        className="lnq-operator-button"
        aria-haspopup="dialog"
        aria-expanded={face !== null}
        onClick={toggleLinks}
      >
        {copy.phoneDelivery}
      </button>
      {face !== null && (
        <FloatingPanel anchor={entry} className="phone-panel" role="dialog" aria-label={title}>
          <button
            type="button"
            id="phone-panel-close"
            className="phone-panel__close"
            aria-label={copy.closeAudiencePanel}
            title={copy.closeAudiencePanel}
            onClick={close}
          >
            ×
          </button>
          <h2>{title}</h2>
          <PartBoundary>
            {face === "links" ? <AudienceLinks {...props} /> : <PhoneConnection {...props} />}
          </PartBoundary>
        </FloatingPanel>
      )}
    </div>
  );
}
