/*
 * Turns the flat model and handlers of the header into the slots of `OperatorConsoleHeader`. The
 * title, version and detail form the identity, while the intermission control, the live toggle and
 * the viewer count join the caller's own actions. It keeps no state: a press on the toggle goes to
 * `onToggleLive`, and the display follows when new props arrive.
 */
import type { OperatorShellHeaderActions, OperatorShellHeaderModel } from "../console-records";
import { IntermissionControl } from "./intermission-control";
import { LiveToggle } from "./live-toggle";
import { OperatorConsoleHeader } from "./operator-console-header";

export type OperatorShellHeaderProps = OperatorShellHeaderModel & OperatorShellHeaderActions;

/**
 * Id of the `h1` below. Ids must be unique in a document, so a page can hold only one of these
 * headers at a time.
 */
export const CONSOLE_TITLE_ID = "operator-console-title";

export function OperatorShellHeader({
  copy,
  identityLabel = "DOZ",
  dozVersion,
  identityDetail,
  navigationActions,
  supplementalActions,
  showLive,
  controlStatus,
  liveDisabled,
  endShowAttention = false,
  viewerCount,
  surfaceActive = true,
  intermission,
  onToggleLive,
}: OperatorShellHeaderProps) {
  // The toggle's flags can't contradict each other: with `showLive` true, a `controlStatus` of
  // "connecting" is ignored, and attention is asked for only during a show. Ending the show also
  // unmounts the intermission control, and its local state goes with it.
  return (
    <OperatorConsoleHeader
      navigation={navigationActions}
      identity={
        <>
          <div className="lnq-operator-console-header__program">
            <h1 id={CONSOLE_TITLE_ID} className="lnq-operator-console-header__title">
              {identityLabel} <span>{copy.operatorLabel}</span>
            </h1>
            <span className="lnq-operator-console-header__version">{dozVersion}</span>
          </div>
          {identityDetail && <div className="lnq-operator-console-header__detail">{identityDetail}</div>}
        </>
      }
      actions={
        <>
          {supplementalActions}
          {showLive && intermission && (
            <IntermissionControl
              intermission={intermission}
              copy={copy.intermission}
              surfaceActive={surfaceActive}
            />
          )}
          <LiveToggle
            copy={copy}
            showLive={showLive}
            isConnecting={!showLive && controlStatus === "connecting"}
            needsAttention={showLive && endShowAttention}
            state={liveDisabled}
            onToggle={onToggleLive}
          />
          <span className="lnq-operator-console-header__viewers">
            {copy.viewersLabel} <strong>{viewerCount}</strong>
          </span>
        </>
      }
    />
  );
}
