/*
 * Shows a button that opens and closes a panel whose content the host renders. The panel is
 * mounted at the first opening and merely hidden after that, until the operator setting for QLab
 * control is turned off. At that point the content is unmounted and the host is told that control
 * has ended.
 */
import { useEffect, useEffectEvent, useId, useState } from "react";
import type { OperatorControlBarActions, OperatorControlBarModel } from "../console-records";
import type { OperatorAuxiliaryCopy } from "../copy/auxiliary-copy";
import { QlabIcon } from "./qlab-icon";

type QlabControlProps = Pick<OperatorControlBarModel, "control" | "showQlabControl"> &
  Pick<OperatorControlBarActions, "renderQlabControl" | "setQlabControlActive"> & {
    readonly copy: OperatorAuxiliaryCopy;
  };

/** Button that opens the host's QLab panel. */
export function QlabControl({
  control,
  showQlabControl,
  renderQlabControl,
  setQlabControlActive,
  copy,
}: QlabControlProps) {
  const panelId = useId();
  // After the first opening, the panel is only hidden, so that it keeps its state.
  const [panel, setPanel] = useState<"absent" | "open" | "hidden">("absent");

  const { qlabControlEnabled } = control.operatorSettings;
  // An effect event, so that the effect depends on the setting alone and not on the identity of
  // the host's callback.
  const release = useEffectEvent(() => {
    setPanel("absent");
    setQlabControlActive(false);
  });
  // Also runs after mounting, so a console that starts with the setting off reports false to the
  // host once.
  useEffect(() => {
    if (!qlabControlEnabled) release();
  }, [qlabControlEnabled]);

  // Has to stay below the hooks, which must run in the same order on every render.
  if (!showQlabControl) return null;
  return (
    <div className="lnq-operator-qlab">
      <button
        type="button"
        className="lnq-operator-button lnq-operator-qlab__pill"
        aria-label={copy.qlabOpenControl}
        aria-expanded={panel === "open"}
        aria-controls={panelId}
        title={copy.qlabEnabledHint}
        onClick={() => setPanel(panel === "open" ? "hidden" : "open")}
      >
        <QlabIcon active />
        <span>{copy.qlabEnabled}</span>
        <small>{copy.beta}</small>
      </button>
      <div id={panelId} className="lnq-operator-qlab__panel" hidden={panel !== "open"}>
        {panel !== "absent" && renderQlabControl()}
      </div>
    </div>
  );
}
