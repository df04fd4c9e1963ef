import type { PackageImportContext } from "../../packages/package-import";
import type { CloudPackageSummary } from "../client/package-list-schema";

/** The signed package has to be what the list says. */
export function importContextOf({
  projectId,
  jobId,
  projectName,
  sourceRevisionId,
  notAfter,
}: CloudPackageSummary): PackageImportContext {
  return { projectId, jobId, showName: projectName, sourceRevisionId: sourceRevisionId ?? null, notAfter };
}
