import { showPickerCopy } from "../../../common/texts/show-list-copy";
import type { ListMoment } from "./list-moment";
import { ShowListRow } from "./show-list-row";
import type { ShowAction, ShowRow } from "./show-row";

interface ShowListProps {
  readonly rows: readonly ShowRow[];
  readonly undeployed: readonly ShowRow[];
  readonly moment: ListMoment;
  readonly onAct: (action: ShowAction, row: ShowRow) => void;
}

/** The shows that can be opened or downloaded, and a collapsed list of the projects that have no captions yet. */
export function ShowList({ rows, undeployed, moment, onAct }: ShowListProps) {
  const picker = showPickerCopy(moment.snapshot.locale);
  const draw = (row: ShowRow) => (
    <ShowListRow
      key={`${row.kind} ${row.kind === "cached" ? row.cached?.packageId : row.projectId}`}
      row={row}
      inUse={moment.inUse}
      moreActions={picker.moreActions}
      onAct={(action) => onAct(action, row)}
    />
  );
  return (
    <>
      {rows.map(draw)}
      {undeployed.length > 0 && (
        <li>
          <details id="cloud-undeployed-projects">
            {/* A single text node. Otherwise the browser can keep drawing a bracket in the direction of the
                previous language. */}
            <summary>{`${picker.undeployed} (${undeployed.length})`}</summary>
            <ul>{undeployed.map(draw)}</ul>
          </details>
        </li>
      )}
    </>
  );
}
