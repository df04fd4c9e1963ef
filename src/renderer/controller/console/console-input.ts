/*
 * Gathers the input of the shared console from one moment: each panel's builder returns a model
 * with its actions, and the two are then regrouped by kind.
 */
import type { OperatorHostInput } from "@lanternquill/shared-ui/operator-console/operator-host";
import type { ConsoleMoment } from "./console-moment";
import { controlBarInput } from "./control-bar-input";
import { presentControlStates } from "./control-states";
import { cueInput } from "./cues/cue-panel-input";
import { headerInput } from "./header-input";
import { previewInput } from "./previews/preview-input";

/** Content and handlers of the whole shared console. */
export function consoleInput(moment: ConsoleMoment): OperatorHostInput {
  // The states are worked out once, and the header, preview and control bar share the result. The
  // cue panel needs only the moment.
  const states = presentControlStates(moment);
  const header = headerInput(moment, states);
  const cue = cueInput(moment);
  const preview = previewInput(moment, states);
  const controls = controlBarInput(moment, states);
  return {
    snapshot: {
      live: moment.isLive,
      lowGlare: moment.snapshot.projection.operatorOptions.lowGlareMode,
      shellTone: "",
      model: { header: header.model, cue: cue.model, preview: preview.model, controls: controls.model },
    },
    actions: {
      header: header.actions,
      cue: cue.actions,
      preview: preview.actions,
      controls: controls.actions,
    },
  };
}
