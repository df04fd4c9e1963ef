import type { PackageImportContext } from "../../packages/package-import";
import type { CloudPackageSummary } from "../client/package-list-schema";

/** Values from the list that the signed package has to match. */
export function importContextOf({
  projectId,
  jobId,
  projectName,
  sourceRevisionId,
  notAfter,
}: CloudPackageSummary): PackageImportContext {
  const showName = projectName?.trim() || null;
  return { projectId, jobId, showName, sourceRevisionId: sourceRevisionId ?? null, notAfter };
}
