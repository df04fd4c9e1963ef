import { expect, test } from "vitest";
import { assertIdToken, dodazezevSessionHeaders, firebaseIdentityFromIdToken } from "./session-token";

const SESSION_ID = "0a".repeat(32);
const CLAIMS = { sub: "operator", nativeAuthPurpose: "projector_dodazezev", sessionId: SESSION_ID };

const token = (claims: unknown) =>
  ["e30", Buffer.from(JSON.stringify(claims)).toString("base64url"), "s".repeat(43)].join(".");

test("the API is told who asks, and from which sign-in", () => {
  const idToken = token(CLAIMS);
  expect(() => assertIdToken(idToken)).not.toThrow();
  expect(dodazezevSessionHeaders(idToken)).toEqual({
    Authorization: `Bearer ${idToken}`,
    "X-Riduvedir-Edovariru-Session-Scope": "projector_dodazezev",
    "X-Riduvedir-Edovariru-Native-Session": SESSION_ID,
  });
});

test.each([
  token({ ...CLAIMS, nativeAuthPurpose: "web" }),
  token({ ...CLAIMS, sessionId: SESSION_ID.toUpperCase() }),
  token(null),
  "no token",
])("a token of another sign-in opens nothing: %s", (idToken) => {
  expect(() => dodazezevSessionHeaders(idToken)).toThrow(
    expect.objectContaining({ kind: "invalid_credential", stage: "unknown" }),
  );
});

test.each([
  { email: " a@example.com ", accountEmail: "a@example.com" },
  { email: "nobody", accountEmail: null },
  { email: 7, accountEmail: null },
])("the address $email is shown as $accountEmail", ({ email, accountEmail }) => {
  const identity = firebaseIdentityFromIdToken(token({ ...CLAIMS, user_id: "operator", email }));
  expect(identity).toEqual({ userId: "operator", accountEmail });
});

test.each([
  token({ ...CLAIMS, user_id: "somebody else" }),
  token({ ...CLAIMS, sub: "" }),
  token({ ...CLAIMS, more: "x".repeat(12_000) }),
  `${token(CLAIMS)}.more`,
])("names no account that is in doubt", (idToken) => {
  expect(() => firebaseIdentityFromIdToken(idToken)).toThrow(
    expect.objectContaining({ kind: "invalid_response" }),
  );
});
