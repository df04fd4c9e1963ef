/*
 * Draws a phone around the given content, at the fixed size for its orientation. It doesn't scale
 * itself; a surrounding grid can do that. Only the vertical phone has a notch, and the content
 * sits in its own boundary within the frame.
 */
import type { ReactNode } from "react";
import type { OperatorPhoneOrientation } from "../console-records";
import { customProperties } from "../custom-properties";
import { PartBoundary } from "../part-boundary";
import { PHONE_SIZE } from "./phone-grid-size";

type OperatorPhoneFrameProps = {
  readonly orientation: OperatorPhoneOrientation;
  /** Content of the phone's screen. */
  readonly children: ReactNode;
};

export function OperatorPhoneFrame({ orientation, children }: OperatorPhoneFrameProps) {
  // In px, and handed to the style sheet as custom properties.
  const { width, height } = PHONE_SIZE[orientation];
  return (
    <div
      className="lnq-operator-phone"
      data-orientation={orientation}
      style={customProperties({ "--phone-width": `${width}px`, "--phone-height": `${height}px` })}
    >
      <div className="lnq-operator-phone__frame">
        {orientation === "vertical" && <div className="lnq-operator-phone__notch" aria-hidden="true" />}
        <div className="lnq-operator-phone__content" data-slot="phone-content">
          <PartBoundary>{children}</PartBoundary>
        </div>
      </div>
    </div>
  );
}
