/*
 * Lists the account's shows and serves, for a single show, its package and the data for checking
 * its password offline. Each request needs the account's session. List and download both use the
 * newest revision of the script, so a staged correction appears in them before the phones show it.
 */
import * as z from "zod";
import { offlineVerifierOf } from "../sample-show/offline-verifier";
import type { Account } from "./account";
import { type Answer, type Endpoint, json, Refusal, type ServiceRequest } from "./endpoint";
import type { PublishedShow } from "./published-show";

const NoQuerySchema = z.strictObject({});
/**
 * Cuts the list after the first 100 shows in the order they were added. Later ones can still be
 * downloaded by their job id, because the search below covers the whole array.
 */
const MAX_ROWS = 100;

/** Endpoints that list the account's shows and send their packages. */
export function packageEndpoints(
  shows: readonly PublishedShow[],
  { account, now }: { readonly account: Account; readonly now: () => number },
): readonly Endpoint[] {
  const showOf = (request: ServiceRequest): PublishedShow => {
    account.requireSession(request);
    request.query(NoQuerySchema);
    // A corrected revision keeps the job id of its predecessor, so the same address keeps working
    // after a correction.
    const show = shows.find(({ newest }) => newest.source.jobId === request.parameters.jobId);
    if (!show) throw new Refusal(404, "This account has no such show.");
    return show;
  };
  return [
    {
      name: "package_list",
      method: "GET",
      path: "/api/shows/riduvedir-edovariru/packages",
      answer(request) {
        account.requireSession(request);
        request.query(NoQuerySchema);
        request.header("X-Lanternquill-Dodazezev-Contract", "2");
        const generatedAt = new Date(now()).toISOString();
        return json({
          generatedAt,
          packages: shows.slice(0, MAX_ROWS).map(rowOf),
          unavailableProjects: [
            {
              projectId: "5f0c2d7e-3b1a-4e69-9d84-7a6b5c4d3e2f",
              projectName: "A Woman of No Importance",
              projectStatus: "draft",
              updatedAt: generatedAt,
            },
          ],
        });
      },
    },
    {
      name: "offline_admission",
      method: "GET",
      path: "/api/shows/{jobId}/riduvedir-edovariru/offline-admission",
      answer(request) {
        const { password } = showOf(request);
        if (password === null) throw new Refusal(400, "No DOZ password is set for this deployment.");
        return json(offlineVerifierOf(password));
      },
    },
    {
      name: "package_download",
      method: "GET",
      path: "/api/shows/{jobId}/riduvedir-edovariru.lnqshow",
      answer: (request) => download(showOf(request)),
    },
  ];
}

/**
 * The headers and the bytes are taken in one synchronous step, so the revision in the header is
 * that of the package. After staging a correction to revision 1, both are at 2. Repeated downloads
 * of one revision get the same bytes, as the show keeps its last archive.
 */
function download(show: PublishedShow): Answer {
  return {
    headers: {
      "content-type": "application/vnd.lanternquill.show-package+zip",
      "x-lanternquill-content-revision": `${show.contentRevision}`,
      "x-lanternquill-deployment-generation": `${show.deploymentGeneration}`,
    },
    body: show.archive(),
  };
}

/**
 * A correction changes the revision id and possibly the number of lines, but not the creation time
 * that fills both readyAt and updatedAt. Only sourceRevisionId is sure to differ afterwards.
 */
function rowOf({ newest }: PublishedShow) {
  const { source, title, createdAt, notAfter, languages, lines } = newest;
  const { jobId, projectId, revisionId } = source;
  return {
    jobId,
    projectId,
    scriptId: jobId,
    projectName: title,
    projectStatus: "active",
    audienceUrl: `https://captions.example.com/${source.showId}`,
    readyAt: createdAt,
    updatedAt: createdAt,
    notAfter,
    languages,
    cueCount: lines.length,
    sourceRevisionId: revisionId,
    downloadPath: `/api/shows/${jobId}/riduvedir-edovariru.lnqshow`,
  };
}
