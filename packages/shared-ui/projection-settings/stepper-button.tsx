import { type ReactNode, useEffect, useLayoutEffect, useRef } from "react";

/** ms. From a press until it counts as held, and between two steps of a held button. */
const HOLD_AFTER = 420;
const STEP_EVERY = 110;

type ProjectionSettingsStepperButtonProps = {
  readonly label: string;
  readonly children: ReactNode;
  /** Once for each step. */
  readonly onStep: () => void;
};

/** Steps when it is pressed, and on and on while it is held. */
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
  /** The press has stepped already, and its click must not do so again. */
  const hasStepped = useRef(false);

  const stop = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);
  const stepEvery = (delay: number, button: HTMLElement) => {
    timer.current = setTimeout(() => {
      // Whoever holds it when another page comes can no longer let it go.
      if (!button.checkVisibility()) return;
      latestStep.current();
      stepEvery(STEP_EVERY, button);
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
        stepEvery(HOLD_AFTER + STEP_EVERY, currentTarget);
      }}
      onPointerUp={stop}
      onPointerLeave={stop}
      onPointerCancel={cancel}
      onBlur={cancel}
      onClick={({ detail }) => {
        // A key press clicks too, but counts no clicks.
        if (detail === 0 || !hasStepped.current) onStep();
        hasStepped.current = false;
      }}
    >
      {children}
    </button>
  );
}
