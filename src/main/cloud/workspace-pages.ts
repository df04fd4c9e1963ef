/*
 * Builds the address of a service page for a request, after looking up the requested show in the
 * account's lists where the page needs one. The builders for the destinations differ in path and
 * query, and all of them end in `pageUrl`.
 */
import type { CloudPackages } from "../../common/contract/cloud-packages";
import type { OpenCloudWorkspaceRequest } from "../../common/contract/requests/cloud-requests";

/** Address of a page of the service, or null if it needs a show that isn't in the account's list. */
export function cloudPageUrl(
  request: OpenCloudWorkspaceRequest,
  webBaseUrl: string,
  { packages, unavailableProjects }: Pick<CloudPackages, "packages" | "unavailableProjects">,
): string | null {
  switch (request.destination) {
    case "editor": {
      // The request names only a job. Both ids in the address come from the listed package, so one
      // without a script gives null as well.
      const offer = packages.find(({ jobId }) => jobId === request.jobId);
      if (!offer?.scriptId) return null;
      return buildCloudWorkspaceUrl(webBaseUrl, { projectId: offer.projectId, scriptId: offer.scriptId });
    }
    case "deployment": {
      const { projectId } = request;
      // Unavailable projects count here too, unlike for the editor, which needs a package with a
      // script.
      const isListed = [...packages, ...unavailableProjects].some(
        (project) => project.projectId === projectId,
      );
      return isListed ? buildCloudDeploymentUrl(webBaseUrl, projectId) : null;
    }
    case "dashboard":
      return buildCloudDashboardUrl(webBaseUrl);
  }
}

function buildCloudWorkspaceUrl(
  webBaseUrl: string,
  { projectId, scriptId }: { readonly projectId: string; readonly scriptId: string },
): string {
  // The editor's parameter is called `project`, the deployment page's `projectId`.
  return pageUrl(webBaseUrl, "/editor", { project: projectId, script: scriptId });
}

function buildCloudDeploymentUrl(webBaseUrl: string, projectId: string): string {
  return pageUrl(webBaseUrl, "/dashboard/deployment", { projectId });
}

function buildCloudDashboardUrl(webBaseUrl: string): string {
  return pageUrl(webBaseUrl, "/dashboard", {});
}

function pageUrl(webBaseUrl: string, path: string, query: Readonly<Record<string, string>>): string {
  const url = new URL(path, webBaseUrl);
  // `URLSearchParams` escapes the ids. An empty query, as for the dashboard, adds no question
  // mark.
  url.search = new URLSearchParams(query).toString();
  return url.href;
}
