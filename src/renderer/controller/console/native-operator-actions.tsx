import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import type { NativeOperatorHostOptions } from "./native-operator-options";
import { PhonePanel } from "./phone-panel";
import type { PhonePanelProps, PhonePanelState } from "./use-phone-panel";

type NativeOperatorActionsProps = PhonePanelProps & {
  readonly phonePanel: PhonePanelState;
  readonly options: Pick<NativeOperatorHostOptions, "selectSurface">;
};

/** What the console's header offers beside Go Live. */
export function NativeOperatorActions({ snapshot, options, phonePanel }: NativeOperatorActionsProps) {
  const copy = dodazezevCopy(snapshot.locale);
  const hasShow = snapshot.package !== null;
  return (
    <>
      <PhonePanel snapshot={snapshot} options={options} panel={phonePanel} />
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
