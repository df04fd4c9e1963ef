/*
 * Starts a loopback attempt, opens the browser, waits for the callback's code and exchanges it for
 * a session. `run` moves the stage forward at each step, and the caller reads it to tell where a
 * failure happened. An abort is remembered in a signal that is never reset, so an instance can't
 * be used again after it.
 */
import type { CloudAuthClient } from "../client/cloud-auth-client";
import type { CloudAuthSession } from "../client/identity-exchange";
import { warnOfAccount } from "./account-log";
import { type LoopbackAuthAttempt, LoopbackAuthError } from "./loopback-auth-listener";
import {
  type AuthenticationPresentation,
  type AuthenticationPresenter,
  CloudAuthPresentationError,
} from "./native-web-authentication";
import type { SignInStage } from "./sign-in-failure";

export interface BrowserHandoffOptions {
  readonly client: Pick<CloudAuthClient, "buildBrowserHandoffUrl" | "completeGrant">;
  readonly startAttempt: () => Promise<LoopbackAuthAttempt>;
  readonly openExternal: AuthenticationPresenter;
}

/** One attempt to sign in through the browser. */
export class BrowserHandoff {
  readonly #options: BrowserHandoffOptions;
  #stage: SignInStage = "listener";
  #attempt: LoopbackAuthAttempt | null = null;
  readonly #ending = new AbortController();

  constructor(options: BrowserHandoffOptions) {
    this.#options = options;
  }

  get stage(): SignInStage {
    return this.#stage;
  }

  get isWaitingForBrowser(): boolean {
    return this.#stage === "browser" || this.#stage === "callback";
  }

  async run(): Promise<CloudAuthSession> {
    const { client, openExternal } = this.#options;
    let presentation: AuthenticationPresentation | undefined;
    try {
      const attempt = await this.#startAttempt();
      this.#stage = "browser";
      // On some desktops `openExternal` only resolves when the browser is closed. The callback comes much earlier.
      presentation = await Promise.race([
        openExternal(client.buildBrowserHandoffUrl(attempt), attempt),
        attempt.callback.then(
          () => undefined,
          () => undefined,
        ),
      ]);
      this.#stage = "callback";
      // A callback failure that the race above has swallowed surfaces here, where the callback
      // itself is awaited.
      const { code } = await firstOf(attempt, presentation);
      // If the operator has cancelled by now, the code isn't exchanged.
      this.#assertWanted();
      this.#stage = "grant";
      const { codeVerifier, callbackUri } = attempt;
      // Without `await`, the `finally` block would abort the attempt while the grant is still
      // running.
      return await this.#whileWanted(client.completeGrant({ code, codeVerifier, callbackUri }));
    } finally {
      this.#attempt?.abort();
      closeQuietly(presentation);
    }
  }

  abort(): void {
    this.#ending.abort();
    this.#attempt?.abort();
  }

  async #startAttempt(): Promise<LoopbackAuthAttempt> {
    const attempt = await this.#options.startAttempt();
    // Stored before the check below, so that `run` also aborts an attempt that was cancelled while
    // it was starting.
    this.#attempt = attempt;
    // The callback can fail before anything waits for it, while the browser is still being opened.
    attempt.callback.catch(() => undefined);
    this.#assertWanted();
    return attempt;
  }

  #assertWanted(): void {
    if (this.#ending.signal.aborted) throw new LoopbackAuthError("aborted");
  }

  /** Stops waiting as soon as the operator cancels, even if the service is slow. */
  #whileWanted<Result>(step: Promise<Result>): Promise<Result> {
    // The listener doesn't fire for an earlier abort, so `run` calls `#assertWanted` first, with
    // no await in between.
    const aborted = new Promise<never>((_, reject) => {
      this.#ending.signal.addEventListener("abort", () => reject(new LoopbackAuthError("aborted")));
    });
    return Promise.race([step, aborted]);
  }
}

function firstOf(
  { callback }: LoopbackAuthAttempt,
  presentation: AuthenticationPresentation | undefined,
): LoopbackAuthAttempt["callback"] {
  if (!presentation) return callback;
  // Turns the end of the presentation into a failure, which has no effect once the callback has
  // settled.
  const ended = presentation.closed.then((code) => {
    throw new CloudAuthPresentationError(code);
  });
  return Promise.race([callback, ended]);
}

/**
 * Only logs a failure to close: thrown from `finally`, it would replace the session or the
 * original error.
 */
function closeQuietly(presentation: AuthenticationPresentation | undefined): void {
  try {
    presentation?.close();
  } catch {
    warnOfAccount("DODAZEZEV_LOGIN_BROWSER_OPEN_FAILED");
  }
}
