import type { ReactNode, RefObject } from "react";
import { PartBoundary } from "../part-boundary";
import { CueArrow } from "./cue-arrow";

type OperatorConsoleCueTransportProps = {
  readonly ref?: RefObject<HTMLDivElement | null> | undefined;
  readonly currentCueLabel: string;
  readonly currentCueValue: string;

  readonly jumpInputId: string;
  readonly jumpButtonId: string;
  readonly jumpActionLabel: string;
  readonly jumpPlaceholder?: string;
  readonly jumpValue: string;
  readonly jumpDisabled?: boolean;
  readonly jumpResults?: ReactNode;
  readonly onJump: () => void;
  readonly onJumpValueChange: (value: string) => void;

  readonly optionControls?: ReactNode;

  /** Why jumping and stepping are disabled. */
  readonly navigationDisabledReason?: string | undefined;
  readonly previousId: string;
  readonly previousLabel: string;
  readonly previousDisabled: boolean;
  readonly previousDisabledReason?: string | undefined;
  readonly onPrevious: () => void;
  readonly nextId: string;
  readonly nextLabel: string;
  readonly nextDisabled: boolean;
  readonly nextDisabledReason?: string | undefined;
  readonly onNext: () => void;

  readonly blackoutId: string;
  readonly blackoutLabel: string;
  readonly blackoutActive: boolean;
  readonly blackoutDisabled?: boolean;
  readonly blackoutDisabledReason?: string | undefined;
  readonly onToggleBlackout: () => void;
};

/** The current line, the controls that move to another one, and the blackout button. */
export function OperatorConsoleCueTransport(props: OperatorConsoleCueTransportProps) {
  const { jumpActionLabel, jumpDisabled = false, navigationDisabledReason } = props;
  const jumpTitle = navigationDisabledReason ?? jumpActionLabel;
  return (
    <div
      ref={props.ref}
      className="lnq-operator-transport"
      // When a toolbar in an application has the focus, screen readers pass the keys on to the page.
      role="toolbar"
      tabIndex={-1}
    >
      <div className="lnq-operator-transport__line">
        <span>{props.currentCueLabel}</span>
        <strong>{props.currentCueValue}</strong>
      </div>
      <div className="lnq-operator-transport__jump">
        <input
          id={props.jumpInputId}
          type="search"
          autoComplete="off"
          spellCheck={false}
          aria-label={jumpActionLabel}
          placeholder={props.jumpPlaceholder ?? "#"}
          title={jumpTitle}
          disabled={jumpDisabled}
          value={props.jumpValue}
          onMouseDown={(event) => {
            const field = event.currentTarget;
            if (document.activeElement === field) return;
            // Selects the text of an abandoned jump, as the Tab key does. Otherwise "1" and a later "2" would show line
            // 12. Not in `onFocus`, which is also called when the operator returns from another window.
            event.preventDefault();
            field.focus();
            field.select();
          }}
          onChange={(event) => props.onJumpValueChange(event.currentTarget.value)}
          onKeyDown={(event) => {
            // This key only ends the input method's composition.
            if (event.nativeEvent.isComposing) return;
            // Escape cancels the jump and returns the keys to the show.
            if (event.key === "Escape") event.currentTarget.blur();
            if (event.key !== "Enter") return;
            event.preventDefault();
            props.onJump();
          }}
        />
        <button
          id={props.jumpButtonId}
          type="button"
          className="lnq-operator-button"
          aria-label={jumpActionLabel}
          title={jumpTitle}
          disabled={jumpDisabled}
          onClick={props.onJump}
        >
          »
        </button>
        <PartBoundary>{props.jumpResults}</PartBoundary>
      </div>
      {props.optionControls && <div className="lnq-operator-transport__options">{props.optionControls}</div>}
      {/* Not `disabled`: at the last cue, the button would lose the focus, and the next Space would trigger a
          blackout. */}
      <div className="lnq-operator-transport__steps" dir="ltr">
        <button
          id={props.previousId}
          type="button"
          className="lnq-operator-button lnq-operator-transport__step"
          aria-label={props.previousLabel}
          title={props.previousDisabledReason ?? navigationDisabledReason ?? props.previousLabel}
          aria-disabled={props.previousDisabled}
          onClick={props.previousDisabled ? undefined : props.onPrevious}
        >
          <CueArrow direction="previous" />
        </button>
        <button
          id={props.nextId}
          type="button"
          className="lnq-operator-button lnq-operator-transport__step lnq-operator-transport__step--next"
          aria-label={props.nextLabel}
          title={props.nextDisabledReason ?? navigationDisabledReason ?? props.nextLabel}
          aria-disabled={props.nextDisabled}
          onClick={props.nextDisabled ? undefined : props.onNext}
        >
          <CueArrow direction="next" />
        </button>
      </div>
      <button
        id={props.blackoutId}
        type="button"
        className="lnq-operator-button lnq-operator-transport__blackout"
        aria-pressed={props.blackoutActive}
        data-active={props.blackoutActive}
        title={props.blackoutDisabledReason}
        disabled={props.blackoutDisabled}
        onClick={(event) => {
          // Ignore the second click of a double click, which would end the blackout at once.
          if (event.detail <= 1) props.onToggleBlackout();
        }}
      >
        {props.blackoutLabel}
      </button>
    </div>
  );
}
