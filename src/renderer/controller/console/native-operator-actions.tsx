/*
 * Renders the phone panel, the subtitle update notice and the button to the projector settings as
 * neighbours in the header. The same snapshot and options go to both panels, while the phone
 * panel's state comes from the caller. The settings button works only while a package is open.
 */
import { PartBoundary } from "@lanternquill/shared-ui/operator-console/part-boundary";
import { SubtitleUpdateNotice } from "@lanternquill/shared-ui/operator-console/subtitle-update/subtitle-update-notice";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import type { NativeOperatorHostOptions } from "./native-operator-options";
import { PhonePanel } from "./phones/phone-panel";
import type { PhonePanelProps, PhonePanelState } from "./phones/use-phone-panel";
import { useSubtitleUpdate } from "./use-subtitle-update";

type NativeOperatorActionsProps = PhonePanelProps & {
  readonly phonePanel: PhonePanelState;
  readonly options: Pick<NativeOperatorHostOptions, "selectSurface">;
  readonly surfaceActive: boolean;
};

/** Buttons beside Go Live in the console's header. */
export function NativeOperatorActions({
  snapshot,
  options,
  phonePanel,
  surfaceActive,
}: NativeOperatorActionsProps) {
  const copy = dodazezevCopy(snapshot.locale);
  // Without a package the settings button is disabled, and its tooltip gives the reason. With one,
  // the tooltip is left out.
  const hasShow = snapshot.package !== null;
  return (
    <>
      <PartBoundary>
        <PhonePanel snapshot={snapshot} options={options} panel={phonePanel} />
      </PartBoundary>
      <PartBoundary>
        <SubtitleUpdates snapshot={snapshot} options={options} surfaceActive={surfaceActive} />
      </PartBoundary>
      <button
        type="button"
        id="nav-setup"
        className="lnq-operator-button"
        disabled={!hasShow}
        title={hasShow ? undefined : copy.noPackageHint}
        onClick={() => options.selectSurface("settings")}
      >
        {copy.projectorSettings}
      </button>
    </>
  );
}

/**
 * A component of its own, so that the hook runs inside the `PartBoundary` above and its state
 * changes redraw this part without the neighbouring buttons.
 */
function SubtitleUpdates({
  snapshot,
  options,
  surfaceActive,
}: Pick<NativeOperatorActionsProps, "snapshot" | "options" | "surfaceActive">) {
  const update = useSubtitleUpdate(options.bridge, snapshot);
  return <SubtitleUpdateNotice update={update} surfaceActive={surfaceActive} />;
}
