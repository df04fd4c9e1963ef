/*
 * Watches the snapshot for open outputs that came back black and offers one button for all of
 * them. It disappears by itself once no output in the snapshot is in that state.
 */
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { outputName } from "../outputs/output-name";
import type { NativeOperatorHostOptions } from "./native-operator-options";

type OutputRecoveryProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly options: Pick<NativeOperatorHostOptions, "bridge" | "runOutputAction">;
};

/** Button that restores the picture of outputs that restarted black. */
export function OutputRecovery({ snapshot, options }: OutputRecoveryProps) {
  const { locale, localStatus, projection } = snapshot;
  const reopened = projection.outputs.filter(
    ({ open, recovery }) => open && recovery === "output_reopened_black",
  );
  if (reopened.length === 0) return null;

  const copy = dodazezevCopy(locale);
  // The names appear only in the label, such as two outputs joined by a comma. The action itself
  // carries no output id.
  const names = reopened.map(({ outputId }) => outputName(outputId, locale));
  // Until the local status is "ready" the button stays visible but disabled, and its tooltip
  // switches to the calibration hint.
  const isReady = localStatus === "ready";
  return (
    <button
      type="button"
      id="projection-recovery-reactivate"
      className="lnq-operator-button lnq-operator-button--amber"
      disabled={!isReady}
      title={isReady ? copy.recoveryBlack : copy.calibrationHint}
      onClick={() =>
        void options.runOutputAction(
          () => options.bridge.applyOperatorAction({ type: "reactivate" }),
          "reactivate",
        )
      }
    >
      {copy.reactivate} · {names.join(", ")}
    </button>
  );
}
