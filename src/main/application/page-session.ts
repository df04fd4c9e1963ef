import type { PageSession } from "../../shell/contract";
import { installLocalAppProtocol } from "../windows/local-app-protocol";

/** Before the first window: pages get their own files and no permission. */
export async function initializeDodazezevSession(
  session: PageSession,
  pageFolder: string,
  chosenLocale: () => string,
): Promise<void> {
  session.refusePermissions();
  await installLocalAppProtocol(session, pageFolder, chosenLocale);
}
