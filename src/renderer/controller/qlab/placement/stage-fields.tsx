/*
 * Renders one field for the main Stage and, unless all languages share a screen, one for each
 * further language in use. A field is a menu of the workspace's saved Stages, or a text field if
 * there is no list or the name isn't in it. Input goes through `page.choose`, while `page.change`
 * remembers which fields were switched to free text. The new view then decides again which kind of
 * field is shown.
 */
import { formatLanguageLabel } from "@lanternquill/shared-ui/projection-settings/language-label";
import { useRef } from "react";
import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { QlabView } from "../page-view";
import type { QlabPage } from "../qlab-page";

/**
 * Identifies the main field in `customStages` and as a React key. The other fields use their
 * language for this.
 */
const MAIN_STAGE = "main";
/** Value of the menu entry for a name that isn't listed. No Stage has this name. */
const OTHER_STAGE = "__other__";

type StageFieldsProps = { readonly page: QlabPage; readonly view: QlabView };

/** Fields for the QLab Stages that show the captions. */
export function StageFields({ page, view }: StageFieldsProps) {
  // `extras` and `extraStages` are parallel: the same slot holds a language and its Stage. An
  // empty language marks an unused slot.
  const { locale, choices, extras, customStages } = view;
  const { stage, extraStages, unpatched, routing } = choices;
  const copy = qlabPageCopy(locale);
  const names = stageNames(view);
  /** The text field that was just opened and should get the focus. */
  const opened = useRef<string | null>(null);
  // Each field brings its own `change`, which turns a name into the part of the choices to be
  // merged. The markup below can therefore treat all fields alike.
  const fields = [
    { id: MAIN_STAGE, label: copy.stageName, value: stage, change: (value: string) => ({ stage: value }) },
    ...extras.flatMap((language, slot) => {
      // Unused slots are dropped here and not filtered out beforehand, so that `slot` still fits
      // `extraStages`. With the extras "" and "fr", the only further field writes to slot 1.
      if (language === "" || routing === "same_screen") return [];
      const label = formatQlabCopy(copy.stageNameFor, { language: formatLanguageLabel(language, locale) });
      // `with` returns a copy, so the array in the current state stays unchanged.
      const change = (value: string) => ({ extraStages: extraStages.with(slot, value) });
      return [{ id: language, label, value: extraStages[slot] ?? "", change }];
    }),
  ];

  // The first matching case wins. Without a patch the names don't matter, so that help comes
  // before the one for a missing list.
  let help = "";
  if (unpatched) help = copy.stageHelpUnpatched;
  else if (names.length === 0) help = copy.stageUnsavedHint;
  else if (customStages.size > 0) help = copy.stageNameHelp;
  // Compares without outer spaces, because they are also trimmed when the cues' options are built.
  // "Balcony " counts as present if "Balcony" is listed.
  const isMissing = fields.some(({ value }) => value.trim() !== "" && !names.includes(value.trim()));
  return (
    <div className="qlab-field">
      <span>{copy.qlabStageLabel}</span>
      {fields.map(({ id, label, value, change }) => {
        const onChange = (text: string) => page.choose(change(text));
        // Compares exactly, unlike `isMissing`, because a menu can only show a value that equals
        // one of its options. An empty name counts as listed and selects the entry with the label.
        const isListed = value === "" || names.includes(value);
        // A field in `customStages` stays a text field even while its text is empty or equals a
        // listed name. Otherwise it would turn back into a menu during typing.
        return names.length > 0 && isListed && !customStages.has(id) ? (
          <select
            key={id}
            aria-label={label}
            value={value}
            disabled={unpatched}
            onChange={({ currentTarget }) => {
              const isOther = currentTarget.value === OTHER_STAGE;
              if (isOther) {
                // Set before the state changes, because the text field reads it as soon as it is
                // mounted.
                opened.current = id;
                page.change({ customStages: new Set([...customStages, id]) });
              }
              // The entry for other names clears the Stage, so its special value never gets into
              // the choices.
              onChange(isOther ? "" : currentTarget.value);
            }}
          >
            <option value="">{label}</option>
            {names.map((name) => (
              // Without `value`, the browser would merge two spaces in a row.
              <option key={name} value={name}>
                {name}
              </option>
            ))}
            <option value={OTHER_STAGE}>{copy.stageOther}</option>
          </select>
        ) : (
          <input
            key={id}
            ref={(field) => {
              // React calls this function again after each render, as it is a new one each time,
              // and with null on removal. Resetting `opened` moves the focus just once, so that
              // later renders don't take it away from another field.
              if (!field || opened.current !== id) return;
              opened.current = null;
              field.focus();
            }}
            type="text"
            className="text-field"
            aria-label={label}
            placeholder={label}
            value={value}
            maxLength={256}
            disabled={unpatched}
            onChange={({ currentTarget }) => onChange(currentTarget.value)}
          />
        );
      })}
      <label className="qlab-check">
        <input
          type="checkbox"
          checked={unpatched}
          onChange={({ currentTarget }) => page.choose({ unpatched: currentTarget.checked })}
        />
        {copy.unpatched}
      </label>
      {help && <p className="muted">{help}</p>}
      {!unpatched && names.length > 0 && isMissing && <p className="qlab-note">{copy.stageMissing}</p>}
    </div>
  );
}

/** The Stages of the chosen workspace, if QLab has saved it. */
function stageNames({ stageList, chosenWorkspace }: QlabView): readonly string[] {
  // A list that was read for another workspace is ignored. If there is neither a list nor a
  // workspace, both ids are undefined and equal, but the status check still fails.
  const isAtHand = stageList?.workspaceId === chosenWorkspace?.id && stageList?.list.status === "ok";
  return isAtHand ? stageList.list.stages : [];
}
