/*
 * Shows the title with an optional status, the buttons that open the outputs, and the ways to
 * leave the setup. It keeps no state: the flags for leaving and for a failed save come from the
 * caller and decide which buttons exist and which can be pressed. The way back without saving
 * appears only after a failed save, together with a message.
 */
import { ProjectionSettingsActionButton } from "./action-button";
import type { ProjectionSetupCopy } from "./editor-choices";

/** Button that opens the window of an output. If it is already open, the output is only selected for editing. */
export type OutputLauncher = {
  /**
   * Also the React key of the button, so two launchers must not share a label.
   */
  readonly label: string;
  readonly hint: string;
  /**
   * The only thing that disables a launcher here; `isLeaving` doesn't affect it.
   */
  readonly isDisabled: boolean;
  readonly onOpen: () => void;
};

type ProjectionSetupHeaderProps = {
  readonly copy: ProjectionSetupCopy;
  /** Shown beside the title. */
  readonly statusLabel: string | null;
  readonly launchers: readonly OutputLauncher[];
  /**
   * Disables turning off and both ways back, so that none can be pressed again while leaving is
   * under way. It also changes the text of the main button.
   */
  readonly isLeaving: boolean;
  /** Whether the last attempt to save and leave has failed. */
  readonly hasSaveFailed: boolean;
  readonly onTurnOff: () => void;
  /**
   * Reachable only while `hasSaveFailed` is true. If a new attempt starts with that flag still
   * set, the button stays in place but is disabled.
   */
  readonly onBackWithoutSaving: () => void;
  readonly onSaveAndBack: () => void;
};

export function ProjectionSetupHeader(props: ProjectionSetupHeaderProps) {
  const { copy, statusLabel, isLeaving, hasSaveFailed } = props;
  const { labels, actions, tooltips, statusMessages } = copy;
  return (
    <header className="setup-header">
      <div>
        <h1>
          {copy.title}
          {statusLabel && ` · ${statusLabel}`}
        </h1>
        <p className="muted">{copy.subtitle}</p>
      </div>
      <fieldset className="setup-header__launchers">
        <legend>{labels.projectionSubtitles}</legend>
        {props.launchers.map(({ label, hint, isDisabled, onOpen }) => (
          <ProjectionSettingsActionButton key={label} title={hint} disabled={isDisabled} onClick={onOpen}>
            {label}
          </ProjectionSettingsActionButton>
        ))}
      </fieldset>
      <div className="setup-header__ways-back">
        <ProjectionSettingsActionButton
          title={tooltips.disableProjection}
          disabled={isLeaving}
          onClick={props.onTurnOff}
        >
          {actions.disableProjection}
        </ProjectionSettingsActionButton>
        {hasSaveFailed && (
          <ProjectionSettingsActionButton
            title={tooltips.backWithoutSaving}
            disabled={isLeaving}
            onClick={props.onBackWithoutSaving}
          >
            {actions.backWithoutSaving}
          </ProjectionSettingsActionButton>
        )}
        <ProjectionSettingsActionButton
          isPrimary
          title={tooltips.backToConsole}
          disabled={isLeaving}
          onClick={props.onSaveAndBack}
        >
          {isLeaving ? actions.savingBackToConsole : actions.backToConsole}
        </ProjectionSettingsActionButton>
        {hasSaveFailed && (
          <p className="settings-status" data-tone="warning" role="status">
            {statusMessages.returnWithoutSavingAvailable}
          </p>
        )}
      </div>
    </header>
  );
}
