/*
 * Builds the rows and handlers of the cue panel from one console moment. The timeline supplies the
 * loaded entries, their start index and the paging, while a jump goes to the options. If there is
 * no current cue, the model gets -1, which matches no entry.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import { dodazezevCopy } from "../../../../common/texts/dodazezev-copy";
import type { ConsoleMoment, PanelInput } from "../console-moment";
import { TIMELINE_PAGE_SIZE } from "./use-timeline";

export function cueInput({ snapshot, options, currentIndex, timeline }: ConsoleMoment): PanelInput<"cue"> {
  const { locale, localStatus, projection } = snapshot;
  const copy = dodazezevCopy(locale);
  const { earlierLines, laterLines } = showLifecycleCopy(locale);
  return {
    model: {
      active: timeline.current,
      copy: {
        ...getDozCopy(locale).projectionV1.operatorShell.cuePanel,
        loadEarlier: earlierLines,
        loadLater: laterLines,
      },
      currentIndex: currentIndex ?? -1,
      lowGlareMode: projection.operatorOptions.lowGlareMode,
      skipStage: projection.operatorOptions.skipStageDirections,
      timeline: timeline.entries,
      timelineStartIndex: timeline.offset,
      hasEarlierPage: timeline.hasEarlier,
      hasLaterPage: timeline.hasLater,
      loadingEarlierPage: timeline.loading && timeline.hasEarlier,
      loadingLaterPage: timeline.loading && timeline.hasLater,
      disabled: localStatus !== "ready",
    },
    actions: {
      formatRoleLabel: (text) => {
        // Stage directions and plain dialogue get translated labels, and so does an empty role.
        // Other text is taken as the role's name and shown unchanged.
        if (text === "stage_direction") return copy.stageDirection;
        return text === "dialogue" || text === "" ? copy.lineLabel : text;
      },
      formatCueText: ({ master }) => master,
      jumpTo: options.selectSequence,
      // Stops at the first cue: with an offset of 40 and a page of 100, it loads from 0 instead of
      // -60.
      onLoadEarlierPage: () => timeline.load(Math.max(0, timeline.offset - TIMELINE_PAGE_SIZE), true),
      onLoadLaterPage: () => timeline.load(timeline.offset + TIMELINE_PAGE_SIZE, true),
    },
  };
}
