/*
 * Plays the sign-in service for a single account, from the browser page to the end of the session.
 * A client gets a code from the page, redeems it for a custom token, trades that for an id token
 * and a refresh token, and later renews both. The session id is created when the code is redeemed
 * and passed on through the tokens that follow. Ending a session blocks its id and refresh tokens
 * alike. Grants, used tokens and ended sessions are kept in memory, so both endpoint lists must
 * come from the same instance.
 */
import { createHash, randomBytes, randomUUID } from "node:crypto";
import * as z from "zod";
import { type Answer, type Endpoint, json, page, Refusal, type ServiceRequest } from "./endpoint";
import type { Claims, SignedTokens } from "./signed-tokens";

export const PRACTICE_ACCOUNT = { userId: "practice-operator", email: "operator@example.com" };
export const PRACTICE_PROJECT_ID = "practice-captions";

const API_KEY = `AIza${"practice".repeat(5)}`;
/**
 * In seconds, because the answers state it that way. The token itself is issued with 3,600,000
 * milliseconds.
 */
const ID_TOKEN_SECONDS = 3600;
/**
 * Ten minutes, for the code and again for the custom token it is redeemed for.
 */
const GRANT_MS = 10 * 60_000;
const REFRESH_TOKEN_MS = 365 * 24 * 60 * 60_000;

/**
 * The sign-in page puts these values into a link without escaping them, so the patterns must not
 * admit quotes, angle brackets or ampersands. A challenge has 43 characters because that is the
 * length of a SHA-256 hash in base64url without padding.
 */
const HandOffSchema = z.strictObject({
  callback_uri: z.string().regex(/^http:\/\/127\.0\.0\.1:\d+\/callback$/),
  code_challenge: z.string().regex(/^[A-Za-z0-9_-]{43}$/),
  state: z.string().regex(/^[A-Za-z0-9_-]{32,128}$/),
});
const RedemptionSchema = z.strictObject({
  code: z.string(),
  codeVerifier: z.string().regex(/^[A-Za-z0-9._~-]{43,128}$/),
  callbackUri: z.string(),
});
const KeySchema = z.strictObject({ key: z.literal(API_KEY) });
const SignInSchema = z.strictObject({ token: z.string(), returnSecureToken: z.literal(true) });
const RefreshSchema = z.strictObject({
  grant_type: z.literal("refresh_token"),
  refresh_token: z.string(),
});

interface Grant {
  readonly codeChallenge: string;
  readonly callbackUri: string;
  readonly expiresAtMs: number;
}

/** Endpoints for signing the practice service's only account in and out. */
export class Account {
  readonly #grants = new Map<string, Grant>();
  /**
   * Ids of custom tokens that were already traded in. Each is accepted once.
   */
  readonly #usedTokens = new Set<string>();
  /**
   * Session ids are never removed from here, so an ended session stays ended as long as this
   * object exists.
   */
  readonly #endedSessions = new Set<string>();

  constructor(
    private readonly tokens: SignedTokens,
    private readonly now: () => number,
  ) {}

  readonly webEndpoints: readonly Endpoint[] = [
    {
      name: "sign_in_page",
      method: "GET",
      path: "/auth/riduvedir-edovariru",
      answer: (request) => this.#signInPage(request),
    },
    {
      name: "identity_settings",
      method: "GET",
      path: "/api/config/firebase",
      // Hands out the key that sign-in and refresh later demand as a query parameter.
      answer: () => json({ apiKey: API_KEY, authDomain: "127.0.0.1", projectId: PRACTICE_PROJECT_ID }),
    },
    {
      name: "grant_redeem",
      method: "POST",
      path: "/_api/v1/auth/riduvedir-edovariru/grants/redeem",
      answer: (request) => this.#redeem(request),
    },
    {
      name: "custom_token_sign_in",
      method: "POST",
      path: "/v1/accounts:signInWithCustomToken",
      answer: (request) => this.#signIn(request),
    },
    {
      name: "token_refresh",
      method: "POST",
      path: "/v1/token",
      answer: (request) => this.#refresh(request),
    },
  ];

  readonly apiEndpoints: readonly Endpoint[] = [
    {
      name: "session_end",
      method: "DELETE",
      path: "/api/v1/auth/session",
      answer: (request) => {
        // The session is checked before it is ended, so a second request with the same token gets
        // a 401 instead of another 204.
        this.#endedSessions.add(this.requireSession(request).sessionId);
        return { status: 204 };
      },
    },
  ];

  /** Issues an id token without a sign-in. */
  issueIdToken(): string {
    // The random session id belongs to no earlier sign-in. The refresh token issued along with it
    // is dropped.
    return this.#issueTokens(randomBytes(32).toString("hex")).idToken;
  }

  /** Refuses requests without valid session headers of this program. */
  requireSession(request: ServiceRequest): Claims<"id"> {
    // A missing header gives an empty scheme and an empty token, which ends in the same refusal as
    // a wrong token.
    const [scheme, token = ""] = (request.headers.authorization ?? "").split(" ");
    const claims = scheme === "Bearer" ? this.tokens.read("id", token) : null;
    if (!claims || this.#endedSessions.has(claims.sessionId)) {
      throw new Refusal(401, "Nobody is signed in with this token.", { code: "INVALID_TOKEN" });
    }
    // The expected values come from the token, so headers of another session do not fit it.
    request.header("X-Riduvedir-Edovariru-Session-Scope", claims.nativeAuthPurpose);
    request.header("X-Riduvedir-Edovariru-Native-Session", claims.sessionId);
    return claims;
  }

