/*
 * Holds a draft of languages and styles for as long as the dialog is open. The language lists, the
 * style fields and the preview all work on this one draft, so a change in one appears in the
 * others. Nothing leaves the dialog until the form is submitted; closing it drops the draft.
 */
import { formatLanguageLabel } from "@lanternquill/shared-ui/projection-settings/language-label";
import { textsFor } from "@lanternquill/texts/texts";
import { useState } from "react";
import type { QlabBridge } from "../../../../common/contract/controller-bridge";
import { qlabDisplaySettingsCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import { ModalDialog } from "../modal-dialog";
import type { QlabView } from "../page-view";
import { chooseLanguage, startDisplayDraft } from "./display-draft";
import type { DisplaySettings } from "./display-settings";
import { LayoutPreview } from "./layout-preview";
import { StyleFields } from "./style-fields";

type QlabDisplayDialogProps = {
  readonly qlab: Pick<QlabBridge, "queryLibrary">;
  readonly view: QlabView;
  readonly languages: readonly string[];
  /**
   * Gets the styles of languages that are no longer chosen too, so they can be found again later.
   * The second argument holds only the chosen ones, in their order.
   */
  readonly onApply: (styles: DisplaySettings, chosen: readonly string[]) => void;
  readonly onClose: () => void;
};

/** Dialog for the languages of the captions in QLab and their styles. */
export function QlabDisplayDialog({ qlab, view, languages, onApply, onClose }: QlabDisplayDialogProps) {
  const { locale, show } = view;
  // The function runs on the first render only. Later changes to the chosen languages or the
  // stored settings don't overwrite what is being edited.
  const [draft, setDraft] = useState(() => startDisplayDraft(languages, view.choices.displaySettings));
  const copy = qlabPageCopy(locale);
  const { title, help, apply } = qlabDisplaySettingsCopy(locale);
  return (
    <ModalDialog title={title} className="qlab-display" onCancel={onClose}>
      <form
        onSubmit={(event) => {
          // Without this, the browser would submit the form itself and load the page again.
          event.preventDefault();
          onApply(draft.styles, draft.languages);
        }}
      >
        <p className="muted">{help}</p>
        <fieldset className="qlab-display__languages">
          <legend>{copy.languages}</legend>
          {[copy.language, copy.language2, copy.language3].map((label, slot) => {
            // Slots past the end of the list are empty. The list never has gaps: if the second of
            // three languages is removed, the third moves up, and a choice in the third slot lands
            // in the second if that was empty.
            const own = draft.languages[slot] ?? "";
            // Leaves out languages chosen in other slots, so none can be chosen twice. With
            // English and German chosen from a show that also has French, the first slot offers
            // English and French, the third only French. Without a show there is nothing to offer.
            const free = show?.languages.filter((one) => one === own || !draft.languages.includes(one)) ?? [];
            return (
              <label key={label} className="qlab-field">
                {label}
                <select
                  value={own}
                  onChange={({ currentTarget }) => setDraft(chooseLanguage(draft, slot, currentTarget.value))}
                >
                  {slot > 0 && <option value="">{copy.none}</option>}
                  {free.map((language) => (
                    <option key={language} value={language}>
                      {formatLanguageLabel(language, locale)}
                    </option>
                  ))}
                </select>
              </label>
            );
          })}
        </fieldset>
        <div className="qlab-display__columns">
          <LayoutPreview qlab={qlab} view={view} draft={draft} />
          <StyleFields locale={locale} draft={draft} onChange={setDraft} />
        </div>
        <div className="dialog-buttons">
          <button type="button" className="button" onClick={onClose}>
            {textsFor(locale).common.cancel}
          </button>
          <button type="submit" className="button button--primary">
            {apply}
          </button>
        </div>
      </form>
    </ModalDialog>
  );
}
