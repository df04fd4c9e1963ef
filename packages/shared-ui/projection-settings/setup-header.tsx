import type { ProjectionSetupCopy } from "./editor-choices";

type ProjectionSetupHeaderProps = {
  readonly copy: ProjectionSetupCopy;
  /** Stands beside the title. */
  readonly statusLabel: string | null;
  readonly isLeaving: boolean;
  /** The last try to save and leave has failed. */
  readonly hasSaveFailed: boolean;
  readonly onTurnOff: () => void;
  readonly onBackWithoutSaving: () => void;
  readonly onSaveAndBack: () => void;
};

export function ProjectionSetupHeader(props: ProjectionSetupHeaderProps) {
  const { copy, statusLabel, isLeaving, hasSaveFailed } = props;
  const { actions, tooltips, statusMessages } = copy;
  const back = isLeaving ? actions.savingBackToConsole : actions.backToConsole;
  const buttons = [
    { name: actions.disableProjection, title: tooltips.disableProjection, run: props.onTurnOff },
    ...(hasSaveFailed
      ? [
          {
            name: actions.backWithoutSaving,
            title: tooltips.backWithoutSaving,
            run: props.onBackWithoutSaving,
          },
        ]
      : []),
    { name: back, title: tooltips.backToConsole, run: props.onSaveAndBack },
  ];
  return (
    <header>
      <div>
        <h1>
          {copy.title}
          {statusLabel && ` · ${statusLabel}`}
        </h1>
        <p className="muted">{copy.subtitle}</p>
      </div>
      <div className="setting-field__choices">
        {buttons.map(({ name, title, run }) => (
          <button
            key={name}
            type="button"
            className="button"
            title={title}
            disabled={isLeaving}
            onClick={run}
          >
            {name}
          </button>
        ))}
      </div>
      {hasSaveFailed && (
        <p className="settings-save-state" data-failed role="status">
          {statusMessages.returnWithoutSavingAvailable}
        </p>
      )}
    </header>
  );
}