  /** Shows a page with a sign-in button to browsers. Other clients are redirected at once, as if it had been pressed. */
  #signInPage(request: ServiceRequest): Answer {
    const { callback_uri, code_challenge, state } = request.query(HandOffSchema);
    const code = randomBytes(32).toString("base64url");
    // The challenge and the address are kept with the code, because the redeeming request must
    // match both.
    this.#grants.set(code, {
      codeChallenge: code_challenge,
      callbackUri: callback_uri,
      expiresAtMs: this.now() + GRANT_MS,
    });
    const signedIn = `${callback_uri}?code=${code}&state=${state}`;
    // A request without an Accept header is redirected, too.
    if (!request.headers.accept?.includes("text/html"))
      return { status: 302, headers: { location: signedIn } };
    // Cancelling returns the state but no code. The grant then stays in the map without being
    // redeemed.
    return page(
      "Practice service",
      `<p><a id="sign-in" href="${signedIn}">Sign in as ${PRACTICE_ACCOUNT.email}</a></p>
<p><a id="cancel" href="${callback_uri}?state=${state}&amp;cancelled=1">Cancel</a></p>`,
    );
  }

  #redeem(request: ServiceRequest): Answer {
    const { code, codeVerifier, callbackUri } = request.json(RedemptionSchema);
    const grant = this.#grants.get(code);
    // Removed even if the check below fails, because a code is valid for a single attempt.
    this.#grants.delete(code);
    // Only the hash was sent when the sign-in began. Whoever redeems the code must know the
    // verifier behind it, so a code picked up on its way is not enough.
    const challenge = createHash("sha256").update(codeVerifier).digest("base64url");
    // A grant made at time 0 is accepted up to 599,999 ms and refused from 600,000 ms on.
    if (!grant || grant.expiresAtMs <= this.now()) throw new Refusal(401, "This code is not valid any more.");
    if (grant.callbackUri !== callbackUri) throw new Refusal(401, "The code went to another address.");
    if (grant.codeChallenge !== challenge) throw new Refusal(401, "The verifier does not fit the challenge.");
    // The session begins here. The token id serves only to recognise a custom token that is used
    // twice.
    const claims = {
      userId: PRACTICE_ACCOUNT.userId,
      sessionId: randomBytes(32).toString("hex"),
      tokenId: randomUUID(),
    };
    return json({ customToken: this.tokens.issue("custom", claims, GRANT_MS) });
  }

  #signIn(request: ServiceRequest): Answer {
    this.#requireIdentityHeaders(request);
    const claims = this.tokens.read("custom", request.json(SignInSchema).token);
    if (!claims || this.#usedTokens.has(claims.tokenId)) throw new Refusal(400, "INVALID_CUSTOM_TOKEN");
    this.#usedTokens.add(claims.tokenId);
    // The session id is taken over from the custom token, so that ending the session later also
    // affects these tokens.
    const { idToken, refreshToken, expiresIn } = this.#issueTokens(claims.sessionId);
    return json({ kind: "practice", idToken, refreshToken, expiresIn, isNewUser: false });
  }

  #refresh(request: ServiceRequest): Answer {
    this.#requireIdentityHeaders(request);
    // This request is form-encoded, unlike the JSON of the other sign-in steps.
    const claims = this.tokens.read("refresh", request.form(RefreshSchema).refresh_token);
    if (!claims || this.#endedSessions.has(claims.sessionId)) throw new Refusal(400, "INVALID_REFRESH_TOKEN");
    // The session stays the same, while both tokens get a full new lifetime. The old refresh token
    // is not marked as used and works until it expires or the session ends.
    const { idToken, refreshToken, expiresIn } = this.#issueTokens(claims.sessionId);
    return json({
      id_token: idToken,
      refresh_token: refreshToken,
      expires_in: expiresIn,
      user_id: claims.userId,
      project_id: PRACTICE_PROJECT_ID,
    });
  }

  #requireIdentityHeaders(request: ServiceRequest): void {
    request.query(KeySchema);
    // The origin is that of the request itself, so the check works on whatever port the service
    // listens.
    request.header("Referer", `${request.url.origin}/`);
  }

  #issueTokens(sessionId: string) {
    const { userId, email } = PRACTICE_ACCOUNT;
    const identity = {
      sub: userId,
      user_id: userId,
      email,
      nativeAuthPurpose: "projector_dodazezev",
      sessionId,
    } as const;
    // The lifetime is returned as text, here "3600", and goes unchanged into the answers of
    // sign-in and refresh.
    return {
      idToken: this.tokens.issue("id", identity, ID_TOKEN_SECONDS * 1000),
      refreshToken: this.tokens.issue("refresh", { userId, sessionId }, REFRESH_TOKEN_MS),
      expiresIn: `${ID_TOKEN_SECONDS}`,
    };
  }
}
