import { existsSync, rmSync } from "node:fs";
import path from "node:path";
import { validateQlabBridgeTokenFilePath } from "../../go-input/bridge-script";
import { type QlabAccess, type QlabReadOptions, requireMac } from "../reading/qlab-access";
import { parseJson } from "../scripts/parse-script-json";
import { withPrivateFiles } from "../scripts/private-files";
import { type AppleScriptOptions, AUTHORING_TIMEOUT_MS } from "../scripts/script-runner";
import { cueOrderOf } from "./cue-order";
import {
  type QlabAuthoringImporterReceipt,
  QlabAuthoringImporterReceiptSchema,
  type QlabAuthoringSelectionOperation,
} from "./operation-records";

export const IMPORTER_FILENAME = "qlab-selection-importer-v1.applescript";

const MAX_RECEIPT_BYTES = 2 * 1024 * 1024;
const CLEAN_UP_TIMEOUT_MS = 15_000;

/**
 * A packaged program has the importer among its resources. Otherwise it is in the folder above that of the
 * main script.
 */
export function resolveQlabSelectionImporterPath({ resources, mainScript }: QlabAccess["folders"]): string {
  const candidates = [resources, path.dirname(mainScript)].map((folder) =>
    path.join(folder, IMPORTER_FILENAME),
  );
  const found = candidates.find((candidate) => existsSync(candidate));
  if (!found) throw new Error("The fixed QLab selection importer resource is unavailable.");
  return found;
}

/**
 * Writes one batch of captions into QLab and returns the importer's receipt. The caller still has to read the
 * cues back.
 */
export async function executeQlabSelectionOperation(
  access: QlabAccess,
  operation: QlabAuthoringSelectionOperation,
  { tokenFilePath, signal }: QlabReadOptions & { readonly tokenFilePath?: string | undefined } = {},
): Promise<QlabAuthoringImporterReceipt> {
  requireMac(access);
  if (tokenFilePath !== undefined) validateQlabBridgeTokenFilePath(tokenFilePath);
  const { jobId } = operation.source;
  const rows = operation.manifest.rows.map((row, index) => {
    const marker = operation.nativeBindings?.[index]?.marker;
    return { ...row, cueOrder: cueOrderOf(row, { jobId, tokenFilePath, marker }) };
  });
  const { manifest } = operation;
  try {
    const answer = await runImporter(access, { ...operation, manifest: { ...manifest, rows } }, { signal });
    return QlabAuthoringImporterReceiptSchema.parse(parseJson(answer));
  } catch (error) {
    // The importer cleans up after itself, unless QLab was too slow to cancel and the script had to be
    // killed. If this clean-up fails, too, the next run deletes what is left.
    if (signal?.aborted) {
      const cleanUp = { ...operation, manifest: { ...manifest, rows }, onlyCleanUp: true };
      await runImporter(access, cleanUp, { timeoutMs: CLEAN_UP_TIMEOUT_MS }).catch(() => undefined);
    }
    throw error;
  }
}

function runImporter(
  access: QlabAccess,
  operation: QlabAuthoringSelectionOperation,
  { timeoutMs = AUTHORING_TIMEOUT_MS, signal }: Pick<AppleScriptOptions, "timeoutMs" | "signal">,
): Promise<string> {
  const importer = resolveQlabSelectionImporterPath(access.folders);
  const files = { "operation.json": operation };
  const { temporary } = access.folders;
  return withPrivateFiles(temporary, "lanternquill-qlab-authoring-", files, ([file = ""]) =>
    access.runQlabAppleScript([importer, file], {
      timeoutMs,
      maxOutputBytes: MAX_RECEIPT_BYTES,
      signal,
      // The importer checks between two captions whether its file still exists, so no caption is left half
      // written.
      requestEnd: () => rmSync(file, { force: true }),
    }),
  );
}
