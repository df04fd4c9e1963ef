/*
 * Renders two buttons, the dialogs they lead to, and a foldable form whose summary line sums up
 * the current choices. All values shown come from `view`, and edits go back through `page`, which
 * leads to the next `view`. The `dialog` field of the state holds one name or null, so the two
 * dialogs can't be open together. Confirming the overwrite dialog starts `updatePlaced`, while the
 * form fields only change choices through `page.choose`.
 */
import { formatLanguageLabel } from "@lanternquill/shared-ui/projection-settings/language-label";
import { qlabDisplaySettingsCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { QlabDisplayDialog } from "../display/qlab-display-dialog";
import type { QlabView } from "../page-view";
import type { QlabPage } from "../qlab-page";
import { QlabOverwriteDialog } from "../transfer/qlab-overwrite-dialog";
import { updatePlaced } from "../transfer/update-captions";
import { NumberField } from "./number-field";
import { StageFields } from "./stage-fields";

/**
 * `view` is what this render shows, and `page` is where its handlers send changes.
 */
type OptionsSectionProps = { readonly page: QlabPage; readonly view: QlabView };

/** Options for how the captions are placed in QLab. */
export function OptionsSection({ page, view }: OptionsSectionProps) {
  // `locked` disables both buttons and the whole fieldset, but the form can still be unfolded to
  // read the choices.
  const { locale, locked, placement, chosenWorkspace, show, choices, extras, dialog } = view;
  const copy = qlabPageCopy(locale);
  // `placement` is null until QLab was checked for the present captions, workspace and choices.
  // `counts` is undefined then, which also keeps the overwrite button disabled.
  const { counts } = placement ?? {};
  // There must be something in QLab to overwrite, and no caption may be there twice. With 3
  // current, 2 outdated and 0 duplicates, the button can be used. A single duplicate disables it,
  // whatever the other counts are.
  const isOverwritable = counts && counts.current + counts.outdated > 0 && counts.duplicate === 0;
  // `extras` keeps an empty text in the place of a missing language, so these are removed here:
  // "en" with `["", "fr"]` gives `["en", "fr"]`. The routing choice below only appears if more
  // than one language is left.
  const languages = [view.language, ...extras.filter(Boolean)];
  // The layer in the built options comes first, because QLab is checked with those options. The
  // choice itself is only used if they contain no layer.
  const layer = view.options.qlabLayer ?? choices.layer;
  // Both dialogs also depend on `show`, and the overwrite dialog on the workspace. If one of these
  // goes away, the dialog disappears even while `dialog` still names it.
  return (
    <section className="qlab-box">
      <div className="qlab-row">
        <button
          type="button"
          id="qlab-display-settings"
          className="button"
          disabled={locked}
          onClick={() => page.openDisplaySettings()}
        >
          {qlabDisplaySettingsCopy(locale).title}
        </button>
        <button
          type="button"
          id="qlab-force-apply"
          className="button"
          disabled={locked || view.checking || !chosenWorkspace || !isOverwritable}
          onClick={() => page.change({ dialog: "overwrite" })}
        >
          {copy.forceApply}
        </button>
      </div>
      {dialog === "overwrite" && show && chosenWorkspace && (
        <QlabOverwriteDialog
          locale={locale}
          show={show.showName ?? show.jobId}
          workspace={chosenWorkspace.name || chosenWorkspace.id}
          onCancel={() => page.change({ dialog: null })}
          onConfirm={() => {
            // The dialog is closed first because nothing here waits for the update to end.
            page.change({ dialog: null });
            void updatePlaced(page, null, true);
          }}
        />
      )}
      {dialog === "display" && show && (
        <QlabDisplayDialog
          qlab={page.qlab}
          view={view}
          languages={languages}
          onClose={() => page.change({ dialog: null })}
          onApply={(styles, chosen) => page.applyDisplaySettings(styles, chosen)}
        />
      )}
      <details>
        <summary>
          {copy.format} {copy.language}{" "}
          <b>{languages.map((language) => formatLanguageLabel(language, locale)).join(" · ")}</b>{" "}
          {copy.qlabStageLabel} <b>{(!choices.unpatched && choices.stage.trim()) || "—"}</b> {copy.layer}{" "}
          <b>{layer}</b> {copy.speakerNames} <b>{choices.speaker ? copy.shown : copy.hidden}</b>{" "}
          <span className="qlab-link">{copy.change} ▾</span>
        </summary>
        <fieldset className="qlab-fields" disabled={locked}>
          {languages.length > 1 && (
            <div className="qlab-field" role="radiogroup" aria-label={copy.routing}>
              <span>{copy.routing}</span>
              {(["same_screen", "separate_screens"] as const).map((routing) => (
                <label key={routing} className="qlab-check">
                  <input
                    type="radio"
                    name="qlab-routing"
                    checked={choices.routing === routing}
                    onChange={() => page.choose({ routing })}
                  />
                  {routing === "same_screen" ? copy.sameStage : copy.separateStages}
                </label>
              ))}
            </div>
          )}
          <StageFields page={page} view={view} />
          <div className="qlab-field">
            <span aria-hidden="true">{copy.layer}</span>
            <NumberField
              label={copy.layer}
              value={layer}
              min={1}
              max={9999}
              emptyValue={1}
              onChange={(typed) => page.choose({ layer: typed })}
            />
            <p className="muted">{copy.layerHelp}</p>
          </div>
          <div className="qlab-field">
            <span>{copy.speakerNames}</span>
            <label className="qlab-check">
              <input
                type="checkbox"
                checked={choices.speaker}
                onChange={({ currentTarget }) => page.choose({ speaker: currentTarget.checked })}
              />
              {copy.shown}
            </label>
          </div>
        </fieldset>
      </details>
    </section>
  );
}
