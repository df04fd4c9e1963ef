import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevCopy } from "../../copy/dodazezev-copy";
import type { NativeOperatorHostOptions } from "./native-operator-host";

type NativeOperatorActionsProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly options: Pick<NativeOperatorHostOptions, "selectSurface">;
};

/** What the console's header offers beside Go Live. */
export function NativeOperatorActions({ snapshot, options }: NativeOperatorActionsProps) {
  const copy = dodazezevCopy(snapshot.locale);
  const hasShow = snapshot.package !== null;
  return (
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
  );
}
