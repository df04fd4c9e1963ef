import { randomUUID } from "node:crypto";
import path from "node:path";
import { resolveDodazezevRuntimeCloudOrigins } from "../cloud/runtime-cloud-origins";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import type { Program } from "../show/program";
import { ConnectedControlClient } from "./client/connected-control-client";
import { HeldPhonesFile } from "./held-phones-file";
import { ConnectedControlSession } from "./session/connected-control-session";
import type { ControlSessionOptions } from "./session/session-options";

/** Starts disconnected. The show's password connects the phones. */
export function startControlSession(
  { shell: { facts, power, application }, show }: Program,
  services: Pick<
    Required<ControlSessionOptions>,
    "auth" | "onAccountRefused" | "onContentUpdate" | "onScriptRefused"
  >,
): ConnectedControlSession {
  const heldPhones = new HeldPhonesFile(path.join(application.userDataFolder, "held-phones"));
  const { apiBaseUrl } = resolveDodazezevRuntimeCloudOrigins(facts.isPackaged);
  const session = new ConnectedControlSession({
    ...services,
    client: new ConnectedControlClient({
      apiBaseUrl,
      ...(facts.isPackaged && {
        allowedControlOrigins: BUILT_IN_DODAZEZEV_BUILD_PROFILE.controlChannelOrigins,
      }),
    }),
    deviceId: `projector-${randomUUID()}`,
    getProjectionState: () => show.projectionState,
    getLineId: (index) => show.activePackage?.verified.cues.cues[index]?.lineId ?? null,
    unreleasedPhones: heldPhones.unreleased,
    onChanged: () => {
      heldPhones.record(session.unreleasedPhones());
      show.dozAccess.reconcileCloudRecovery();
      show.services.qlabWorkspace.reconcile();
      // One step of the show changes the session several times, so the console is only updated once at the end.
      show.windows.broadcastControllerSoon();
    },
  });
  // The connection may have been lost while the computer slept.
  power.on("resumed", () => void session.recover());
  // An operator who returns to the program expects the phones to be back.
  application.on("windowFocused", () => {
    if (session.snapshot().status === "offline") void session.recover();
  });
  return session;
}
