import { colon } from "@lanternquill/texts/colon";
import { formatExpiry } from "../page/format-expiry";
import { cachedShowRow } from "./cached-show-row";
import { resolveCachedPackages } from "./cached-shows";
import { cloudShowRow, undeployedProjectRow } from "./cloud-show-row";
import {
  resolveCachedCloudPackage,
  resolveCurrentCloudPackages,
  resolveUndeployedProjects,
} from "./cloud-shows";
import type { ListMoment } from "./list-moment";
import type { ShowRow } from "./show-row";

function isOnlyRowOfProject({ projectId }: ShowRow, rows: readonly ShowRow[]): boolean {
  return projectId === null || rows.filter((other) => other.projectId === projectId).length === 1;
}

/** Adds the version to the row, because an old copy and its successor have the same name and often the same length. */
function withVersion(row: ShowRow, { copy, snapshot: { locale } }: ListMoment): ShowRow {
  const createdAt = row.cached?.createdAt;
  return createdAt
    ? { ...row, notes: [...row.notes, `${copy.version}${colon(locale)} ${formatExpiry(createdAt, locale)}`] }
    : row;
}

/** Returns one row for each show. A copy on this computer shares the row of its project in the cloud. */
export function resolveShowRows(moment: ListMoment): {
  readonly rows: readonly ShowRow[];
  readonly undeployed: readonly ShowRow[];
} {
  const { snapshot } = moment;
  const copies = resolveCachedPackages(snapshot);
  const cloudRows = resolveCurrentCloudPackages(snapshot.cloudPackages.packages)
    .filter(({ projectStatus }) => projectStatus !== "archived")
    .map((item) => cloudShowRow(item, resolveCachedCloudPackage(copies, item), moment));
  const listed = new Set(cloudRows.map(({ cached }) => cached));
  const rows = [
    ...cloudRows,
    ...copies.filter((copy) => !listed.has(copy)).map((copy) => cachedShowRow(copy, moment)),
  ];
  return {
    rows: rows.map((row) => (isOnlyRowOfProject(row, rows) ? row : withVersion(row, moment))),
    undeployed: resolveUndeployedProjects(snapshot, copies).map((project) =>
      undeployedProjectRow(project, moment),
    ),
  };
}
