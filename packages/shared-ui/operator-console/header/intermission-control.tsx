/*
 * Renders a button that starts an intermission or, while one is running, opens a pop-over with the
 * countdown and the buttons to extend or end it. The host owns the intermission and passes its end
 * time and callbacks; this component keeps only a clock and whether the pop-over was asked for.
 * The end time and the clock together yield `active` and `countdown`, and `active` in turn keeps
 * the clock ticking. The pop-over needs the request, a running intermission and an active surface
 * at once, so the host may report the end time before or after its start callback resolves.
 */
import { presentProjectionOperatorIntermission } from "@lanternquill/projection-core/operator/intermission";
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import type { OperatorIntermission, OperatorShellHeaderModel } from "../console-records";
import { FloatingPanel } from "../floating-panel";
import { SHORTCUT_PASS } from "../pointer-focus";
import { useDismissal } from "../use-dismissal";

type IntermissionControlProps = {
  /**
   * `onStart` and `onEnd` are awaited, and their result decides whether the pop-over opens or
   * closes. The result of `onExtend` is ignored.
   */
  readonly intermission: OperatorIntermission;
  readonly copy: OperatorShellHeaderModel["copy"]["intermission"];
  /**
   * While this is false, the pop-over isn't rendered and a request to open it is dropped.
   */
  readonly surfaceActive: boolean;
};

/** Button that starts an intermission, with a countdown in a pop-over. */
export function IntermissionControl({ intermission, copy, surfaceActive }: IntermissionControlProps) {
  const { until, disabled: state } = intermission;
  // Contains both the button and the pop-over. The top layer changes where the panel is painted,
  // but it stays a descendant of this element in the DOM.
  const area = useRef<HTMLDivElement>(null);
  const entry = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Stands still while no intermission is active, so it can be hours old when one begins.
  const [now, setNow] = useState(Date.now);
  const { active, countdown } = presentProjectionOperatorIntermission({ showLive: true, until, now });

  // A layout effect, so the clock is corrected before the browser paints. Example: mounted at
  // 19:00, with an intermission from 20:15 to 20:30. The old clock would be 90 minutes from the
  // end instead of 15.
  useLayoutEffect(() => {
    if (!active) return;
    const readClock = () => setNow(Date.now());
    readClock();
    const timer = setInterval(readClock, 1000);
    return () => {
      clearInterval(timer);
      // Runs when the intermission stops being active. If the request stayed set, the next
      // intermission would open the pop-over by itself. A new end time doesn't close it as long as
      // `active` stays true.
      setIsOpen(false);
    };
  }, [active]);

  // Closes the pop-over, even if the intermission only starts after the operator has left the console.
  useEffect(() => {
    // Hiding the panel in the markup isn't enough, because it would reappear when the operator
    // returns. `isOpen` is a dependency because `start` may set it after `surfaceActive` has
    // already become false.
    if (!surfaceActive && isOpen) setIsOpen(false);
  }, [surfaceActive, isOpen]);

  useDismissal(isOpen, area, () => setIsOpen(false));
  useEffect(() => {
    if (!isOpen) return;
    const close = () => setIsOpen(false);
    window.addEventListener("resize", close);
    return () => window.removeEventListener("resize", close);
  }, [isOpen]);

  const start = async () => {
    // If the host reports that nothing was started, the clock and the pop-over stay as they are.
    if (!(await intermission.onStart())) return;
    // Update the clock now, so that the countdown appears as soon as the host reports the end time.
    setNow(Date.now());
    // Only records the request. If the end time hasn't arrived yet, the panel appears once
    // `active` becomes true; until then the effect above has no cleanup that could reset this.
    setIsOpen(true);
  };
  // Closes only once the host confirms the end. Otherwise the countdown stays open and the
  // operator can press the button again.
  const end = async () => {
    if (await intermission.onEnd()) setIsOpen(false);
  };

  // Attributes to spread onto a button that the host has blocked, with the reason as its tooltip.
  // A null `reasonKey` becomes undefined, so that React leaves the data attribute out.
  const blocked = state.disabled
    ? { disabled: true, title: state.reason, "data-disabled-reason": state.reasonKey ?? undefined }
    : {};
  // The entry button is blocked only while it would start an intermission. During a running one it
  // still opens the countdown, where the blocked state applies to the extend and end buttons
  // instead.
  return (
    <div ref={area} className="lnq-operator-intermission">
      <button
        ref={entry}
        type="button"
        className={`lnq-operator-button${active ? " lnq-operator-intermission__entry--active" : ""}`}
        aria-expanded={isOpen}
        aria-haspopup="dialog"
        onClick={active ? () => setIsOpen(true) : start}
        {...(active ? {} : blocked)}
      >
        {copy.buttonLabel}
      </button>
      {isOpen && active && surfaceActive && (
        <FloatingPanel
          anchor={entry}
          className="lnq-operator-intermission__panel"
          role="dialog"
          aria-label={copy.title}
          {...SHORTCUT_PASS}
        >
          <h2 className="lnq-operator-panel-heading">{copy.title}</h2>
          <p className="lnq-operator-intermission__countdown">{countdown}</p>
          <div className="lnq-operator-intermission__actions">
            <button
              type="button"
              className="lnq-operator-button"
              onClick={() => void intermission.onExtend()}
              {...blocked}
            >
              {copy.extend}
            </button>
            <button
              type="button"
              className="lnq-operator-button lnq-operator-button--amber"
              onClick={end}
              {...blocked}
            >
              {copy.end}
            </button>
          </div>
        </FloatingPanel>
      )}
    </div>
  );
}
