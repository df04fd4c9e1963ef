/*
 * Draws one show as a list item: its title, badges, notes and download progress, then the main
 * button, the menu beside it and the remaining buttons. The row keeps no state. What it shows
 * comes from the `ShowRow` view model, and a press goes up through `onAct` with the action alone,
 * so the caller has to know which row it belongs to. The reason why another show blocks this one
 * comes separately, as `inUse`, and is passed on only to actions that open a show.
 */
import { RowMenu } from "./row-menu";
import type { ShowAction, ShowButton, ShowRow } from "./show-row";

interface ShowListRowProps {
  readonly row: ShowRow;
  /** Why no other show can be opened at the moment, or null. */
  readonly inUse: string | null;
  readonly moreActions: string;
  readonly onAct: (action: ShowAction) => void;
}

/** Actions that open a show. They are disabled while another show is in use. */
const ENTRIES: readonly ShowAction[] = [
  "console",
  "cached-console",
  "open-console",
  "open-qlab",
  "activate-pending",
];

export function ShowListRow({ row, inUse, moreActions, onAct }: ShowListRowProps) {
  const { kind, title, badges, update, notes, buttons, menu, marks, downloadedShare } = row;
  // `main` is undefined if the row has no buttons. Then no main button is drawn, but the menu can
  // still appear.
  const [main, ...others] = buttons;
  // A disabled "console" button gets `inUse` and explains itself with it. A disabled "sync" button
  // gets null and keeps its own hint. The key compares objects, not actions, and the buttons in
  // `others` need different actions to have different keys.
  const drawButton = (button: ShowButton, className: string) => (
    <RowButton
      // One key for the main button, even if its action changes, so that it keeps the focus.
      key={button === main ? "main" : button.action}
      button={button}
      className={className}
      title={title}
      inUse={ENTRIES.includes(button.action) ? inUse : null}
      onAct={onAct}
    />
  );
  return (
    <li className={`cloud-package-item ${CLASS_NAMES[kind]}`} {...marks}>
      <div className="cloud-package-summary">
        <h3>
          <bdi>{title}</bdi>
        </h3>
        <p className="cloud-package-status">
          {badges.map(({ kind, text }) => (
            <span key={text} className={`badge badge--${kind}`}>
              {text}
            </span>
          ))}
          {update && drawButton(update, "button button--small")}
        </p>
        {notes.map((note) => (
          <p key={note} className="muted">
            {note}
          </p>
        ))}
        {downloadedShare !== undefined && (
          <progress aria-label={title} {...(downloadedShare !== null && { value: downloadedShare })} />
        )}
      </div>
      <div className="cloud-package-actions">
        <div className="split-button">
          {main &&
            drawButton(main, `split-button__main button ${kind === "undeployed" ? "" : "button--primary"}`)}
          {menu.length > 0 && (
            <RowMenu
              label={moreActions}
              show={title}
              entries={menu.map((entry) =>
                entry.disabled && inUse !== null && ENTRIES.includes(entry.action)
                  ? { ...entry, hint: inUse }
                  : entry,
              )}
              isDisabled={[main, ...menu].every((entry) => entry?.disabled)}
              onAct={onAct}
            />
          )}
        </div>
        {others.map((button) => drawButton(button, "button"))}
      </div>
    </li>
  );
}

/**
 * Read only while a row is being drawn, when the module has long been evaluated, so it can stand
 * below the component.
 */
const CLASS_NAMES = { cloud: "", cached: "cloud-package-cached", undeployed: "cloud-project-unavailable" };

interface RowButtonProps {
  readonly button: ShowButton;
  readonly className: string;
  readonly title: string;
  readonly inUse: string | null;
  readonly onAct: (action: ShowAction) => void;
}

function RowButton({ button, className, title, inUse, onAct }: RowButtonProps) {
  const { action, label, sign, disabled, hint } = button;
  // Both conditions are needed. An entry that is still enabled keeps its hint even while another
  // show is in use.
  const isLocked = disabled && inUse !== null;
  return (
    <button
      type="button"
      className={className}
      data-cloud-action={action}
      aria-label={`${label} ${title}`}
      aria-describedby={isLocked ? "cloud-active-show-reason" : undefined}
      title={isLocked ? inUse : hint}
      disabled={disabled}
      onClick={() => onAct(action)}
    >
      {label}
      {sign && (
        <span className="button__sign" aria-hidden="true">
          {sign}
        </span>
      )}
    </button>
  );
}
