/*
 * Draws one button for each of the counts 1, 2 and 3 and marks the one that matches the snapshot.
 * It keeps no state of its own: a click passes the count to `onSelect`, and the marked button
 * changes when a new snapshot arrives with other outputs enabled.
 */
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { fillText } from "@lanternquill/texts/fill-text";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

const SCREEN_COUNTS = ["1", "2", "3"] as const;

type ScreenCountProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly onSelect: (count: ProjectionSetup["screenCount"]) => void;
};

/** How many outputs the show uses. */
export function ScreenCount({ snapshot, onSelect }: ScreenCountProps) {
  const { labels, help } = getDozCopy(snapshot.locale).projectionV1.projectionSetup;
  // The buttons compare this number as text, so with two enabled outputs "2" is pressed, and with
  // none no button is.
  const enabledCount = snapshot.projection.outputs.filter(({ enabled }) => enabled).length;
  return (
    <fieldset className="screen-count">
      <legend>{labels.screens}</legend>
      {SCREEN_COUNTS.map((count) => (
        <button
          key={count}
          type="button"
          className="button"
          aria-pressed={count === String(enabledCount)}
          onClick={() => onSelect(count)}
        >
          {fillText(count === "1" ? labels.screenCountSingular : labels.screenCountPlural, { count })}
        </button>
      ))}
      <p className="muted">{help.eachScreenOpensWindow}</p>
    </fieldset>
  );
}
