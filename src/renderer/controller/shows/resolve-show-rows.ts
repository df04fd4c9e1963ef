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

/** One row for each show: a copy on this computer stands in the row of its project in the cloud. */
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
  return {
    rows: [
      ...cloudRows,
      ...copies.filter((copy) => !listed.has(copy)).map((copy) => cachedShowRow(copy, moment)),
    ],
    undeployed: resolveUndeployedProjects(snapshot, copies).map((project) =>
      undeployedProjectRow(project, moment),
    ),
  };
}
