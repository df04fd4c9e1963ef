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

/** The shows that can be opened or fetched and, folded away, the projects that have none yet. */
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
            {/* One text: the browser keeps drawing a bracket of its own in the direction of the last language. */}
            <summary>{`${picker.undeployed} (${undeployed.length})`}</summary>
            <ul>{undeployed.map(draw)}</ul>
          </details>
        </li>
      )}
    </>
  );
}
