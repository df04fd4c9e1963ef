import { randomUUID } from "node:crypto";
import { resolveDodazezevRuntimeCloudOrigins } from "../cloud/runtime-cloud-origins";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import type { Program } from "../show/program";
import { ConnectedControlClient } from "./client/connected-control-client";
import { ConnectedControlSession } from "./session/connected-control-session";
import type { ControlSessionOptions } from "./session/session-options";

/** No phone follows yet: the show's password connects them. */
export function startControlSession(
  { shell: { facts, power, application }, show }: Program,
  { auth, onContentUpdate }: Pick<Required<ControlSessionOptions>, "auth" | "onContentUpdate">,
): ConnectedControlSession {
  const { apiBaseUrl } = resolveDodazezevRuntimeCloudOrigins(facts.isPackaged);
  const pushSoon = onceATurn(() => show.windows.broadcastControllerSnapshot());
  const session = new ConnectedControlSession({
    auth,
    onContentUpdate,
    client: new ConnectedControlClient({
      apiBaseUrl,
      ...(facts.isPackaged && {
        allowedControlOrigins: BUILT_IN_DODAZEZEV_BUILD_PROFILE.controlChannelOrigins,
      }),
    }),
    deviceId: `projector-${randomUUID()}`,
    getProjectionState: () => show.projectionState,
    getLineId: (index) => show.activePackage?.verified.cues.cues[index]?.lineId ?? null,
    onChanged: () => {
      show.dozAccess.reconcileCloudRecovery();
      show.services.qlabWorkspace.reconcile();
      pushSoon();
    },
  });
  // The line may have died while the computer slept.
  power.on("resumed", () => void session.recover());
  // Whoever comes back to the program wants the phones back, too.
  application.on("windowFocused", () => {
    if (session.snapshot().status === "offline") void session.recover();
  });
  return session;
}

/** One step of the show changes the session several times: the console is told when all is done. */
function onceATurn(push: () => void): () => void {
  let isDue = false;
  return () => {
    if (isDue) return;
    isDue = true;
    setImmediate(() => {
      isDue = false;
      push();
    });
  };
}
