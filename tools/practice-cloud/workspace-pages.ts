/*
 * Builds the HTML pages that list the shows and let a cue's text be corrected. Both editor routes
 * find their show through the `project` parameter of the query. A POST turns the form into a
 * correction, which is either published at once or proposed to the show, and answers with the same
 * editor page. Pages are built anew for each request from the shows passed in, so they follow
 * changes to `newest`.
 */
import * as z from "zod";
import { type Answer, type Endpoint, page, Refusal } from "./endpoint";
import type { PublishedShow, TextCorrection } from "./published-show";

/**
 * `script` isn't used here, but a strict object rejects unknown keys, so it has to be listed for
 * addresses that contain it.
 */
const EditorSchema = z.strictObject({ project: z.string(), script: z.string().optional() });
/**
 * A form sends text, so `cue` is coerced: "3" becomes 3, while "0", "1.5" and an empty field are
 * rejected.
 */
const CorrectionSchema = z.strictObject({
  cue: z.coerce.number().int().min(1),
  language: z.string(),
  text: z.string().min(1),
  when: z.enum(["now", "approved"]),
});

interface Workspace {
  readonly shows: readonly PublishedShow[];
  /** Sends corrected texts to stations and phones. */
  readonly publish: (show: PublishedShow, correction: TextCorrection) => void;
}

/** The service's pages that the program opens in the browser. Its editor can correct the text of a cue. */
export function workspaceEndpoints({ shows, publish }: Workspace): readonly Endpoint[] {
  // The editor link carries the project's ID, but the phone link carries the position in `shows`,
  // which changes if the array is reordered.
  const overview = (): Answer =>
    page(
      "Practice service",
      `<ul>${shows
        .map(({ newest: { title, source } }, index) => {
          const editor = `<a href="/editor?project=${source.projectId}">correct its text</a>`;
          return `<li>${title}: ${editor}, <a href="/phone?show=${index}">follow it on a phone</a></li>`;
        })
        .join("")}</ul>`,
    );
  const showOf = (projectId: string): PublishedShow => {
    const show = shows.find(({ newest }) => newest.source.projectId === projectId);
    if (!show) throw new Refusal(404, "There is no such project.");
    return show;
  };
  return [
    ...["/dashboard", "/dashboard/deployment", "/dashboard/account"].map(
      (path): Endpoint => ({ name: "workspace_page", method: "GET", path, answer: overview }),
    ),
    {
      name: "workspace_page",
      method: "GET",
      path: "/editor",
      answer: (request) => editorPage(showOf(request.query(EditorSchema).project)),
    },
    {
      name: "text_correction",
      method: "POST",
      path: "/editor",
      answer(request) {
        const show = showOf(request.query(EditorSchema).project);
        const { cue, language, text, when } = request.form(CorrectionSchema);
        // The schema can't know the upper limit, which depends on the show. With 40 lines, cue 40
        // passes and becomes index 39 below, while 41 is refused.
        if (cue > show.newest.lines.length) throw new Refusal(400, "There is no such cue.");
        const correction = { cueIndex: cue - 1, texts: { [language]: text } };
        if (when === "now") publish(show, correction);
        else show.propose(correction);
        return editorPage(show, "The correction is on its way.");
      },
    },
  ];
}

/**
 * Both buttons submit the same form under the name `when`, so the one pressed decides between
 * "approved" and "now".
 */
function editorPage({ newest: { title, languages, lines } }: PublishedShow, notice = ""): Answer {
  const options = languages.map((language) => `<option>${language}</option>`).join("");
  return page(
    title,
    `<p>${notice}</p><form method="post">
<p><label>Cue <input name="cue" type="number" min="1" max="${lines.length}" value="1"></label>
<label>Language <select name="language">${options}</select></label></p>
<p><label>Text <input name="text" size="60" required></label></p>
<p><button name="when" value="approved">Leave it to the operator</button>
<button name="when" value="now">Publish at once</button></p></form>`,
  );
}
