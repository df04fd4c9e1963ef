import { existsSync, rmSync } from "node:fs";
import { readFile } from "node:fs/promises";
import path from "node:path";
import { validateQlabBridgeTokenFilePath } from "../../go-input/bridge-script";
import { type QlabAccess, type QlabReadOptions, requireMac } from "../reading/qlab-access";
import { parseJson } from "../scripts/parse-script-json";
import { withPrivateFiles } from "../scripts/private-files";
import { type AppleScriptOptions, AUTHORING_TIMEOUT_MS } from "../scripts/script-runner";
import { cueOrderOf } from "./cue-order";
import { AWAITED_CUE_ENDING } from "./draft-script";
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

type ImporterOperation = Pick<QlabAuthoringSelectionOperation, "source" | "target"> & {
  readonly manifest: object;
  /** Only deletes what an interrupted run has left. */
  readonly onlyCleanUp?: true;
  /** What an interrupted run has saved about its new cues. */
  readonly awaitedCue?: unknown;
};

/** Clean-ups that are still due, because a run has failed and left something in QLab. */
const pendingCleanUps = new WeakMap<QlabAccess, ImporterOperation>();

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
  const full = { ...operation, manifest: { ...operation.manifest, rows } };
  await cleanUpQlab(access);
  try {
    return QlabAuthoringImporterReceiptSchema.parse(parseJson(await runImporter(access, full, { signal })));
  } catch (error) {
    if (signal?.aborted) await cleanUpQlab(access);
    throw error;
  }
}

/**
 * Deletes what a failed run has left in QLab, so that it doesn't block the next one, and selects its last finished
 * caption. Does nothing if no run has failed.
 */
export async function cleanUpQlab(access: QlabAccess): Promise<void> {
  const cleanUp = pendingCleanUps.get(access);
  if (!cleanUp) return;
  try {
    await runImporter(access, cleanUp, { timeoutMs: CLEAN_UP_TIMEOUT_MS });
    pendingCleanUps.delete(access);
  } catch {
    // Repeated before the next operation.
  }
}

function runImporter(
  access: QlabAccess,
  operation: ImporterOperation,
  { timeoutMs = AUTHORING_TIMEOUT_MS, signal }: Pick<AppleScriptOptions, "timeoutMs" | "signal">,
): Promise<string> {
  const importer = resolveQlabSelectionImporterPath(access.folders);
  const files = { "operation.json": operation };
  const { temporary } = access.folders;
  return withPrivateFiles(temporary, "lanternquill-qlab-authoring-", files, async ([file = ""]) => {
    try {
      return await access.runQlabAppleScript([importer, file], {
        timeoutMs,
        maxOutputBytes: MAX_RECEIPT_BYTES,
        signal,
        // The importer checks between two captions whether its file still exists, so no caption is left half
        // written.
        requestEnd: () => rmSync(file, { force: true }),
      });
    } catch (error) {
      // The importer cleans up after itself, but not if QLab has quit or hangs.
      const { source, target, manifest, awaitedCue = await readAwaitedCue(file) } = operation;
      pendingCleanUps.set(access, { source, target, manifest, awaitedCue, onlyCleanUp: true });
      throw error;
    }
  });
}

/** Returns what the importer has saved about its new cues. Undefined if it has made none. */
async function readAwaitedCue(operationFile: string): Promise<unknown> {
  try {
    return JSON.parse(await readFile(operationFile + AWAITED_CUE_ENDING, "utf8"));
  } catch {
    return undefined;
  }
}
