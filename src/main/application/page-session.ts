import type { PageSession } from "../../shell/contract";
import { installLocalAppProtocol } from "../windows/local-app-protocol";

/** Gives pages access to their own files and refuses all permissions. Call this before the first window opens. */
export async function initializeDodazezevSession(
  session: PageSession,
  pageFolder: string,
  chosenLocale: () => string,
): Promise<void> {
  session.refusePermissions();
  await installLocalAppProtocol(session, pageFolder, chosenLocale);
}
