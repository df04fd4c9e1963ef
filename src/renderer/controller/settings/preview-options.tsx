import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";

type PreviewOptionsProps = {
  readonly locale: string;
  readonly hidesNames: boolean;
  readonly skipsStageDirections: boolean;
  readonly onHideNames: (hides: boolean) => void;
  readonly onSkipStageDirections: (skips: boolean) => void;
};

/** What the previewed captions leave out. */
export function PreviewOptions(props: PreviewOptionsProps) {
  const { actions } = getDozCopy(props.locale).projectionV1.projectionSetup;
  const options = [
    { label: actions.hideCharacterNames, isOn: props.hidesNames, set: props.onHideNames },
    {
      label: actions.skipStageDirections,
      isOn: props.skipsStageDirections,
      set: props.onSkipStageDirections,
    },
  ];
  return (
    <div className="setting-field__choices">
      {options.map(({ label, isOn, set }) => (
        <label key={label}>
          <input
            type="checkbox"
            checked={isOn}
            onChange={({ currentTarget }) => set(currentTarget.checked)}
          />{" "}
          {label}
        </label>
      ))}
    </div>
  );
}
