import type { ProcessFacts, ShellWindow } from "../../../shell/contract";
import { loadNativeModule } from "../../program/native-module";
import type { LoopbackAuthAttempt } from "./loopback-auth-listener";

/** The system's own sheet with the sign-in page. */
export interface AuthenticationPresentation {
  /** Tells how the sheet ended: "cancelled" when the operator closed it. */
  readonly closed: Promise<string>;
  close(): void;
}

/** The sheet ended before the browser page had called back. */
export class CloudAuthPresentationError extends Error {
  override readonly name = "CloudAuthPresentationError";

  constructor(readonly code: string) {
    super("Native authentication session ended.");
  }
}

/** What the application's macOS module offers for it. */
interface WebAuthenticationModule {
  startWebAuthentication?(
    windowHandle: Uint8Array,
    url: string,
    onEnded: (code: string) => void,
  ): { cancel(): void };
}

interface PresenterOptions {
  readonly facts: Pick<ProcessFacts, "platform" | "folders">;
  /** The service's web origin. */
  readonly allowedOrigin: string;
  readonly allowLocalhost: boolean;
  readonly openExternal: (url: string) => Promise<void>;
  /** The sheet hangs on it. */
  readonly getWindow: () => Pick<ShellWindow, "nativeHandle">;
  readonly loadModule?: () => unknown;
}

/** Shows the page on which the operator signs in. Gives nothing where the system's browser shows it. */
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

/** Only the page that belongs to this attempt is shown, and only the service's own. */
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
