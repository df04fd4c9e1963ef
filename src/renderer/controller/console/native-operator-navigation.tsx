/*
 * Renders the button that leads from the console back to the shows by selecting the "bootstrap"
 * surface; screen readers get its translated label, as the arrow is hidden from them.
 */
import { showEntryCopy } from "../../../common/texts/show-list-copy";
import type { NativeOperatorHostOptions } from "./native-operator-options";

type NativeOperatorNavigationProps = {
  readonly locale: string;
  readonly options: Pick<NativeOperatorHostOptions, "selectSurface">;
};

export function NativeOperatorNavigation({ locale, options }: NativeOperatorNavigationProps) {
  const { backToShows } = showEntryCopy(locale);
  return (
    <button
      type="button"
      id="nav-shows"
      className="lnq-operator-button"
      aria-label={backToShows}
      title={backToShows}
      onClick={() => options.selectSurface("bootstrap")}
    >
      <span aria-hidden="true">‹</span>
    </button>
  );
}
