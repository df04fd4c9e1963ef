import { QlabAuthoringActionCodeSchema } from "@lanternquill/projection-core/support/support-codes";
import type { QlabUpdatePlacedResult } from "../../../../common/qlab/authoring-records";
import { qlabActionFailureMessage } from "../../../../common/texts/qlab-messages";
import { formatQlabCopy, qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { PageAccess } from "../page-access";
import { checkPlacement } from "../placement/check-placement";

/** Updates captions in QLab without moving them. Null for `keys` updates all. */
export function updatePlaced(
  page: PageAccess,
  keys: readonly string[] | null,
  overwriteSettings = false,
): Promise<void> {
  return page.run(async () => {
    const { locale, selectionContext } = page.view;
    const result = await updateCaptions(page, keys, overwriteSettings);
    const { cancelling } = page.view;
    if (result.ok && keys && !cancelling && page.view.selectionContext === selectionContext) {
      page.change({ selection: new Set() });
    }
    await checkPlacement(page);
    if (cancelling) return qlabActionFailureMessage(locale, "execute", "cancelled");
    if (!result.ok) return updateFailure(locale, result);
    return formatQlabCopy(qlabPageCopy(locale).updatedResult, { u: result.updated });
  });
}

function updateCaptions(
  { qlab, view }: PageAccess,
  keys: readonly string[] | null,
  overwriteSettings = false,
): Promise<QlabUpdatePlacedResult> {
  return qlab.updatePlaced({
    workspaceUniqueId: view.chosenWorkspace?.id ?? "",
    options: view.options,
    keys,
    normalWorkspaceConfirmed: true,
    overwriteSettings,
  });
}

/** Updates the other selected captions after new ones were created. Returns a message about both. */
export async function updateBesideNew(
  page: PageAccess,
  newCount: number,
  placedKeys: readonly string[],
): Promise<string> {
  const { locale, selectionContext } = page.view;
  const update =
    placedKeys.length > 0 && !page.view.cancelling ? await updateCaptions(page, placedKeys) : null;
  const problem = update && !update.ok ? updateFailure(locale, update) : null;
  if (!page.view.cancelling && page.view.selectionContext === selectionContext) {
    page.change({ selection: new Set(problem ? placedKeys : []) });
  }
  await checkPlacement(page);
  const result = formatQlabCopy(qlabPageCopy(locale).placedResult, { a: newCount, u: update?.updated ?? 0 });
  return problem ? `${result} · ${problem}` : result;
}

type Refusal = Pick<QlabUpdatePlacedResult, "code" | "diagnosticCode" | "reason">;

export function updateFailure(
  locale: string,
  { code, diagnosticCode, reason }: Refusal,
  operation: "prepare" | "execute" = "execute",
): string {
  const known = QlabAuthoringActionCodeSchema.safeParse(code);
  const knownCode = known.success ? known.data : "failed";
  return qlabActionFailureMessage(locale, operation, knownCode, diagnosticCode, reason);
}
