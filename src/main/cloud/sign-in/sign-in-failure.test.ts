/*
 * Runs a table of failures through `classifySignInFailure` and compares the whole result, both the
 * action code and the support code. The rows cover the error classes that a sign-in can meet, and
 * plain errors, for which the stage alone decides.
 */
import { expect, test } from "vitest";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import { CloudCredentialStoreError } from "./cloud-credential-store-error";
import { LoopbackAuthError } from "./loopback-auth-listener";
import { CloudAuthPresentationError } from "./native-web-authentication";
import { classifySignInFailure } from "./sign-in-failure";

/**
 * Takes its parameter types from the class, so a row with arguments that the constructor doesn't
 * accept fails the type check.
 */
const client = (...given: ConstructorParameters<typeof CloudAuthClientError>) =>
  new CloudAuthClientError(...given);

// `stage` is the caller's step, but a client error's own stage comes first: `grant_redeem` with
// 401 gives `GRANT_REDEEM_HTTP_401`, while the error without a stage falls back to `GRANT`. Two
// rows share the kind `invalid_credential` and still differ in code, because only a failure at
// `grant_redeem` counts as a rejected grant.
test.each([
  { error: new CloudAuthPresentationError("cancelled"), stage: "callback", code: "cancelled" },
  {
    error: new CloudAuthPresentationError("lost"),
    stage: "callback",
    code: "external_open_failed",
    diagnostic: "BROWSER_OPEN_FAILED",
  },
  { error: new LoopbackAuthError("aborted"), stage: "callback", code: "cancelled" },
  {
    error: new LoopbackAuthError("timeout"),
    stage: "callback",
    code: "auth_timed_out",
    diagnostic: "CALLBACK_TIMEOUT",
  },
  {
    error: new LoopbackAuthError("listen_failed"),
    stage: "listener",
    code: "auth_listener_failed",
    diagnostic: "LISTENER_LISTEN_FAILED",
  },
  {
    error: client("invalid_credential", { stage: "grant_redeem", httpStatus: 401 }),
    stage: "grant",
    code: "auth_grant_rejected",
    diagnostic: "GRANT_REDEEM_HTTP_401",
  },
  {
    error: client("transient", { stage: "firebase_config", transportFailure: "timeout" }),
    stage: "grant",
    code: "auth_service_unavailable",
    diagnostic: "FIREBASE_CONFIG_TIMEOUT",
  },
  {
    error: client("invalid_credential", { stage: "firebase_exchange_request", httpStatus: 400 }),
    stage: "grant",
    code: "auth_response_invalid",
    diagnostic: "FIREBASE_EXCHANGE_REQUEST_HTTP_400",
  },
  {
    error: client("invalid_response"),
    stage: "grant",
    code: "auth_response_invalid",
    diagnostic: "GRANT_INVALID_RESPONSE",
  },
  {
    error: new CloudCredentialStoreError("invalid"),
    stage: "storage",
    code: "auth_storage_failed",
    diagnostic: "STORAGE_INVALID",
  },
  {
    error: new Error(),
    stage: "storage",
    code: "auth_storage_failed",
    diagnostic: "STORAGE_WRITE_FAILED",
  },
  {
    error: new Error(),
    stage: "browser",
    code: "external_open_failed",
    diagnostic: "BROWSER_OPEN_FAILED",
  },
  { error: new Error(), stage: "grant", code: "internal_error", diagnostic: "GRANT_INTERNAL_ERROR" },
] as const)("$error at $stage is $code, $diagnostic", ({ error, stage, code, ...expected }) => {
  // Rows without `diagnostic` are the cancellations, which carry no support code. `toEqual` treats
  // an undefined property like an absent one.
  const diagnosticCode = "diagnostic" in expected ? `DODAZEZEV_LOGIN_${expected.diagnostic}` : undefined;
  expect(classifySignInFailure(error, stage)).toEqual({ ok: false, code, diagnosticCode });
});
