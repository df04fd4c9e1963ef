import { useEffect, useRef } from "react";
import type { OperatorControlState, OperatorShellHeaderModel } from "../console-records";

type LiveToggleProps = {
  readonly copy: OperatorShellHeaderModel["copy"];
  readonly showLive: boolean;
  readonly isConnecting: boolean;
  readonly needsAttention: boolean;
  readonly state: OperatorControlState;
  readonly onToggle: () => void;
};

/** Button that starts and ends the show. A double click must not end the show that its first click has started. */
export function LiveToggle({
  copy,
  showLive,
  isConnecting,
  needsAttention,
  state,
  onToggle,
}: LiveToggleProps) {
  const button = useRef<HTMLButtonElement>(null);

  // The button now does the opposite, so remove the focus. A key that is meant for the show must not press it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the show goes live or ends
  useEffect(() => button.current?.blur(), [showLive]);

  const label = showLive ? copy.endShow : isConnecting ? copy.statusConnecting : copy.goLive;
  const tone = showLive ? "live" : isConnecting ? "connecting" : "ready";
  return (
    <button
      ref={button}
      type="button"
      className={`lnq-operator-live-toggle lnq-operator-live-toggle--${tone}${needsAttention ? " doz-end-show-attention" : ""}`}
      disabled={state.disabled}
      title={state.reason}
      data-disabled-reason={state.reasonKey ?? undefined}
      aria-busy={isConnecting}
      onKeyDown={(event) => {
        // Space triggers a blackout, even if a screen reader has moved the focus here. Only Enter ends the show.
        if (showLive && event.key === " ") event.preventDefault();
      }}
      onClick={(event) => {
        if (event.detail <= 1) onToggle();
      }}
    >
      {isConnecting && <span className="lnq-operator-live-toggle__spinner" aria-hidden="true" />}
      {label}
    </button>
  );
}
