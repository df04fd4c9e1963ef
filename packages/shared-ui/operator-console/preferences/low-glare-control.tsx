/*
 * Dims the console through a CSS property on the body, and tells the host only whether it is
 * dimmed at all. The exact level stays in this component, while the host keeps the on or off
 * option. Each step of the slider goes through `changeLevel`, which sets the level and requests
 * the option only when it has to change. The slider's panel closes on dismissal and when the
 * console is no longer the selected surface.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { FloatingPanel } from "../floating-panel";
import { useDismissal } from "../use-dismissal";

/** Brightness of the console's panels, in percent. */
const DEFAULT_LOW_GLARE_LEVEL = 65;
/**
 * Lower end of the slider, which keeps the brightness at 0.35 or above.
 */
const DIMMEST_LEVEL = 35;
const FULL_LEVEL = 100;

export type LowGlareControlProps = {
  /** Whether the saved low glare option is on. */
  readonly active: boolean;
  /** Whether the console is the selected surface. */
  readonly surfaceActive: boolean;
  readonly disabled: boolean;
  readonly disabledReason?: string | undefined;
  readonly label: string;
  readonly onActiveChange: (active: boolean) => void;
};

/** Slider that dims the console but not its previews. Turns the low glare option on below full brightness. */
export function LowGlareControl({
  active,
  surfaceActive,
  disabled,
  disabledReason,
  label,
  onActiveChange,
}: LowGlareControlProps) {
  const area = useRef<HTMLDivElement>(null);
  const trigger = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Only the first render uses `active` here, for a start at 65 or 100. After that the slider sets
  // the level.
  const [level, setLevel] = useState(active ? DEFAULT_LOW_GLARE_LEVEL : FULL_LEVEL);
  // The option last requested. A ref changes at once, so a quick second step doesn't repeat the
  // request while the host's answer is still on its way.
  const requestedActive = useRef(active);

  // Adopts the host's value when it changes. Other renders leave a pending request alone.
  useEffect(() => {
    requestedActive.current = active;
  }, [active]);

  // Runs before the browser paints, so no frame shows the new percentage with the old brightness.
  // A level of 65 becomes "0.65".
  useLayoutEffect(() => {
    document.body.style.setProperty("--operator-console-brightness", String(level / 100));
    // Also runs before each new level, but the effect sets the property again in the same pass, so
    // the console doesn't flash.
    return () => void document.body.style.removeProperty("--operator-console-brightness");
  }, [level]);

  useDismissal(isOpen, area, () => setIsOpen(false));
  useEffect(() => {
    if (!surfaceActive) setIsOpen(false);
  }, [surfaceActive]);

  const changeLevel = (next: number) => {
    setLevel(next);
    const isDimmed = next < FULL_LEVEL;
    // From 100 to 80 the option changes and is requested. From 80 to 50 it is still on, so only
    // the level changes.
    if (isDimmed === requestedActive.current) return;
    requestedActive.current = isDimmed;
    onActiveChange(isDimmed);
  };

  return (
    <div ref={area} className="low-glare-control">
      <button
        ref={trigger}
        type="button"
        className={`lnq-operator-button low-glare-control__trigger${level < FULL_LEVEL ? " low-glare-control__trigger--active" : ""}`}
        aria-expanded={isOpen}
        aria-controls="low-glare-panel"
        disabled={disabled}
        title={disabledReason}
        onClick={() => setIsOpen(!isOpen)}
      >
        <span aria-hidden="true">◐</span> {label}
      </button>
      {isOpen && (
        <FloatingPanel anchor={trigger} id="low-glare-panel" className="low-glare-control__panel">
          <p className="low-glare-control__head">
            <span className="lnq-operator-panel-heading">{label}</span>
            <output htmlFor="low-glare-level">{level}%</output>
          </p>
          <div className="low-glare-control__slider">
            <span aria-hidden="true">◐</span>
            <input
              id="low-glare-level"
              type="range"
              min={DIMMEST_LEVEL}
              max={FULL_LEVEL}
              step={1}
              aria-label={label}
              value={level}
              onChange={(event) => changeLevel(event.currentTarget.valueAsNumber)}
            />
            <span aria-hidden="true">☀</span>
          </div>
        </FloatingPanel>
      )}
    </div>
  );
}
