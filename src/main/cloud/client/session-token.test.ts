/*
 * Wraps chosen claims in an otherwise dummy token and checks that a missing or non-text email
 * gives null and a padded one is trimmed, while `sub` still gives the user id.
 */
import { expect, test } from "vitest";
import { firebaseIdentityFromIdToken } from "./session-token";

const tokenOf = (claims: object) =>
  `header.${Buffer.from(JSON.stringify(claims)).toString("base64url")}.signature`;

test.each([
  { claims: {}, accountEmail: null },
  { claims: { email: 7 }, accountEmail: null },
  { claims: { email: " operator@example.com " }, accountEmail: "operator@example.com" },
])("an account with $claims is shown as $accountEmail", ({ claims, accountEmail }) => {
  expect(firebaseIdentityFromIdToken(tokenOf({ sub: "operator", ...claims }))).toEqual({
    userId: "operator",
    accountEmail,
  });
});
