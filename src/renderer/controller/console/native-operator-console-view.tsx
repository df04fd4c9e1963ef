/*
 * Collects all that the shared console shows and passes it on in one direction: hooks read the
 * snapshot and bridge, `consoleInput` combines their results, and `useOperatorHost` makes the host
 * that `SharedOperatorConsole` takes. The live flag is worked out first, because it decides which
 * cue and blackout the timeline and previews get. Notices don't go through the host but are
 * rendered beside it.
 */
import { OperatorCopyProvider } from "@lanternquill/shared-ui/operator-console/copy/copy-provider";
import { PartBoundary } from "@lanternquill/shared-ui/operator-console/part-boundary";
import { SharedOperatorConsole } from "@lanternquill/shared-ui/operator-console/shared-operator-console";
import { useEffect, useEffectEvent, useState } from "react";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { useQlabSnapshot } from "../qlab/use-qlab-snapshot";
import { consoleInput } from "./console-input";
import { useCueJump } from "./cues/use-cue-jump";
import { useTimeline } from "./cues/use-timeline";
import { NativeConsoleNotices } from "./native-console-notices";
import type { NativeOperatorHostInput, NativeOperatorHostOptions } from "./native-operator-options";
import { OutputRecovery } from "./output-recovery";
import { usePhonePanel } from "./phones/use-phone-panel";
import { useConsolePreview } from "./previews/use-console-preview";
import { usePortablePreview } from "./previews/use-portable-preview";
import { QlabNotice } from "./qlab-notice";
import { ShowAnnouncements } from "./show-announcements";
import { useOperatorHost } from "./use-operator-host";

type NativeOperatorConsoleViewProps = NativeOperatorHostInput & {
  readonly options: NativeOperatorHostOptions;
};

/**
 * The shared operator console, filled with this program's data. It shows the page's preview cue and blackout until the
 * show is live, then those of the show.
 */
export function NativeOperatorConsoleView({ options, ...input }: NativeOperatorConsoleViewProps) {
  const { snapshot, selectedSurface } = input;
  const { locale, projection } = snapshot;
  const isLive = snapshot.phase === "live";
  // Timeline, portable preview and console input all take this one index, so they agree on the
  // current cue when the show goes live or ends.
  const currentIndex = isLive ? projection.cueContext.currentIndex : input.previewIndex;

  const qlab = useQlabSnapshot(options.bridge.qlab);
  // Until a QLab snapshot has arrived, QLab counts as not armed, so cue jumps aren't blocked.
  const isQlabArmed = qlab?.input.armed ?? false;
  // Kept apart from `isQlabArmed`, because the console input also receives the setter and can
  // change it while QLab stays armed.
  const [qlabControlActive, setQlabControlActive] = useState(false);
  // An effect event reads the latest `options` without depending on them. If the effect ran again
  // for new options, it would overwrite a `qlabControlActive` set in the meantime. A refusal is
  // cleared once QLab isn't armed, also on the first run.
  const followQlab = useEffectEvent(() => {
    setQlabControlActive(isQlabArmed);
    if (!isQlabArmed) options.failures.clearQlabRefusal();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when QLab takes or returns control of the cues
  useEffect(() => followQlab(), [isQlabArmed]);

  // A failed page keeps its offset, so the button in the notice below reads the same page again.
  // It doesn't pass `manual`, so whether the page follows the current cue stays as it was.
  const timeline = useTimeline(options.bridge, snapshot, currentIndex);
  // While QLab is armed, a search returns false before it reaches the bridge.
  const jump = useCueJump(options, snapshot, isQlabArmed);
  const isBlackout = isLive ? projection.blackoutActive : input.previewBlackout;
  const preview = useConsolePreview(options, snapshot, input.previewMode);
  const { settings } = preview;
  // Uses the settings returned by `useConsolePreview`, so it has to come after that hook.
  const portablePreview = usePortablePreview(options.bridge, {
    snapshot,
    settings,
    currentIndex,
    isBlackout,
  });
  const phonePanel = usePhonePanel(input);
  const host = useOperatorHost(
    consoleInput({
      ...input,
      options,
      isLive,
      currentIndex,
      isBlackout,
      qlab,
      isQlabArmed,
      isQlabConfigured: (qlab?.platformSupported && qlab.qlabConfigured) ?? false,
      qlabControlActive,
      setQlabControlActive,
      timeline,
      jump,
      preview,
      portablePreview,
      phonePanel,
    }),
  );

  return (
    <OperatorCopyProvider locale={locale} onLocaleChange={leaveLocale}>
      <SharedOperatorConsole
        host={host}
        notice={
          <div className="console-notices">
            <PartBoundary>
              <OutputRecovery snapshot={snapshot} options={options} />
            </PartBoundary>
            <PartBoundary>
              <ShowAnnouncements snapshot={snapshot} isConsoleShown={selectedSurface === "console"} />
            </PartBoundary>
            <NativeConsoleNotices active={selectedSurface === "console"} />
            <PartBoundary>
              <QlabNotice qlab={qlab} locale={locale} isLive={isLive} />
            </PartBoundary>
            {timeline.error !== null && (
              <p className="console-notices__failure" role="alert">
                {timeline.error}{" "}
                <button
                  type="button"
                  className="lnq-operator-button"
                  onClick={() => timeline.load(timeline.offset)}
                >
                  {dodazezevCopy(locale).tryAgain}
                </button>
              </p>
            )}
          </div>
        }
      />
    </OperatorCopyProvider>
  );
}

/** The console has no choice of language. It is on the show library. */
function leaveLocale(): void {}
