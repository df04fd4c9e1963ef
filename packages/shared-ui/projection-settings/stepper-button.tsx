import { type ReactNode, useEffect, useLayoutEffect, useRef } from "react";

/** After this time, a press counts as held and repeats its step. */
const HOLD_DELAY_MS = 420;
const STEP_INTERVAL_MS = 110;

type ProjectionSettingsStepperButtonProps = {
  readonly label: string;
  readonly children: ReactNode;
  /** Called for each step. */
  readonly onStep: () => void;
};

/** Button that makes one step when pressed, and repeats it while held. */
export function ProjectionSettingsStepperButton({
  label,
  children,
  onStep,
}: ProjectionSettingsStepperButtonProps) {
  const latestStep = useRef(onStep);
  useLayoutEffect(() => {
    latestStep.current = onStep;
  });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** The press has already made a step, so the click that follows must be ignored. */
  const hasStepped = useRef(false);

  const stop = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);
  const stepEvery = (delay: number, button: HTMLElement) => {
    timer.current = setTimeout(() => {
      // Stop if the button has been hidden, because then its release isn't reported.
      if (!button.checkVisibility()) return;
      latestStep.current();
      stepEvery(STEP_INTERVAL_MS, button);
    }, delay);
  };
  const cancel = () => {
    hasStepped.current = false;
    stop();
  };
  return (
    <button
      type="button"
      className="button"
      aria-label={label}
      onPointerDown={({ button, currentTarget }) => {
        if (button !== 0) return;
        stop();
        hasStepped.current = true;
        onStep();
        stepEvery(HOLD_DELAY_MS + STEP_INTERVAL_MS, currentTarget);
      }}
      onPointerUp={stop}
      onPointerLeave={stop}
      onPointerCancel={cancel}
      onBlur={cancel}
      onClick={({ detail }) => {
        // A key press also causes a click, but with a click count (`detail`) of 0.
        if (detail === 0 || !hasStepped.current) onStep();
        hasStepped.current = false;
      }}
    >
      {children}
    </button>
  );
}
