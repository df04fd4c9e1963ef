import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { UPDATE_REQUESTS } from "../../common/contract/requests/update-requests";
import type { UpdateManager, UpdateResult } from "../updates/update-manager";
import type { AnswerController } from "./answer";

/** Answers the controller window's requests about the program's own updates. */
export function registerUpdateIpc(answer: AnswerController, manager: UpdateManager): void {
  answer(UPDATE_REQUESTS, {
    checkForUpdates: async () => presentResult(await manager.check()),
    downloadUpdate: async ({ kind }) => presentResult(await manager.download(kind)),
    installUpdate: async ({ kind, candidateId }) => presentResult(await manager.install(kind, candidateId)),
    revealStagedUpdate: async () => presentResult(await manager.revealStaged()),
  });
}

function presentResult(result: UpdateResult): DodazezevActionResult {
  return result.ok ? actionResult(true, "ok") : actionResult(false, result.code);
}
