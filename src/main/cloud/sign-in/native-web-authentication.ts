import type { ProcessFacts, ShellWindow } from "../../../shell/contract";
import { loadNativeModule } from "../../program/native-module";
import type { LoopbackAuthAttempt } from "./loopback-auth-listener";

/** The macOS sheet that shows the sign-in page. */
export interface AuthenticationPresentation {
  /** Resolves to the reason when the sheet closes: "cancelled" if the operator closed it. */
  readonly closed: Promise<string>;
  close(): void;
}

/** The sheet was closed before the sign-in page had called back. */
export class CloudAuthPresentationError extends Error {
  override readonly name = "CloudAuthPresentationError";

  constructor(readonly code: string) {
    super("Native authentication session ended.");
  }
}

/** Functions of the application's native module for macOS. */
interface WebAuthenticationModule {
  startWebAuthentication?(
    windowHandle: Uint8Array,
    url: string,
    onEnded: (code: string) => void,
  ): { cancel(): void };
}

interface PresenterOptions {
  readonly facts: Pick<ProcessFacts, "platform" | "folders">;
  /** Origin of the service's web pages. */
  readonly allowedOrigin: string;
  readonly allowLocalhost: boolean;
  readonly openExternal: (url: string) => Promise<void>;
  /** Window that the sheet is attached to. */
  readonly getWindow: () => Pick<ShellWindow, "nativeHandle">;
  readonly loadModule?: () => unknown;
}

/** Shows the sign-in page. Resolves to undefined if the system's browser shows it. */
export type AuthenticationPresenter = (
  url: string,
  attempt: LoopbackAuthAttempt,
) => Promise<AuthenticationPresentation | undefined>;

export function createDodazezevAuthenticationPresenter({
  facts,
  allowedOrigin,
  allowLocalhost,
  openExternal,
  getWindow,
  loadModule = () => loadNativeModule(facts.folders),
}: PresenterOptions): AuthenticationPresenter {
  return async (url, attempt) => {
    if (!isHandoffOf(attempt, url, allowedOrigin, allowLocalhost)) {
      throw new Error("Authentication presentation rejected.");
    }
    if (facts.platform !== "darwin") {
      await openExternal(url);
      return undefined;
    }
    const native = loadModule() as WebAuthenticationModule;
    const { nativeHandle } = getWindow();
    if (!native.startWebAuthentication || !nativeHandle)
      throw new Error("Native authentication unavailable.");
    let end: (code: string) => void = () => undefined;
    const closed = new Promise<string>((resolve) => {
      end = resolve;
    });
    let task: { cancel(): void } | null = native.startWebAuthentication(nativeHandle, url, end);
    return {
      closed,
      close() {
        task?.cancel();
        task = null;
      },
    };
  };
}

/** Only accepts the service's page for this attempt. */
function isHandoffOf(
  { callbackUri, state, codeChallenge }: LoopbackAuthAttempt,
  address: string,
  allowedOrigin: string,
  allowLocalhost: boolean,
): boolean {
  const { origin, protocol, hostname, pathname, username, password, hash, searchParams } = new URL(address);
  const isLocal = protocol === "http:" && ["127.0.0.1", "localhost"].includes(hostname);
  return (
    origin === new URL(allowedOrigin).origin &&
    (protocol === "https:" || (allowLocalhost && isLocal)) &&
    pathname === "/auth/riduvedir-edovariru" &&
    !username &&
    !password &&
    !hash &&
    searchParams.get("callback_uri") === callbackUri &&
    searchParams.get("state") === state &&
    searchParams.get("code_challenge") === codeChallenge
  );
}
